/** How a change fails that the app cannot make yet: callers tell the member, as of any failure. */
export const notAvailable = (): Promise<never> => Promise.reject(new Error('This is not available yet'))

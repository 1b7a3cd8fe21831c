/** Asks the member to share health data with the app. Fulfilled when that is settled, at once where there is none. */
export async function healthKitModal() {}

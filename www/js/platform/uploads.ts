export interface Uploads {
  /**
   * Puts a file at an address of its own, without the member's session. Answers whether all of it has arrived. The
   * progress goes from 0 to 1.
   */
  put(
    url: string,
    file: Blob,
    headers: Record<string, string>,
    onProgress: (progress: number) => void,
  ): Promise<boolean>
}

/** In milliseconds. Nothing moves any more: better to try again than to wait. */
const LONGEST_PAUSE = 30_000

/** `fetch` does not tell how much has been sent. */
export const uploads: Uploads = {
  put: (url, file, headers, onProgress) =>
    new Promise((resolve) => {
      const request = new XMLHttpRequest()
      let timer: ReturnType<typeof setTimeout>
      const waitOn = () => {
        clearTimeout(timer)
        timer = setTimeout(() => request.abort(), LONGEST_PAUSE)
      }
      request.upload.onprogress = ({ lengthComputable, loaded, total }) => {
        waitOn()
        if (lengthComputable) onProgress(loaded / total)
      }
      request.onloadend = () => {
        clearTimeout(timer)
        resolve(request.status >= 200 && request.status < 300)
      }
      request.open('PUT', url)
      for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value)
      request.send(file)
      waitOn()
    }),
}

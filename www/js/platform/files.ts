import { onPhone } from './phone.ts'

/**
 * The app's own files, under paths such as "meditations/rain.mp3": nobody else reads them, they are part of no
 * backup, and they go with the app. Browsers keep them in the page's cache storage.
 */
export interface Files {
  /** The names in a folder; none where there is no such folder. */
  list(folder: string): Promise<string[]>
  /**
   * Answers whether the whole file is there now. Until then nothing shows under its name, and what was there
   * stays. The progress goes from 0 to 1, and is only told where the length is known.
   */
  download(url: string, path: string, onProgress?: (progress: number) => void): Promise<boolean>
  /** In place of what was there. Answers whether it is stored. */
  write(path: string, content: Blob): Promise<boolean>
  read(path: string): Promise<Blob | undefined>
  /** In bytes. */
  size(path: string): Promise<number | undefined>
  /** What players and pictures of the page can open. It ends with the run, or when the file is removed. */
  address(path: string): Promise<string | undefined>
  /** Answers whether there was such a file. */
  remove(path: string): Promise<boolean>
}

const own = async () =>
  onPhone ? (await import('./phoneFiles.ts')).phoneFiles : (await import('./browserFiles.ts')).browserFiles

export const files: Files = {
  list: async (folder) => (await own()).list(folder),
  download: async (url, path, onProgress) => (await own()).download(url, path, onProgress),
  write: async (path, content) => (await own()).write(path, content),
  read: async (path) => (await own()).read(path),
  size: async (path) => (await own()).size(path),
  address: async (path) => (await own()).address(path),
  remove: async (path) => (await own()).remove(path),
}

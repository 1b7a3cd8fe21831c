export interface ReportItem {
  body?: { trace?: { frames?: { filename?: string }[] } }
}

const ANDROID_ORIGIN = 'https://localhost'
const IOS_ORIGIN = 'capacitor://localhost'
const START_PAGE = '/index.html'

// The addresses under which a build publishes its source maps.
const ANDROID_SOURCES = 'https://sources.tarnwick.example/android'
const IOS_SOURCES = 'https://sources.tarnwick.example/ios'

/** Names the files of a stack trace by the addresses of their source maps. */
export function transform(item: ReportItem) {
  const frames = item.body?.trace?.frames
  if (!frames?.length) return
  const rename = frames[0]?.filename?.includes(ANDROID_ORIGIN) ? androidName : iosName
  for (const frame of frames) if (frame.filename) frame.filename = rename(frame.filename)
}

function androidName(filename: string) {
  return `${ANDROID_SOURCES}/${withoutFolder(filename, ANDROID_ORIGIN)}`
}

function iosName(filename: string) {
  const path = withoutFolder(filename, IOS_ORIGIN)
  if (path === '' || path === IOS_ORIGIN) return IOS_SOURCES + START_PAGE
  return IOS_SOURCES + (path.startsWith('/') ? path : `/${path}`)
}

function withoutFolder(filename: string, origin: string) {
  const path = filename.startsWith(`${origin}/`) ? filename.slice(origin.length + 1) : filename
  return path.startsWith('js/') ? path.slice(3) : path
}

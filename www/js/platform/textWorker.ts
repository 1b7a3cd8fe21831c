import * as textWork from './textWork.ts'

// The other end of `longTexts.ts`.
onmessage = async ({ data: { name, input, key } }: MessageEvent) => {
  const work = textWork[name as keyof typeof textWork] as (input: unknown, key: unknown) => Promise<unknown>
  try {
    postMessage({ result: await work(input, key) })
  } catch (error) {
    postMessage({ error })
  }
}

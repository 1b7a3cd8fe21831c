import * as textWork from './textWork.ts'

interface Job {
  name: keyof typeof textWork
  input: unknown
  key: unknown
  answerTo: MessagePort
}

// The other end of `longTexts.ts`.
onmessage = async ({ data: { name, input, key, answerTo } }: MessageEvent<Job>) => {
  const work = textWork[name] as (input: unknown, key: unknown) => Promise<unknown>
  try {
    answerTo.postMessage({ result: await work(input, key) })
  } catch (error) {
    answerTo.postMessage({ error })
  }
}

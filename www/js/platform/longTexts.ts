import * as textWork from './textWork.ts'

type TextWork = typeof textWork

/** From this length on the work takes longer than the way to another thread. */
const LONG = 20_000

/** Does what `textWork.ts` offers: for a long text in a thread of its own, so that the page goes on meanwhile. */
export function onText<Name extends keyof TextWork>(
  name: Name,
  ...[input, key]: Parameters<TextWork[Name]>
): ReturnType<TextWork[Name]> {
  const work = textWork[name] as (input: unknown, key: unknown) => Promise<unknown>
  const isLong = input.length >= LONG && 'Worker' in globalThis
  const result = isLong ? inThread({ name, input, key }, () => work(input, key)) : work(input, key)
  return result as ReturnType<TextWork[Name]>
}

let running: Worker | undefined

function inThread(job: object, doItHere: () => Promise<unknown>) {
  const thread = (running ??= new Worker(new URL('./textWorker.ts', import.meta.url), { type: 'module' }))
  const { port1: answers, port2: answerTo } = new MessageChannel()
  return new Promise((resolve, reject) => {
    const giveUp = () => {
      running = undefined
      resolve(doItHere())
    }
    // Its script did not load, as in a browser that has lost the network.
    thread.addEventListener('error', giveUp)
    answers.onmessage = ({ data }: MessageEvent<{ result?: unknown; error?: unknown }>) => {
      thread.removeEventListener('error', giveUp)
      answers.close()
      if ('error' in data) reject(data.error as Error)
      else resolve(data.result)
    }
    thread.postMessage({ ...job, answerTo }, [answerTo])
  })
}

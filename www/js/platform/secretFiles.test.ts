import { beforeEach, expect, it, vi } from 'vitest'
import { deviceKey } from './deviceKey.ts'
import { files } from './files.ts'
import { secretFiles } from './secretFiles.ts'

const PATH = 'recordings/1-journal.amr'
let stored: Map<string, Blob>

beforeEach(() => {
  stored = new Map()
  Object.assign(files, {
    write: async (path: string, content: Blob) => !!stored.set(path, content),
    read: async (path: string) => stored.get(path),
  })
})

it('writes nothing in the clear, and reads what it has written', async () => {
  await secretFiles.write(PATH, new Blob(['what I said'], { type: 'audio/webm;codecs=opus' }))
  expect(await stored.get(PATH)!.text()).not.toContain('said')
  const sound = await secretFiles.read(PATH)
  expect([await sound!.text(), sound!.type]).toEqual(['what I said', 'audio/webm;codecs=opus'])
})

it('reads what an earlier version has written, and nothing that was damaged', async () => {
  stored.set(PATH, new Blob(['#!AMR of before']))
  expect(await (await secretFiles.read(PATH))!.text()).toBe('#!AMR of before')
  stored.set(PATH, new Blob(['sealed 1 and then something else altogether']))
  expect(await secretFiles.read(PATH)).toBeUndefined()
  expect(await secretFiles.read('recordings/2.amr')).toBeUndefined()
})

it('does not take a recording for lost while the phone keeps its key back', async () => {
  await secretFiles.write(PATH, new Blob(['what I said']))
  vi.spyOn(deviceKey, 'get').mockRejectedValueOnce(new Error('locked'))
  await expect(secretFiles.read(PATH)).rejects.toThrow('locked')
  expect(await (await secretFiles.read(PATH))!.text()).toBe('what I said')
})

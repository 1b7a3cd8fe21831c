import '../core/drafts.ts'

declare module '../core/drafts.ts' {
  interface DraftForms {
    /** A new post, by its group. */
    [post: `post ${number}`]: SentText & { text: string }
    /** Other words for one that is known, by its own id. */
    [edited: `edited ${'post' | 'comment'} ${number}`]: SentText & { text: string }
  }
}

/** What has gone out under an id of the phone's own, maybe without arriving. */
export interface SentText {
  localId: string
  sentText?: string
}

/**
 * For a text that is about to be sent. The same one keeps its id, by which the server knows it again after a lost
 * reply. Other words get another id, or they would be taken for the first: also those of a draft that another tab of
 * the browser has sent meanwhile.
 */
export function idFor(text: string, sent?: SentText): Required<SentText> {
  return { localId: sent?.sentText === text ? sent.localId : crypto.randomUUID(), sentText: text }
}

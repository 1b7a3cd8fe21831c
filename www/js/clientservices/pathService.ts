import { MemberService } from './memberService.ts'

export interface PathContext {
  paths: unknown[]
  pathProgress?: unknown[]
}

export class PathService extends MemberService {
  pathContext: PathContext = this.stored('pathContext', () => ({ paths: [] }))

  setPathContext(context?: PathContext) {
    this.pathContext = context ?? { paths: [] }
    this.store('pathContext')
  }
}

import { markRaw } from 'vue'
import { on } from '../../foundation/events.ts'
import { LiveConnection, type LiveOptions } from './liveConnection.ts'
import { MemberService } from './memberService.ts'

/** The member's sockets: one a path, whoever reads it. */
export class LiveConnections extends MemberService {
  private readonly connections = markRaw(new Map<string, LiveConnection>())

  constructor() {
    super()
    on('event:appPaused', () => this.connections.forEach((connection) => connection.leaveSight()))
    on('event:appResumed', () => this.connections.forEach((connection) => connection.comeBack()))
    on('event:offline', () => this.connections.forEach((connection) => connection.rest()))
    on('event:online', () => this.connections.forEach((connection) => connection.wake()))
    on('event:networkSwitched', () => this.connections.forEach((connection) => connection.renew()))
  }

  /** Names the frames that come and the texts that can be sent: `to<GroupChatContext, 'typing'>('/chat/group/5')`. */
  to<Frame extends object, Sent extends string = never>(path: string, options: LiveOptions = {}) {
    const connection = this.connections.get(path) ?? new LiveConnection(path, options)
    this.connections.set(path, connection)
    return connection as unknown as LiveConnection<Frame, Sent>
  }

  override logout() {
    this.connections.forEach((connection) => connection.end())
    this.connections.clear()
    super.logout()
  }
}

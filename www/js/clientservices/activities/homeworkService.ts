import { MemberService } from '../core/memberService.ts'

export interface HomeworkRequest {
  id: number
  requesterId?: number
  openedAt?: number | null
  finishedAt?: number | null
  activity?: { displayKey: string }
}

export class HomeworkService extends MemberService {
  homeworkRequests: HomeworkRequest[] = this.held('homeworkRequests', () => [])

  setHomeworkContext(requests: HomeworkRequest[] = []) {
    this.homeworkRequests = requests
  }

  getHomeworkRequestsById(id: number) {
    return this.homeworkRequests.find((request) => request.id === id)
  }

  /** Learns from the server which requests the last activity has completed. */
  checkForCompletedHomework() {}
}

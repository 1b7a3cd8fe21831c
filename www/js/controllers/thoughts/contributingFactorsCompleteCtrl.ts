import { ThoughtCompleteCtrl } from './thoughtCompleteCtrl.ts'

/** With a pie of what played a part. */
export class ContributingFactorsCompleteCtrl extends ThoughtCompleteCtrl {
  readonly pieColors = [
    ...['#5DA5DA', '#FAA43A', '#60BD68', '#F15854'],
    ...['#B2912F', '#B276B2', '#DECF3F', '#F17CB0'],
  ]
  readonly tags = this.getRecordingTags('event')

  getTagColor(index: number) {
    return this.pieColors[index % this.pieColors.length]!
  }

  /** From the right, clockwise. */
  get pie() {
    const total = this.tags.reduce((sum, { tagSpan = 0 }) => sum + tagSpan, 0)
    if (total === 0) return undefined
    let end = 0
    const wedges = this.tags.map(({ tagSpan = 0 }, index) => {
      const start = end
      end += (tagSpan / total) * 100
      return `${this.getTagColor(index)} ${start}% ${end}%`
    })
    return `conic-gradient(from 90deg, ${wedges.join()})`
  }
}

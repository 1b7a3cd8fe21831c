/** What a practitioner's graph draws. Times are milliseconds. */
export interface ClientChart<Point extends ChartPoint = ChartPoint> {
  title?: string
  height?: number
  xAxis: {
    min?: number
    max?: number
    ticks?: number[]
    title?: string
    /** Without it the axis has no labels. */
    labelOf?: (x: number) => string
  }
  yAxis: { min: number; max: number }
  series: ChartSeries<Point>[]
  /** What a point tells when it is pointed at, as markup. */
  tooltip(point: Point): string
}

export interface ChartSeries<Point extends ChartPoint = ChartPoint> {
  name: string
  color?: string
  points: Point[]
}

export interface ChartPoint {
  x: number
  y: number
  color?: string
}

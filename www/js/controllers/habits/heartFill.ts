/** In steps of ten per cent, so that each goal shows; full only when all are met. */
export function heartFill(met: number, all: number) {
  if (met === 0) return 0
  if (met / all < 0.1) return 5
  return Math.floor((met * 10) / all) * 10
}

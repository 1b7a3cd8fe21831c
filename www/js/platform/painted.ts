/** Fulfilled when what has been drawn so far can be seen. A page in the background shows nothing and goes on. */
export function painted() {
  return new Promise<void>((resolve) => {
    requestAnimationFrame(() => setTimeout(resolve))
    if (document.hidden) resolve()
  })
}

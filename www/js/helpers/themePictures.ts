const pictures = import.meta.glob<string>('../../img/themes/*.webp', {
  eager: true,
  import: 'default',
  query: '?no-inline',
})

/** A still picture of a background video, by the name of its file. */
export function themePicture(filename: string) {
  return pictures[`../../img/themes/${filename.replace('.mp4', '')}.webp`]
}

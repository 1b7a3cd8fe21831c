/** Letters in a line. */
const LINE = 84
/** Their places in the character set of the fonts. */
const MARKS: Record<string, string> = { '’': '\x92', '“': '\x93', '”': '\x94' }

/** A page to print: a title, and paragraphs below it. */
export function pdfOf(title: string, paragraphs: string[]) {
  const lines = paragraphs.flatMap((paragraph) => [...wrapped(paragraph), ''])
  const text = [
    'BT /F2 22 Tf 64 760 Td 26 TL',
    `${written(title)} Tj ET`,
    'BT /F1 12 Tf 64 720 Td 18 TL',
    ...lines.map((line) => `${written(line)} Tj T*`),
    'ET',
  ].join('\n')
  const font = (name: string) =>
    `<< /Type /Font /Subtype /Type1 /BaseFont /${name} /Encoding /WinAnsiEncoding >>`
  return assembled([
    '<< /Type /Catalog /Pages 2 0 R >>',
    '<< /Type /Pages /Kids [3 0 R] /Count 1 >>',
    `<< /Type /Page /Parent 2 0 R /MediaBox [0 0 595 842] /Contents 4 0 R
      /Resources << /Font << /F1 5 0 R /F2 6 0 R >> >> >>`,
    `<< /Length ${text.length} >>\nstream\n${text}\nendstream`,
    font('Helvetica'),
    font('Helvetica-Bold'),
  ])
}

/** Readers find each object by its place in the file. */
function assembled(objects: string[]) {
  let file = '%PDF-1.4\n'
  const places = objects.map((object, index) => {
    const place = file.length
    file += `${index + 1} 0 obj\n${object}\nendobj\n`
    return `${String(place).padStart(10, '0')} 00000 n \n`
  })
  const size = objects.length + 1
  const table = `xref\n0 ${size}\n0000000000 65535 f \n${places.join('')}`
  const end = `trailer\n<< /Size ${size} /Root 1 0 R >>\nstartxref\n${file.length}\n%%EOF\n`
  return Buffer.from(file + table + end, 'latin1')
}

function wrapped(paragraph: string) {
  const lines = ['']
  for (const word of paragraph.split(' ')) {
    const line = `${lines.at(-1)} ${word}`.trimStart()
    if (line.length > LINE) lines.push(word)
    else lines[lines.length - 1] = line
  }
  return lines
}

const written = (text: string) =>
  `(${text.replace(/[’“”]/g, (mark) => MARKS[mark]!).replace(/[()\\]/g, '\\$&')})`

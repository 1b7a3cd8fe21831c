const DOMAINS = [
  ...['gmail.com', 'googlemail.com', 'yahoo.com', 'ymail.com', 'hotmail.com', 'outlook.com', 'live.com'],
  ...['msn.com', 'icloud.com', 'me.com', 'mac.com', 'aol.com', 'mail.com', 'email.com', 'gmx.com', 'gmx.net'],
  ...['gmx.de', 'web.de', 't-online.de', 'proton.me', 'protonmail.com', 'pm.me', 'zoho.com', 'fastmail.com'],
  ...['comcast.net', 'verizon.net', 'att.net', 'sbcglobal.net', 'bellsouth.net', 'cox.net', 'charter.net'],
  ...['yahoo.es', 'hotmail.es', 'outlook.es', 'yahoo.fr', 'hotmail.fr', 'outlook.fr', 'live.fr', 'orange.fr'],
  ...['free.fr', 'sfr.fr', 'laposte.net', 'wanadoo.fr', 'sapo.pt', 'hotmail.co.uk', 'yahoo.co.uk'],
  ...['yahoo.com.br', 'hotmail.com.br', 'outlook.com.br', 'uol.com.br', 'bol.com.br', 'terra.com.br'],
]

/** Endings that do not exist, each a slip of the finger. */
const ENDINGS: Record<string, string> = {
  ...{ con: 'com', cpm: 'com', vom: 'com', xom: 'com', comm: 'com', ocm: 'com', cmo: 'com' },
  ...{ ner: 'net', nte: 'net', met: 'net', ogr: 'org', orh: 'org' },
}

/** The whole address with its domain corrected; nothing when it looks right. */
export function suggestEmail(address: string): string | undefined {
  const at = address.lastIndexOf('@')
  const domain = address.slice(at + 1).toLowerCase()
  if (at < 1 || DOMAINS.includes(domain)) return undefined
  const better = closestDomain(domain) ?? withRightEnding(domain)
  return better && `${address.slice(0, at)}@${better}`
}

function closestDomain(domain: string) {
  // In short names two other letters make another name.
  const most = domain.length < 9 ? 1 : 2
  // yahoo.ca is no slip for yahoo.es, but gmail.co is one for gmail.com.
  const [country = ''] = /\.(?!co$|cm$|om$)[a-z]{2}$/.exec(domain) ?? []
  const near = DOMAINS.filter((known) => known.endsWith(country)).map((known) => ({
    known,
    slips: slipsBetween(domain, known),
  }))
  near.sort((one, other) => one.slips - other.slips)
  return near[0] && near[0].slips <= most ? near[0].known : undefined
}

function withRightEnding(domain: string) {
  const dot = domain.lastIndexOf('.')
  const ending = ENDINGS[domain.slice(dot + 1)]
  return ending && `${domain.slice(0, dot)}.${ending}`
}

/** How many letters are missing, too many, wrong, or changed places with their neighbour. */
function slipsBetween(typed: string, meant: string) {
  const slips: number[][] = Array.from({ length: typed.length + 1 }, (_, i) => [i])
  slips[0] = Array.from({ length: meant.length + 1 }, (_, j) => j)
  for (let i = 1; i <= typed.length; i++) {
    for (let j = 1; j <= meant.length; j++) {
      const isSame = typed[i - 1] === meant[j - 1]
      const isSwapped = i > 1 && j > 1 && typed[i - 1] === meant[j - 2] && typed[i - 2] === meant[j - 1]
      slips[i]![j] = Math.min(
        slips[i - 1]![j]! + 1,
        slips[i]![j - 1]! + 1,
        slips[i - 1]![j - 1]! + (isSame ? 0 : 1),
        isSwapped ? slips[i - 2]![j - 2]! + 1 : Infinity,
      )
    }
  }
  return slips[typed.length]![meant.length]!
}

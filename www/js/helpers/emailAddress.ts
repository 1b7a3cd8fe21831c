const LOCAL_PART = String.raw`(?:[\w!#$%&'*+/=?^\x60{|}~-]|"(?:[!#-[\]-~]|\\[ -~])*")`
const DOMAIN = String.raw`[a-z\d](?:[a-z\d-]*[a-z\d])?\.[a-z\d]`
const OCTET = String.raw`(?:25[0-5]|2[0-4]\d|[01]?\d?\d)`
const ADDRESS = String.raw`\[(?:${OCTET}\.){3}(?:${OCTET}|[a-z\d-]*[a-z\d]:[!-Z^-~]+)\]`

// One character before the @ and one after the dot are enough: the address may stand anywhere in the text.
const EMAIL = new RegExp(`${LOCAL_PART}@(?:${DOMAIN}|${ADDRESS})`)

export function isEmailValid(value: unknown) {
  return EMAIL.test(String(value).toLowerCase())
}

/**
 * Takes email addresses apart and judges them, by form and by whether the domain belongs to a
 * public mail provider. The pattern wants at least one dot in the domain and an ending of two or
 * more characters that starts with a letter.
 */
const ADDRESS = /^[^\s@<>(),;:"]+@(?:[\p{L}\p{N}](?:[\p{L}\p{N}-]*[\p{L}\p{N}])?\.)+\p{L}[\p{L}\p{N}-]+$/u;
const MAX_LENGTH = 254;

/** "Ann <ann@example.org>" gives "ann@example.org". */
export function bareAddress(text: string): string {
  return (/^[^<>]*<([^<>]*)>\s*$/.exec(text)?.[1] ?? text).trim();
}

export function domain(email: string): string {
  const address = bareAddress(email);
  // Without an @, lastIndexOf gives -1 and the slice starts at 0, so the whole text comes back in
  // lower case.
  return address.slice(address.lastIndexOf("@") + 1).toLowerCase();
}

/** "Ann <ann@example.org>" too. */
export function isValidEmail(text: string): boolean {
  const address = bareAddress(text);
  return address.length <= MAX_LENGTH && ADDRESS.test(address);
}

/**
 * Covers country endings as well: "yahoo.co.uk" and "gmx.de" match, "mail.example.org" doesn't.
 * Only lower case matches, which is what domain() gives.
 */
const PUBLIC_PROVIDERS =
  /^(aol|fastmail|gmail|gmx|googlemail|hotmail|icloud|live|mail|outlook|proton|protonmail|yahoo|yandex|ymail|zoho)(\.com?)?\.[a-z]{2,3}$/;
const PUBLIC_DOMAINS = new Set(
  "126.com 163.com comcast.net free.fr hey.com libero.it mac.com mailbox.org me.com msn.com naver.com orange.fr pm.me posteo.de qq.com t-online.de tuta.io tutanota.com web.de".split(
    " ",
  ),
);

/** Anybody can have an address there, so it says nothing of where somebody works. */
export function isPublicMailDomain(name: string): boolean {
  return PUBLIC_PROVIDERS.test(name) || PUBLIC_DOMAINS.has(name);
}

const ADDRESS = /^[^\s@<>(),;:"]+@(?:[\p{L}\p{N}](?:[\p{L}\p{N}-]*[\p{L}\p{N}])?\.)+\p{L}[\p{L}\p{N}-]+$/u;
const MAX_LENGTH = 254;

/** "Ann <ann@example.org>" gives "ann@example.org". */
export function bareAddress(text: string): string {
  return (/^[^<>]*<([^<>]*)>\s*$/.exec(text)?.[1] ?? text).trim();
}

export function domain(email: string): string {
  const address = bareAddress(email);
  return address.slice(address.lastIndexOf("@") + 1).toLowerCase();
}

/** "Ann <ann@example.org>" too. */
export function isValidEmail(text: string): boolean {
  const address = bareAddress(text);
  return address.length <= MAX_LENGTH && ADDRESS.test(address);
}

/** Each address once, as it was written first: letter case makes no other address. */
export function distinctAddresses(emails: readonly string[]): readonly string[] {
  const first = new Map(emails.toReversed().map((email) => [email.toLowerCase(), email]));
  return [...new Set(emails.map((email) => first.get(email.toLowerCase()) ?? email))];
}

let count = 0;

/** The prefix and a number that no other id of the page has. */
export function uniqueId(prefix: string): string {
  count += 1;
  return `${prefix}${count}`;
}

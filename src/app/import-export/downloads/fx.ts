/** The download has begun long before; revoked at once, it might not. */
const KEEP_MS = 60_000;

/** Offers it as a download. */
export function saveFile(content: Blob | string, name: string, mimeType: string): void {
  const href = URL.createObjectURL(new Blob([content], { type: mimeType }));
  Object.assign(document.createElement("a"), { href, download: name }).click();
  setTimeout(() => URL.revokeObjectURL(href), KEEP_MS);
}

/** Whether a newer version has taken the place of the page's files: what hasn't been loaded yet is gone, and only a reload helps. */
export async function isPageOutdated(): Promise<boolean> {
  const script = document.querySelector<HTMLScriptElement>("script[type=module][src]");
  const answer = script && (await fetch(script.src, { method: "HEAD", cache: "no-store" }).catch(() => undefined));
  return answer?.status === 404;
}

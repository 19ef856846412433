import { get as getHttp, type IncomingMessage } from "node:http";
import { get as getHttps } from "node:https";
import { AppError } from "lib/error";
import { publicOnly } from "lib/net/public-address/node";
import { SECOND } from "lib/time";

const PATIENCE = 5 * SECOND;
const MOST_BYTES = 1_000_000;
const MOST_REDIRECTS = 5;

/** Throws for an address that must not be asked; else the options of the request. */
type Gate = typeof publicOnly;

function open(url: URL, gate: Gate, signal: AbortSignal): Promise<IncomingMessage> {
  return new Promise((resolve, reject) => {
    if (!/^https?:$/.test(url.protocol) || url.username || url.password) {
      throw new AppError("Only web addresses are asked.", { reason: "not-public" });
    }
    const headers = { accept: "text/html", "user-agent": "Ostrel link preview" };
    // Without an agent: a connection that is kept would be used again without a look-up.
    const options = { ...gate(url), headers, signal, agent: false };
    (url.protocol === "https:" ? getHttps : getHttp)(url, options, resolve).on("error", reject);
  });
}

/** What a page says of itself stands at its beginning, so the rest is left unread. */
async function beginning(answer: IncomingMessage): Promise<string> {
  const chunks: Buffer[] = [];
  let size = 0;
  for await (const chunk of answer) {
    chunks.push(chunk);
    size += chunk.length;
    if (size >= MOST_BYTES) break;
  }
  const isLatin = /charset="?(?:iso-8859-1|windows-1252)/i.test(answer.headers["content-type"] ?? "");
  return Buffer.concat(chunks).toString(isLatin ? "latin1" : "utf8", 0, MOST_BYTES);
}

/** A policy that names ancestors holds over the older header. */
export function forbidsFraming(headers: IncomingMessage["headers"]): boolean {
  const ancestors = /(?:^|[;,])\s*frame-ancestors([^;,]*)/i.exec(String(headers["content-security-policy"] ?? ""))?.[1];
  if (ancestors !== undefined) return !ancestors.split(/\s+/).includes("*");
  return /deny|sameorigin/i.test(String(headers["x-frame-options"] ?? ""));
}

/** The HTML at a public address, and where its redirects ended. Each of them passes the gate anew. */
export async function fetchPage(
  start: URL,
  gate: Gate = publicOnly,
): Promise<{ url: URL; html: string; forbidsFraming: boolean }> {
  const signal = AbortSignal.timeout(PATIENCE);
  let url = start;
  for (let redirects = 0; redirects <= MOST_REDIRECTS; redirects++) {
    const answer = await open(url, gate, signal);
    const { statusCode = 0, headers } = answer;
    const isHtml = /^(?:text\/html|application\/xhtml\+xml)/i.test(headers["content-type"] ?? "");
    if (statusCode === 200 && isHtml)
      return { url, html: await beginning(answer), forbidsFraming: forbidsFraming(headers) };
    answer.destroy();
    if (statusCode < 300 || statusCode >= 400 || !headers.location) break;
    url = new URL(headers.location, url);
  }
  throw new AppError("There is no web page at this address.", { reason: "no-page" });
}

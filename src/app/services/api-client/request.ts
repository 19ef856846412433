/*
 * Sends calls to the backend and decodes their answers. A signed-in call gets an access token,
 * goes through the retry loop for 401 and ends in send, which public calls reach directly. The
 * path decides between a GET with a query and a POST with a Transit body. One module-wide flag
 * remembers that the session was refused and stops later signed-in calls before they ask for a
 * token.
 */
import type { Answer, ApiRequest, GetPath, Path, PublicPath } from "api/endpoints";
import { accessToken } from "app/account/auth/manager";
import { apiOverride } from "app/services/api-client/override";
import { pacer } from "lib/async/pace";
import { delay } from "lib/async/promise";
import * as transit from "lib/codec/transit";
import { entry } from "lib/config";
import { AppError, errorData } from "lib/error";
import { logger } from "lib/logging";
import { ensureOk, wrapNetworkError } from "lib/net/fetch";

const TRANSIT = "application/transit+json";
const JSON_TYPE = "application/json";
const MAX_RETRIES = 3;
const RETRY_STEP_MS = 500;
const log = logger("app/services/api-client");

/** Endpoints that take a query, and the form of their answers. */
const queried: Readonly<Partial<Record<Path, string>>> = {
  "/templates": TRANSIT,
  "/media/unsplash/search/search/photos": JSON_TYPE,
  "/media/giphy/search": JSON_TYPE,
  "/media/icons8/search": JSON_TYPE,
  "/media/brandfetch/search": JSON_TYPE,
} satisfies Record<GetPath, string>;

/**
 * Set in one place and not reset, so it lasts as long as the loaded module. Public calls don't
 * look at it.
 */
let sessionInvalid = false;

/** One call to the backend, as the person signed in. After four 401 every further call is refused until the page is reloaded. */
export async function request<Called extends Path>(call: ApiRequest<Called>): Promise<Answer<Called>> {
  if (sessionInvalid)
    throw new AppError("Requests to the Ostrel API are being ignored.", { reason: "requests-ignored" });
  try {
    return await withUnauthorizedRetry(async (isRetry) => send(call, await accessToken({ renew: isRetry })));
  } catch (error) {
    const { status, reason } = errorData(error);
    // An "unauthenticated" reason without status 401 is not retried below, so a single one already
    // closes the session. Other failures pass through and leave it open.
    if (status === 401 || reason === "unauthenticated") {
      log.warn("Requests to the Ostrel API are unauthorized. Ignoring any further requests.");
      sessionInvalid = true;
    }
    throw error;
  }
}

/** Without a log-in. */
export function publicRequest<Called extends PublicPath>(call: ApiRequest<Called>): Promise<Answer<Called>> {
  return send(call);
}

async function withUnauthorizedRetry<Result>(attempt: (isRetry: boolean) => Promise<Result>): Promise<Result> {
  for (let retries = 0; ; retries += 1) {
    try {
      // The await matters: a bare return would let the rejection leave the loop without reaching
      // the catch. Each attempt after the first asks for a renewed token.
      return await attempt(retries > 0);
    } catch (error) {
      if (errorData(error).status !== 401 || retries === MAX_RETRIES) throw error;
      // Waits of 0, 500 and 1000 ms follow the first three 401 answers. At the fourth, `retries`
      // is 3 and the error is thrown.
      const wait = retries * RETRY_STEP_MS;
      log.warn(`Something went wrong. Retries left: ${MAX_RETRIES - retries}. Retrying in ${wait}. Error: ${error}`);
      await delay(wait);
    }
  }
}

/** Of a whole presentation, writing it and handing it over would together hold the page. */
async function written(params: object): Promise<string> {
  const pause = pacer();
  const body = transit.write(params);
  await pause();
  return body;
}

async function send<Called extends Path>(call: ApiRequest<Called>, token?: string): Promise<Answer<Called>> {
  const { path, params, signal, errorDataFn } = call;
  const base = entry(path === "/templates" ? "templates_api_endpoint" : "document_sync_api_endpoint");
  // An override takes the place of either endpoint, the one for templates included.
  const url = (apiOverride() ?? base) + path;
  const accept = queried[path] ?? TRANSIT;
  const headers = { Accept: accept, ...(token && { Authorization: `Bearer ${token}` }) };
  // Not awaited yet, so that a rejected fetch goes through wrapNetworkError below. An error while
  // writing the body is thrown from here as it is.
  const sent = queried[path]
    ? fetch(`${url}?${toQuery(params)}`, { headers, signal })
    : fetch(url, {
        method: "POST",
        headers: { ...headers, "Content-Type": TRANSIT },
        body: await written(params),
        signal,
      });
  const response = await ensureOk(await sent.catch(wrapNetworkError), errorDataFn);
  const body = await response.text().catch(wrapNetworkError);
  // JSON.parse would throw on an empty text, so an answer without content becomes undefined,
  // whatever type the caller named.
  if (body.trim() === "") return undefined as Answer<Called>;
  return (accept === JSON_TYPE ? JSON.parse(body) : transit.read(body)) as Answer<Called>;
}

function toQuery(params: object): URLSearchParams {
  // String(undefined) would send the word "undefined": { query: "cat", page: undefined } becomes
  // query=cat. A null is kept and sent as "null".
  const given = Object.entries(params).filter(([, value]) => value !== undefined);
  return new URLSearchParams(given.map(([key, value]) => [key, String(value)]));
}

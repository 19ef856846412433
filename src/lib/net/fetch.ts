import { entry } from "lib/config";
import { AppError, type ErrorData } from "lib/error";

/** Data of the error for an answer outside 200 to 299. */
export interface ResponseErrorData extends ErrorData {
  readonly status: number;
  readonly body: string;
  readonly headers: Readonly<Record<string, string>>;
  readonly url: string;
}

/** A good answer unchanged, else an error with ResponseErrorData. */
export async function ensureOk(
  response: Response,
  errorDataFn?: (data: ResponseErrorData) => Partial<ErrorData> | undefined,
): Promise<Response> {
  if (response.ok) return response;
  const data: ResponseErrorData = {
    status: response.status,
    // The status says more than a body that broke off.
    body: await response.text().catch(() => ""),
    headers: Object.fromEntries(response.headers),
    url: response.url,
    type: response.type,
    redirected: response.redirected,
    comment: "For these fields see https://developer.mozilla.org/en-US/docs/Web/API/Response",
  };
  throw new AppError(`Request error: ${response.statusText}`, { ...data, ...errorDataFn?.(data) });
}

/** `fetch` rejects with a TypeError when no answer comes: this throws it as a transient error, and others as they are. */
export function wrapNetworkError(error: unknown): never {
  if (!(error instanceof TypeError)) throw error;
  throw new AppError(
    "Unspecified request error",
    {
      message: error.message,
      fileName: Reflect.get(error, "fileName"),
      lineNumber: Reflect.get(error, "lineNumber"),
      transient: true,
      comment:
        "fetch() rejects with a TypeError when a network error is encountered or cross-origin access is misconfigured. See https://developer.mozilla.org/en-US/docs/Web/API/Window/fetch",
    },
    error,
  );
}

/** A relative path names a file beside the page. */
export async function fetchText(path: string): Promise<string> {
  const url = URL.canParse(path) ? path : entry("resources-url") + path;
  const response = await ensureOk(await fetch(url).catch(wrapNetworkError));
  return response.text().catch(wrapNetworkError);
}

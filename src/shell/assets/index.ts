/*
 * Runs the local HTTP server through which the application's pages reach their assets. Each
 * request is checked for where it comes from, split into namespace and name, and passed to the
 * route for its method. Whatever is thrown on the way ends in answerFailure, which turns the
 * error's data into a status. Starting up opens the storage first, since paths can't be built
 * before that, and starts the upload runner last.
 */
import { once } from "node:events";
import { createServer, type IncomingMessage, type ServerResponse } from "node:http";
import type { AddressInfo } from "node:net";
import { entry } from "lib/config";
import { errorData, errorMessage } from "lib/error";
import { logger } from "lib/logging";
import { isPlainName, openStorage } from "shell/assets/folders";
import { refusal, routes } from "shell/assets/routes";
import { startUploadRunner } from "shell/assets/uploads";
import { notify } from "shell/exception-tracker";

export { startUploadRunner } from "shell/assets/uploads";

const log = logger("shell/assets");

/** The application's pages always say where they come from; a browser's request that doesn't is another page's. */
function isFromApplication({ headers, socket }: IncomingMessage): boolean {
  if (![`localhost:${socket.localPort}`, `127.0.0.1:${socket.localPort}`].includes(headers.host ?? "")) return false;
  // An origin header settles the matter alone. Without one, a request passes only if it has
  // neither of the two headers below.
  if (headers.origin !== undefined) return headers.origin === entry("desktop-origin");
  return headers["sec-fetch-site"] === undefined && headers.referer === undefined;
}

function decode(segment: string): string {
  try {
    return decodeURIComponent(segment);
  } catch {
    throw refusal(400, "The path is not properly encoded.");
  }
}

async function answer(request: IncomingMessage, response: ServerResponse): Promise<void> {
  if (!isFromApplication(request)) throw refusal(403, "This server answers the Ostrel application only.");
  // Set before the route is looked up, so that the refusals and failures that follow carry it too
  // and the page can read them.
  response.setHeader("Access-Control-Allow-Origin", entry("desktop-origin"));
  // The name is decoded only after the split, so an encoded slash stays inside it:
  // "/ostrel-assets/doc-1/a%2Fb?size=3" gives "doc-1", "a%2Fb" and "?size=3", and the route sees
  // "a/b".
  const [, ns, name, query] = /^\/ostrel-assets\/([^/?]+)\/([^/?]+)(\?.*)?$/.exec(request.url ?? "") ?? [];
  const route = routes.get(request.method ?? "");
  if (!route || !ns || !name) throw refusal(404, "Not found.");
  if (!isPlainName(ns)) throw refusal(400, "The first segment may hold letters, digits and hyphens only.");
  await route({ ns, name: decode(name), query: new URLSearchParams(query), request, response });
}

function statusFor(error: unknown): number {
  const { reason, status, requestFailure } = errorData(error);
  if (reason === "refused" && status) return status;
  if (reason === "not-public") return 403;
  return requestFailure ? 502 : 500;
}

function answerFailure(response: ServerResponse, error: unknown): void {
  const status = statusFor(error);
  if (status === 500) {
    log.error("Ostrel-assets:", error);
    notify(error);
  } else log.warn("Ostrel-assets:", errorMessage(error), errorData(error));
  // What is left of a refused body is let through, or the sender would never read the answer.
  response.req.resume();
  response.writeHead(status, { "Content-Type": "text/plain; charset=utf-8" }).end(errorMessage(error));
}

/** Starts the server, and the uploads left from the last run. */
export async function startAssetsServer(folder: string): Promise<{ readonly port: number; readonly baseUrl: string }> {
  log.info("Shell: Starting server...");
  log.info("userData", folder);
  await openStorage(folder);
  const server = createServer((request, response) => {
    response.setHeader("X-Content-Type-Options", "nosniff");
    // An SVG is an image that can hold scripts.
    response.setHeader("Content-Security-Policy", "sandbox");
    answer(request, response).catch((error) => answerFailure(response, error));
  });
  // Port 0 lets the system choose a free one, which is known only once the server listens. Because
  // of unref the server alone doesn't keep the process running.
  await once(server.listen(0, "127.0.0.1").unref(), "listening");
  const { port } = server.address() as AddressInfo;
  log.info("ostrel.shell/start-assets-server! Assets server listening on port", port);
  startUploadRunner();
  return { port, baseUrl: `http://localhost:${port}/` };
}

import { existsSync } from "node:fs";
import { join } from "node:path";
import { configSources } from "backend/config";
import type { Backend } from "backend/context";
import { compressedFileReply } from "backend/http/compression";
import { type Reply, type Route, textReply, type WebRequest } from "backend/http/route";
import { cachedForAYear, fileReply, requestedFile } from "backend/http/send-file";
import { configFileOf, stageConfigScript } from "lib/config";

function applicationPage(backend: Backend, request: WebRequest): Reply {
  const path = join(backend.options.webDir, "index.html");
  if (!existsSync(path)) return textReply('Ostrel\'s page has not been built yet. Run "npm start".', 503);
  return fileReply(request, path);
}

function stageConfig(backend: Backend): Reply {
  const body = stageConfigScript(configFileOf(configSources(backend)));
  // Without a network the browser's Back takes the page from its cache, and the page needs this to find its backend.
  const headers = { "content-type": "text/javascript; charset=utf-8", "cache-control": "no-cache" };
  return { status: 200, headers, body };
}

async function staticFile(backend: Backend, request: WebRequest): Promise<Reply> {
  // Fonts keep their names, but without network a speaker view opens only with those that needn't be asked for again.
  const isLasting = /^(?:assets|fonts)\//.test(request.params.rest ?? "");
  const file = await requestedFile(request, backend.options.webDir);
  const headers = {
    // The application's page lies among them.
    ...(/\.html$/i.test(file) && { "x-frame-options": "DENY" }),
    ...(isLasting && { "cache-control": cachedForAYear }),
  };
  return compressedFileReply(request, file, headers);
}

export const applicationRoutes: readonly Route[] = [
  { method: "GET", path: "/", handle: applicationPage },
  { method: "GET", path: "/app/*", handle: applicationPage },
  { method: "GET", path: "/embed/:documentId", shared: true, handle: applicationPage },
  { method: "GET", path: "/static/app/:dist/config.js", shared: true, handle: stageConfig },
  { method: "GET", path: "/static/app/:dist/*", shared: true, handle: staticFile },
];

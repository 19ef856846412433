/*
 * Maps the path of a page's request to an answer, either a file to send or a text made on the
 * spot. Fixed addresses are tried first, then the static files in two folders; undefined means
 * that nothing is held there.
 */
import path from "node:path";
import type { PageAnswer, PageRequest } from "host/types";
import { configFileOf, entry, stageConfigScript } from "lib/config";
import { getPath } from "lib/net/url";
import { fileBelow } from "lib/system/files/node";
import { configSources, resourceUrl } from "shell/config";
import { logInPage } from "shell/log-in-page";
import { publicFolder, webFolder } from "shell/paths";

async function staticFile(urlPath: string): Promise<PageAnswer | undefined> {
  const base = entry("resources-url");
  // With the resources address as prefix that is cut off, otherwise "/static/":
  // "/static/img/a.png" gives "img/a.png".
  const relative = urlPath.slice(urlPath.startsWith(base) ? base.length : "/static/".length);
  // The built page's folder comes first, so its file wins over a public one of the same name.
  for (const folder of [webFolder(), publicFolder]) {
    const file = await fileBelow(folder, relative);
    if (file) return { file };
  }
  return undefined;
}

/** What the application's own origin holds: the page, its files and the log-in page. */
export async function answerPageRequest({ url }: PageRequest): Promise<PageAnswer | undefined> {
  const urlPath = getPath(url);
  // Every application path gets the same page, which finds its own way from the address.
  if (urlPath === "/" || urlPath.startsWith("/app")) return { file: path.join(webFolder(), "index.html") };
  if (urlPath === "/login") {
    // Its presence is enough; the value isn't read.
    const accountDeleted = new URL(url).searchParams.has("account_deleted");
    return { text: logInPage({ accountDeleted }), contentType: "text/html; charset=utf-8" };
  }
  // Built from the config at each request rather than read from a folder.
  if (urlPath === resourceUrl("config.js")) {
    return { text: stageConfigScript(configFileOf(configSources())), contentType: "text/javascript; charset=utf-8" };
  }
  return urlPath.startsWith("/static/") ? staticFile(urlPath) : undefined;
}

import { readFile } from "node:fs/promises";
import { createRequire } from "node:module";
import { dirname, join } from "node:path";
import type { Backend } from "backend/context";
import type { Reply, Route, WebRequest } from "backend/http/route";
import { cachedForAYear, folderReply } from "backend/http/send-file";
import { notFound } from "backend/refusal";

/**
 * An ES module has no require of its own; this one is used to find where a package is installed.
 */
const require = createRequire(import.meta.url);

/** Of an installed font package, by a name such as "open-sans". */
export function packageFolder(name: string): string | undefined {
  try {
    // The pattern keeps dots and slashes out of the module path. For a package that isn't
    // installed resolve throws, which becomes undefined like a refused name.
    return /^[a-z0-9-]+$/.test(name) ? dirname(require.resolve(`@fontsource/${name}/package.json`)) : undefined;
  } catch {
    return undefined;
  }
}

/** "Open Sans:400,700i". A family or face that isn't bundled adds nothing. */
async function familyRules(request: string): Promise<string> {
  // A family without a colon gets face 400.
  const [family = "", faces = "400"] = request.split(":");
  const name = family.trim().toLowerCase().replaceAll(" ", "-");
  const folder = packageFolder(name);
  if (!folder) return "";
  // "400,700i,400" reads 400.css and 700-italic.css, each once. A face such as "450" or "bold" is
  // dropped, and a sheet that can't be read counts as empty.
  const sheets = [...new Set(faces.split(","))]
    .filter((face) => /^[1-9]00i?$/.test(face))
    .map((face) => readFile(join(folder, `${face.replace("i", "-italic")}.css`), "utf8").catch(() => ""));
  // For "open-sans", url(./files/a.woff2) becomes url(files/open-sans/a.woff2). Seen from
  // /fonts/css this leads to /fonts/files/open-sans/a.woff2, so the rewriting and the two route
  // paths have to change together.
  return (await Promise.all(sheets)).join("\n").replaceAll(/url\((['"]?)\.\/files\//g, `url($1files/${name}/`);
}

async function styleSheet(_backend: Backend, { url }: WebRequest): Promise<Reply> {
  // Families may come as repeated parameters or in one, separated by "|"; the same request given
  // twice is answered once.
  const families = new Set(url.searchParams.getAll("family").flatMap((list) => list.split("|")));
  const body = (await Promise.all([...families].map(familyRules))).join("");
  return {
    status: 200,
    headers: { "content-type": "text/css; charset=utf-8", "cache-control": "public, max-age=86400" },
    body,
  };
}

function fontFile(_backend: Backend, request: WebRequest): Promise<Reply> {
  const folder = packageFolder(request.params.family ?? "");
  if (!folder) throw notFound("There is no such font.");
  return folderReply(request, join(folder, "files"), { "cache-control": cachedForAYear });
}

export const webFontRoutes: readonly Route[] = [
  { method: "GET", path: "/fonts/css", shared: true, handle: styleSheet },
  { method: "GET", path: "/fonts/files/:family/*", shared: true, handle: fontFile },
];

/*
 * Draws complete HTML documents for the pages that the backend makes itself, and serves the style
 * sheet, icon and fonts that they load. The replies build on each other: the plain page takes any
 * body, the article puts a bar and a heading around its content, and the not-found reply is an
 * article with another status. Script and content policy belong together, since the policy admits
 * the script by a hash of its text. The list of fonts likewise feeds both the style sheet and the
 * routes for the font files.
 */
import { createHash } from "node:crypto";
import { readFileSync } from "node:fs";
import { createRequire } from "node:module";
import { fileURLToPath } from "node:url";
import { perBackend } from "backend/context";
import type { Reply, Route } from "backend/http/route";
import { cachedForAYear, fileReply } from "backend/http/send-file";
import { html, Markup } from "backend/pages/html";
import { resourcePath } from "backend/settings";

export const logo = html`<svg class="logo" viewBox="0 0 24 24" role="img" aria-label="Ostrel"><path fill-rule="evenodd" d="M12 1.5a10.500 10.500 0 1 0 0 21 10.500 10.500 0 0 0 0-21zM7.400 8.200h9.200a1.200 1.200 0 0 1 1.200 1.200v5.200a1.200 1.200 0 0 1-1.200 1.200H7.400a1.200 1.200 0 0 1-1.200-1.200V9.400a1.200 1.200 0 0 1 1.200-1.200z"/></svg>`;

/** The second line lets the browser go back to a form's answer without sending the form again. */
const pageScript = `
if (matchMedia("(prefers-color-scheme: dark)").matches) document.documentElement.dataset.theme = "dark";
history.replaceState(null, "");
`;

/**
 * The browser hashes the exact text between the script tags, line breaks included, so the hash is
 * taken from the very string that the page inserts. No other source is listed for scripts, not
 * even the page's own host: a second script needs its own hash here.
 */
const contentPolicy = [
  "default-src 'self'",
  "img-src http: https: data:",
  "style-src 'self' 'unsafe-inline'",
  `script-src 'sha256-${createHash("sha256").update(pageScript).digest("base64")}'`,
  "frame-ancestors 'none'",
].join("; ");

/** A page that the backend draws itself. It works without the application's build, and runs no script of anybody else's. */
export function pageReply(title: string, body: Markup): Reply {
  // The title is a plain string and gets escaped. The script is wrapped as markup because escaped
  // quotes would change its text, and it would no longer match the hash.
  const page = html`<!doctype html>
<html lang="en" data-theme="light">
<head>
  <meta charset="utf-8">
  <meta name="viewport" content="width=device-width, initial-scale=1">
  <title>${title} · Ostrel</title>
  <script>${new Markup(pageScript)}</script>
  <link rel="icon" href="/pages/favicon.svg">
  <link rel="stylesheet" href="/pages/styles.css">
</head>
<body>${body}</body>
</html>`;
  const headers = { "content-type": "text/html; charset=utf-8", "content-security-policy": contentPolicy };
  return { status: 200, headers, body: page.text };
}

/** Text to read, under a bar with the logo. */
export function articleReply(title: string, content: Markup): Reply {
  // The title serves twice, for the browser's tab and as the heading.
  return pageReply(
    title,
    html`<header class="page-bar"><a href="/app">${logo}</a><a href="/help">Help</a></header>
      <main class="article"><h1>${title}</h1>${content}</main>`,
  );
}

export function notFoundReply(message: string): Reply {
  const content = html`<p class="lead">${message}</p><p><a class="button action big" href="/app">Go to Ostrel</a></p>`;
  return { ...articleReply("This link leads nowhere", content), status: 404 };
}

/** The interface kit's own sheets, so that these pages follow the application's look. */
const kitSheets = [
  "theme/tokens",
  "theme/base",
  "theme/fields",
  "theme/pieces",
  "controls/button/styles",
  "display/callout/styles",
];

/**
 * Finds a package's files from this module without loading them.
 */
const { resolve } = createRequire(import.meta.url);

/**
 * Family and weight. Each entry needs a sheet of that name in its package and a file for both
 * subsets below.
 */
const fonts = ["lato/400", "lato/700", "outfit/800"];

/**
 * The order counts: where rules are equally specific the later one wins, so the pages' own sheet
 * comes last and can override the kit.
 */
const styleSheet = perBackend(() =>
  [
    ...fonts.map((font) => resolve(`@fontsource/${font}.css`)),
    ...kitSheets.map((name) => fileURLToPath(new URL(`../../components/kit/${name}.css`, import.meta.url))),
    resourcePath("pages.css"),
  ]
    .map((path) => readFileSync(path, "utf8"))
    .join("\n"),
);

const iconFile = fileURLToPath(new URL("../../../resources/public/favicon.svg", import.meta.url));

/** Where the packages' own sheets look for them. */
const fontRoutes = fonts.flatMap((font) => {
  const [family, weight] = font.split("/");
  // "lato/400" gives lato-latin-400-normal.woff2 and lato-latin-ext-400-normal.woff2, each with a
  // route of its own. The paths are resolved while the module loads, so a missing font file shows
  // at the start and not at a request.
  return ["latin", "latin-ext"].map((subset): Route => {
    const name = `${family}-${subset}-${weight}-normal.woff2`;
    const file = resolve(`@fontsource/${family}/files/${name}`);
    return {
      method: "GET",
      path: `/pages/files/${name}`,
      handle: (_, request) => fileReply(request, file, { "cache-control": cachedForAYear }),
    };
  });
});

export const layoutRoutes: readonly Route[] = [
  {
    method: "GET",
    path: "/pages/styles.css",
    handle: (backend) => ({ status: 200, headers: { "content-type": "text/css" }, body: styleSheet(backend) }),
  },
  { method: "GET", path: "/pages/favicon.svg", handle: (_, request) => fileReply(request, iconFile) },
  ...fontRoutes,
];

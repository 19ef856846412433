// Bundles a program, given by its file below "src", into a folder, with its packages: a start would open hundreds of files.

import fs from "node:fs";
import path from "node:path";
import { pathToFileURL } from "node:url";
import { build } from "vite";
import { root } from "./setup.js";

const [, , source, folder] = process.argv;
const unfinished = `${folder}-${process.pid}`;
const DAY = 24 * 60 * 60 * 1000;

/** They hold files beside their scripts, or are large and seldom needed. */
const packagesLeftOut = ["@napi-rs/keyring", "better-sqlite3", "fontkit", "playwright-core", "sharp", "wawoff2"];

/** Files find what lies beside them by their own address, which stays that of their source. */
const keepAddresses = {
  name: "keep-addresses",
  transform: {
    filter: { code: "import.meta.url" },
    handler: (code, id) => code.replaceAll("import.meta.url", JSON.stringify(pathToFileURL(id).href)),
  },
};

await build({
  root,
  configFile: false,
  publicDir: false,
  logLevel: "error",
  resolve: { tsconfigPaths: true, alias: { postcss: path.join(root, "src", "lib", "no-css-parser.ts") } },
  plugins: [keepAddresses],
  ssr: { noExternal: true, external: packagesLeftOut },
  build: {
    ssr: true,
    outDir: unfinished,
    target: "node20",
    rolldownOptions: {
      input: { main: path.join("src", source) },
      // One letter beyond Latin doubles a file in memory, and it is read more slowly.
      output: { charset: "ascii" },
    },
  },
});

// An application that still runs may yet load a part of a recent one.
for (const name of fs.readdirSync(path.dirname(folder))) {
  const other = path.join(path.dirname(folder), name);
  if (fs.statSync(other).mtimeMs < Date.now() - 7 * DAY) fs.rmSync(other, { recursive: true, force: true });
}

try {
  fs.renameSync(unfinished, folder);
} catch {
  // Another start has built the same meanwhile.
  fs.rmSync(unfinished, { recursive: true });
}

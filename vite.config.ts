import { join } from "node:path";
import { defineConfig, type IndexHtmlTransformContext, type Plugin } from "vite";
import { fileOfAreas } from "./scripts/page-files.ts";

/** The last segment is the key `dist_id`. */
const base = "/static/app/local/";

/** Under names that don't change, since the shell's log-in page uses them too. */
const interfaceFonts: Readonly<Record<string, string>> = {
  "lato-latin-400-normal.woff2": "fonts/lato-regular.woff2",
  "lato-latin-700-normal.woff2": "fonts/lato-bold.woff2",
  "outfit-latin-800-normal.woff2": "fonts/markpro-heavy.woff2",
};

/** Before the page's script draws the first letters. A preloaded file would go unused where the browser still has the stylesheet. */
const loadInterfaceFonts = `
      for (const font of ["400 1em Lato", "700 1em Lato", "800 1em Outfit"]) document.fonts.load(font).catch(() => {});
    `;

/** By the second part of the address, the area that its page shows. */
const firstAreas = { dashboard: "dashboard", presentation: "editor" };

type Chunk = Extract<NonNullable<IndexHtmlTransformContext["bundle"]>[string], { type: "chunk" }>;

/** The area's scripts and style sheets, but for those that every page has. */
function filesOf(area: string, { bundle = {}, chunk: page }: IndexHtmlTransformContext): readonly string[] {
  const chunks = Object.values(bundle).filter((file): file is Chunk => file.type === "chunk");
  const withImports = (start?: Chunk): ReadonlySet<Chunk> => {
    const found = new Set(start ? [start] : []);
    for (const { imports } of found) for (const one of chunks) if (imports.includes(one.fileName)) found.add(one);
    return found;
  };
  const start = chunks.find(({ moduleIds }) => moduleIds.some((id) => id.endsWith(`/modules/areas/${area}.ts`)));
  const everywhere = withImports(page);
  return [...withImports(start)]
    .filter((chunk) => !everywhere.has(chunk))
    .flatMap(({ fileName, viteMetadata }) => [fileName, ...(viteMetadata?.importedCss ?? [])]);
}

/** The page's script asks for them too, but has to arrive and to start before it can. */
function loadFirstArea(context: IndexHtmlTransformContext): string {
  const files = Object.entries(firstAreas).map(([address, area]) => [address, filesOf(area, context)]);
  return `
      for (const file of new Map(${JSON.stringify(files)}).get(location.pathname.split("/")[2]) ?? []) {
        const kind = file.endsWith(".css") ? { rel: "preload", as: "style" } : { rel: "modulepreload" };
        const link = Object.assign(document.createElement("link"), kind, { crossOrigin: "", href: "${base}" + file });
        document.head.append(link);
      }
    `;
}

/** What the page asks for first, and the build doesn't know from imports. "config.js" comes from whoever serves the page. */
function firstRequests(): Plugin {
  return {
    name: "first-requests",
    transformIndexHtml: {
      order: "post",
      handler: (html, context) => ({
        // Before the style sheet, for which the scripts after it wait.
        html: html.replace('<link rel="stylesheet"', `<script>${loadFirstArea(context)}</script>\n    $&`),
        tags: [
          { tag: "script", children: loadInterfaceFonts, injectTo: "head" },
          { tag: "script", attrs: { src: `${base}config.js` }, injectTo: "body" },
        ],
      }),
    },
  };
}

const leanParser = (parser: string) => `
import { Parser as Whole } from ${JSON.stringify(parser)};
import { withNumericReferences } from ${JSON.stringify(join(import.meta.dirname, "src/lib/html-references/dom.ts"))};
export class Parser extends Whole {
  write(html) { super.write(withNumericReferences(html)); }
}`;

/**
 * The HTML sanitiser requires libraries whole, which no bundler can thin out: an HTML toolkit of which it uses the
 * parser alone, and a table of character names that the browser has anyway. A name that the parser doesn't know is
 * written out as text, so nothing unsafe gets past it for lack of one.
 */
function leanSanitizer(): Plugin {
  return {
    name: "lean-sanitizer",
    enforce: "pre",
    resolveId: {
      filter: { id: /^htmlparser2$|\/decode-data-html\.js$/ },
      async handler(id, importer) {
        if (id.endsWith(".js")) return this.resolve(id.replace("-html", "-xml"), importer);
        if (!importer?.includes("/sanitize-html/")) return null;
        return `\0lean-parser:${(await this.resolve(id, importer))?.id.replace(/index\.js$/, "Parser.js")}`;
      },
    },
    load: {
      filter: { id: /^\0lean-parser:/ },
      handler: (id) => leanParser(id.replace(/^.*?:/, "")),
    },
  };
}

/** Each icon's file repeats the same frame, of which only the shapes inside are drawn. */
function leanIcons(): Plugin {
  const shapes = (file: string) => `<svg>${file.replace(/\n\s*/g, "")}</svg>`;
  return {
    name: "lean-icons",
    transform: {
      filter: { id: /\/lucide-static\// },
      handler: (code) => ({
        code: code.replace(/<svg\s[^>]*>(.*?)<\/svg>/gs, (_, inside: string) => shapes(inside)),
        map: { mappings: "" },
      }),
    },
  };
}

function assetName({ names: [name = ""] }: { readonly names: readonly string[] }): string {
  return name === "index.css" ? "css/app.css" : (interfaceFonts[name] ?? "assets/[name]-[hash][extname]");
}

/** What knows nothing of the page's features. */
const lowerRows = /[\\/]src[\\/](lib|model|api|store|sync|runtime|headless)[\\/]/;

export default defineConfig({
  base,
  publicDir: "resources/public",
  resolve: { tsconfigPaths: true, alias: { postcss: join(import.meta.dirname, "src/lib/no-css-parser.ts") } },
  plugins: [firstRequests(), leanSanitizer(), leanIcons()],
  build: {
    outDir: process.env.OSTREL_WEB_DIR || "dist/web",
    emptyOutDir: true,
    sourcemap: true,
    // Older ones don't know ":dir", which would become a list of languages that no text is marked with.
    cssTarget: ["chrome120", "edge120", "firefox114", "safari16.4"],
    // Fonts come in many subsets, of which a page needs few: none belongs into the style sheet.
    assetsInlineLimit: 0,
    // The first load has a bench of its own.
    chunkSizeWarningLimit: 1000,
    reportCompressedSize: false,
    rolldownOptions: {
      output: {
        assetFileNames: assetName,
        // One quotation mark beyond Latin letters doubles the memory of a script, and the browser reads it more slowly.
        charset: "ascii",
        // The first script in four parts: browsers compile files side by side. The order is that of their imports.
        codeSplitting: {
          groups: [
            { name: "libraries", tags: ["$initial"], test: /[\\/]node_modules[\\/]/, priority: 4 },
            { name: "base", tags: ["$initial"], test: lowerRows, priority: 3 },
            { name: "app", tags: ["$initial"], test: /[\\/]src[\\/]app[\\/]/, priority: 2 },
            { name: "index", tags: ["$initial"], priority: 1 },
            { name: fileOfAreas(), debugName: "areas", includeDependenciesRecursively: false },
          ],
        },
      },
      // One index names all hooks; using one must not bring the others' libraries into the first load.
      treeshake: { moduleSideEffects: [{ test: /src[\\/]components[\\/]kit[\\/]hooks[\\/]/, sideEffects: false }] },
    },
  },
});

// Photographs and films the gallery's templates in the editor; the files are kept in the repository.
// Run after "npm run build" and build.ts: npx tsx scripts/templates/previews.ts
import { mkdirSync, rmSync, writeFileSync } from "node:fs";
import { resolve } from "node:path";
import { type StoredTemplate, storedTemplates } from "backend/gallery/stored";
import { resourcePath } from "backend/settings";
import sharp from "sharp";
import { showSlides } from "tests/decks/viewer";
import { startBackend } from "tests/support/backend";
import { launchBrowser, openWindow } from "tests/support/browser";
import { buildBackend } from "tests/support/build-backend";
import { film } from "../videos/film";

const [width, height] = [800, 450];
const FILMED_SLIDES = 7;
/** Of each slide's second, the last part is spent on the way to the next. */
const MOVING = 0.3;

const folder = resourcePath("templates", "previews");
const { built, remove } = await buildBackend(resolve());
const backend = await startBackend({ built, webDir: resolve(process.env.OSTREL_WEB_DIR || "dist/web") });
const browser = await launchBrowser();
const app = await openWindow(browser, backend.url, { as: "mara", deviceScaleFactor: 2 });

// tsx wraps named functions in a helper of its own, also those that are sent into the page.
await app.page.evaluate("globalThis.__name = (named) => named");

async function photograph({ entities }: StoredTemplate, count: number): Promise<readonly Buffer[]> {
  const pictures: Buffer[] = [];
  for await (const { slide, faults } of showSlides(backend, app, entities)) {
    // Fonts and pictures that are still on their way count as faults.
    for (let tries = 0; (await faults()).length > 0; tries++) {
      if (tries > 100) throw new Error((await faults()).join("\n"));
      await app.page.waitForTimeout(100);
    }
    await app.page.waitForLoadState("networkidle");
    // The canvas lies between pixels, so the outermost ones are partly the editor's.
    const whole = sharp(await slide.screenshot()).resize(width + 4, height + 4, { fit: "fill" });
    pictures.push(await whole.extract({ left: 2, top: 2, width, height }).webp({ quality: 88 }).toBuffer());
    if (pictures.length === count) break;
  }
  return pictures;
}

function slideShow(pictures: readonly Buffer[]) {
  const place = (index: number, x: number) =>
    `<image x="${x}" width="${width}" height="${height}" href="data:image/webp;base64,${pictures[index % pictures.length]?.toString("base64")}"/>`;
  return {
    viewBox: `0 0 ${width} ${height}`,
    draw(time: number) {
      const way = Math.max(0, (time % 1) - 1 + MOVING) / MOVING;
      const shift = Math.round((width * (1 - Math.cos(Math.PI * way))) / 2);
      return place(Math.floor(time), -shift) + place(Math.floor(time) + 1, width - shift);
    },
  };
}

try {
  rmSync(folder, { recursive: true, force: true });
  mkdirSync(folder);
  for (const template of storedTemplates().filter(({ preview }) => preview !== "none")) {
    const isFilmed = template.preview === "video";
    const pictures = await photograph(template, isFilmed ? FILMED_SLIDES : 1);
    writeFileSync(`${folder}/${template.key}.webp`, pictures[0] ?? "");
    if (!isFilmed) continue;
    const measures = { width, height, aspectRatio: width / height, duration: FILMED_SLIDES, frameRate: 25 };
    writeFileSync(`${folder}/${template.key}.mp4`, await film(browser, slideShow(pictures), measures, "mp4"));
  }
} finally {
  await Promise.all([browser.close(), backend.stop()]);
  remove();
}

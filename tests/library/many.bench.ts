/*
 * Compares how fast a long list opens with how fast a short one does, and counts the pictures
 * fetched on the way. `compare` grows a list to 20, times it with `opening`, grows it to its full
 * length and times it again in the same window. The benches give it an address, a selector and a
 * `grow` function that writes straight to the backend. Growing only adds entries, so the short run
 * has to come first.
 */
import { randomUUID } from "node:crypto";
import type { ObjectMap } from "api/objects";
import type { Route } from "lib/router";
import { params, workspaceId } from "tests/dashboard/support";
import { folderRoute } from "tests/library/support";
import { type AppWindow, setUpOstrel } from "tests/support/browser";
import { Writer, workspace } from "tests/support/documents";
import { expect, it } from "vitest";

const FEW = 20;
const MARK = "bench-picture";
const ostrel = setUpOstrel();

/** From the start of the page until `selector` holds `text`; the best of several, as the machine is shared. */
async function opening(app: AppWindow, at: Route, selector: string, text: string) {
  const times: number[] = [];
  const fetched = new Set<string>();
  // A set of addresses, so a picture asked for again in a later round counts once.
  app.page.on("request", (request) => request.url().includes(MARK) && fetched.add(request.url()));
  for (let round = 0; round < 4; round++) {
    await app.goto(at);
    // Polls in the page until the text is there. The value handed back is then
    // `performance.now()`, the milliseconds since this navigation began, so the delay of the test
    // process isn't measured.
    const shown = await app.page.waitForFunction(
      (wanted) => document.querySelector(wanted.selector)?.textContent?.includes(wanted.text) && performance.now(),
      { selector, text },
    );
    times.push(Number(await shown.jsonValue()));
  }
  // Leaves the list, so that it isn't open while `grow` adds the next entries.
  await app.page.goto("about:blank");
  return { ms: Math.round(Math.min(...times)), fetched: fetched.size };
}

/** `grow` brings the list to a length, and gives a text that shows only then. */
async function compare(what: string, many: number, at: Route, selector: string, grow: (to: number) => Promise<string>) {
  const app = await ostrel.open({ as: "mara" });
  const few = await opening(app, at, selector, await grow(FEW));
  const { ms, fetched } = await opening(app, at, selector, await grow(many));
  console.log(
    `${FEW} ${what} open in ${few.ms} ms, ${many} in ${ms} ms (${(ms / few.ms).toFixed(2)} times, limit 2); ${fetched} pictures fetched`,
  );
  // Soft expectations let all three limits be reported in one run. With 300 ms for the short list,
  // the long one may take 600.
  expect.soft(ms / few.ms).toBeLessThanOrEqual(2);
  // Were no marked picture fetched at all, the upper limit below would pass without proving
  // anything.
  expect.soft(fetched).toBeGreaterThan(0);
  expect.soft(fetched).toBeLessThanOrEqual(40);
}

async function libraryImages() {
  const writer = await Writer.signIn(ostrel.backend, "mara");
  const assets = Object.values(await writer.live(workspace, "library-asset"));
  const images = assets.filter((asset) => asset.mediaKind === "image");
  // The first stored image serves every entry, but the query makes each address different:
  // `a.webp?x=1` becomes `a.webp?bench-picture=7`. There must be at least one image to copy.
  const picture = (index: number) => `${images[0]?.url.replace(/\?.*/, "")}?${MARK}=${index}`;
  return { writer, images, picture };
}

it("a library of 2,000 pictures opens within twice the time of 20, and fetches only what is in sight", async () => {
  await compare("pictures", 2000, folderRoute("images"), ".images-grid", async (count) => {
    const { writer, images, picture } = await libraryImages();
    // Fills up to `count`: with 5 images present it adds 15 for the short run, then 1,980.
    // Numbering starts at `count`, so the addresses of the two runs, from 20 and from 2,000, don't
    // overlap.
    const added = Array.from({ length: count - images.length }, (_, index) => {
      const data = { ...images[0], name: `One of ${count}`, url: picture(count + index), updatedAt: Date.now() };
      return [randomUUID(), { data, meta: { type: "library-asset" } }];
    });
    await writer.write(workspace, Object.fromEntries(added) as ObjectMap);
    return `One of ${count}`;
  });
}, 600_000);

it("a list of 1,000 members opens within twice the time of 20, and fetches only the faces in sight", async () => {
  const { backend } = ostrel;
  const { picture } = await libraryImages();
  await compare("members", 1000, { name: "workspace-editors", params }, ".members-tabs", async (count) => {
    const present = backend.sql("SELECT 1 FROM editors WHERE workspaceId = ? AND leftAt IS NULL", workspaceId).length;
    // Continues from the members already present: with 7 of them it adds 7 to 19, and the next run
    // 20 to 999. No e-mail address or picture number is used twice.
    for (let index = present; index < count; index++) {
      const [userId, email] = [randomUUID(), `p${index}@vesper.example`];
      backend.sql(
        `INSERT INTO people (userId, editorId, sub, email, name, picture, color, legalConsentVersion, inboxKey, createdAt)
         VALUES (?, ?, ?, ?, ?, ?, '#0B7A75', 1, '', 1)`,
        ...[userId, randomUUID(), userId, email, `Person ${index}`, picture(index)],
      );
      backend.sql(
        `INSERT INTO editors (editorId, userId, workspaceId, role, source, createdAt) VALUES (?, ?, ?, 'member', 'discovery', 1)`,
        ...[randomUUID(), userId, workspaceId],
      );
    }
    return `Members ${count}`;
  });
}, 600_000);

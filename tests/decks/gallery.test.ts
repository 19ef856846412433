/*
 * Checks the template gallery from three sides: plain HTTP calls, a signed-in client and a browser
 * window. The tests share one `ostrel` set-up and hold the backend's answers against what the code
 * itself keeps, namely the stored templates, the annotation tables and a seeded document. Several
 * compare whole lists or sets, so adding or removing a template can call for a change here.
 */
import type { Answer } from "api/endpoints";
import { storedTemplates } from "backend/gallery/stored";
import { deckId } from "backend/seed/compose";
import { read } from "lib/codec/transit";
import { allBlocks } from "model/entities/groups";
import { isActivatedTemplate } from "slide-design/templates";
import { annotationsByTemplate } from "slide-design/templates/data/annotations";
import { showSlides } from "tests/decks/viewer";
import { type Client, statusOf } from "tests/support/backend";
import { eventually, setUpOstrel } from "tests/support/browser";
import { Writer, workspace } from "tests/support/documents";
import { expect, test } from "vitest";

const ostrel = setUpOstrel();

/**
 * Without a client no authorization header is sent, so the request is anonymous. The body is taken
 * as text because `read` decodes it, and the cast to the answer's type is not checked at run time.
 */
async function list(query: string, client?: Client): Promise<Answer<"/templates">> {
  const headers = client && { authorization: `Bearer ${client.tokens.access_token}` };
  const response = await fetch(`${ostrel.backend.url}/templates?${query}`, { headers });
  return read(await response.text()) as Answer<"/templates">;
}

const names = ({ templates }: Answer<"/templates">) => templates.map(({ name }) => name);

test("a seed gives an order of its own, the same in one answer as page by page", async () => {
  const whole = await list("order-seed=7&slide-limit=1");
  expect(whole.after).toBeUndefined();
  // `slide-limit` shortens `slides` but must leave `slideCount` at the template's full number,
  // here 8 to 15.
  expect(
    whole.templates.every(({ slides, slideCount }) => slides.length === 1 && slideCount >= 8 && slideCount <= 15),
  ).toBe(true);
  expect(names(await list("order-seed=8"))).not.toEqual(names(whole));

  // Two pages of ten must add up to the whole list in the same order, and the second must give no
  // `after`. That holds only while the gallery has from 11 to 20 templates.
  const first = await list("order-seed=7&limit=10");
  const rest = await list(`order-seed=7&limit=10&after=${first.after}`);
  expect([...names(first), ...names(rest)]).toEqual(names(whole));
  expect(rest.after).toBeUndefined();
});

// The second row separates listing from fetching: without the query mara does not see the draft in
// the list, yet can fetch it by its id. For jonas the query changes nothing, and the fetch answers
// 404.
test.for([
  ["mara", "show-unpublished=true", true, 200],
  ["mara", "", false, 200],
  ["jonas", "show-unpublished=true", false, 404],
] as const)(
  "the draft is for the developers' workspace: %s asks with '%s'",
  async ([person, query, listed, status]) => {
    const draft = storedTemplates().find((template) => template.draft);
    const client = await ostrel.backend.signIn(person);
    expect(names(await list(query, client)).includes(draft?.name ?? "")).toBe(listed);
    expect(await statusOf(client.call("/fetch-template", { templateId: draft?.id ?? "" }))).toBe(status);
  },
);

test("every category has templates that are listed, and every preview and photo is served", async () => {
  const { templates } = await list("");
  const categories = await (await ostrel.backend.signIn("jonas")).call("/fetch-template-categories", {});
  expect(categories.filter(({ templateIds }) => templateIds.length === 0)).toEqual([]);
  // Equal sets work both ways: no category may point to an unlisted template, and no listed
  // template may be without a category. One template may stand in several.
  expect(new Set(categories.flatMap(({ templateIds }) => templateIds))).toEqual(new Set(templates.map(({ id }) => id)));

  const addresses = templates.flatMap(({ previewImage = [], previewVideo = [], slides }) =>
    [previewImage, previewVideo, ...slides.flatMap(allBlocks).map((block) => ("url" in block ? block.url : []))].flat(),
  );
  for (const address of new Set(addresses)) {
    const response = await fetch(address);
    // The body is read to its end so that the connection is free again before the next request.
    await response.arrayBuffer();
    expect(response.headers.get("content-type"), address).toMatch(/^(image|video)\//);
  }
});

test("annotations name the slides and blocks that the gallery hands out", async () => {
  const client = await ostrel.backend.signIn("jonas");
  // With an empty map the loop below would pass without checking anything.
  expect(annotationsByTemplate.size).toBeGreaterThan(0);
  for (const [templateId, table] of [...annotationsByTemplate].filter(([id]) => isActivatedTemplate(id))) {
    const template = await client.call("/fetch-template", { templateId });
    const slides = [...template.slides, ...(template.everydaySlides ?? [])];
    // Order counts too: the table's keys must follow the slides, with the everyday slides after
    // them.
    expect(Object.keys(table.slides ?? {})).toEqual(slides.map(({ id }) => id));
    for (const slide of slides) {
      // A slide without an entry falls through the defaults: `[]` has no first item, `{}` takes
      // its place, and each list comes out empty.
      const [{ decorative = [], footer = [], headers = [], groups = [] } = {}] = table.slides?.[slide.id] ?? [];
      const grouped = [...groups].flatMap((grouping) => [...grouping].flatMap((item) => [...item]));
      const named = [...decorative, ...footer, ...headers, ...grouped, slide.backgroundImage ?? []].flat();
      // This goes one way only: each named id must exist on the slide, but a block may go unnamed.
      expect(allBlocks(slide).map(({ id }) => id)).toEqual(expect.arrayContaining(named));
      if (slide.backgroundImage) expect(decorative).toContain(slide.backgroundImage);
    }
  }
});

test("every slide of the gallery is drawn whole, and the console stays silent", { timeout: 600_000 }, async () => {
  const app = await ostrel.open({ as: "mara" });
  for (const { name, entities } of storedTemplates()) {
    for await (const { number, faults } of showSlides(ostrel.backend, app, entities)) {
      await eventually(async () => (await faults()).map((fault) => `${name} ${number}: ${fault}`)).toEqual([]);
    }
  }
  expect([...app.errors, ...app.warnings]).toEqual([]);
});

test("the library's templates are published once, one of them without its latest change", async () => {
  // Counting after a restart shows that starting again does not publish the templates a second
  // time.
  await ostrel.backend.restart();
  const mara = await Writer.signIn(ostrel.backend, "mara");
  expect(Object.keys(await mara.live(workspace, "template"))).toHaveLength(5);
  const templateId = deckId("station-notices");
  // The same id gives two texts: the gallery serves the published state, while the document's
  // snapshot already has the later wording.
  expect(JSON.stringify(await mara.client.call("/fetch-template", { templateId }))).toContain("the tea is");
  expect(JSON.stringify(await mara.snapshot(templateId))).toContain("the soup is");
});

/*
 * Checks the copying of slides and whole documents, and the finding, re-targeting and stripping of
 * links between slides. The tests share one small document, and a helper inserts its first slide
 * either into the same document or into an empty map of another workspace. New ids are counted up
 * from 500, so they never meet those of the originals, and expected ids can be written out.
 */
import { copyDocument, copyForInsert, remapSlideLinks, slideLinks, stripSlideLinks } from "model/entities/core";
import { documentId, entityMap, html, id, idsFrom, textBlock } from "model/entities/fixtures";
import type { EntityMap, TableBlock } from "model/types";
import { expect, it } from "vitest";

const [first, second, removed, style, font, group, member, table, clip] = [10, 20, 30, 40, 41, 11, 12, 13, 14].map(
  id,
) as [string, string, string, string, string, string, string, string, string];
const anchor = (slideId: string) => html(`<p><a href="#slide-${slideId}">go</a></p>`);
const { frame } = textBlock(member);
const segments = [first, second].map((slideId, place) => ({ slideId, time: place * 2000 }));
const camera = { mediaKind: "mux", playbackId: "p", assetId: "a", uploadId: "u", duration: 5 } as const;

/**
 * Holds a case for each rule of references: the child 99 leads to no entity and is dropped, while
 * the theme "ocean" is no entity either but stays. The slide `removed` isn't in the document's
 * list, so a copy of the document doesn't reach it.
 */
const entities = entityMap(
  { id: documentId, kind: "document", slides: [first, second] },
  {
    id: first,
    kind: "slide",
    children: [group, table, id(99)],
    theme: style,
    clips: [clip],
    notes: anchor(first),
    assignee: id(7),
    status: "todo",
    layout: { name: "Title" },
  },
  { id: group, kind: "group", frame, children: [member] },
  textBlock(member, { link: { slideId: second }, fontFamily: `font-${font}` }),
  { id: table, kind: "block", type: "table", frame, cells: [[anchor(second), ""]] },
  { id: clip, kind: "clip", segments, camera, createdAt: 1, editorId: id(7) },
  { id: second, kind: "slide", children: [], theme: "ocean", notes: anchor(first) },
  { id: removed, kind: "slide", children: [], notes: anchor(second) },
  { id: style, kind: "style", name: "Ours", workspaceStyleId: id(8) },
  { id: font, kind: "font", fontFamily: "Ours", type: "custom", variants: [] },
);

function insertFirstSlide(target: EntityMap, isSame: boolean) {
  const options = { entities: target, sameDocument: isSame, sameWorkspace: isSame, newId: idsFrom(500) };
  const copies = copyForInsert(entities, [first], options);
  // Goes through the map of ids, which also has the styles and fonts that were left out of the
  // copies; for those it finds nothing.
  const copyOf = (original: string) => copies.entities.find((entity) => entity.id === copies.ids.get(original));
  return { ...copies, copyOf };
}

it("copies a slide within its document: inner links follow, outer ones stay, styles and fonts aren't repeated", () => {
  const { ids, copyOf, entities: copies } = insertFirstSlide(entities, true);
  const slideId = ids.get(first) ?? "";
  expect(copies.filter((copy) => copy.id in entities)).toEqual([]);
  // The theme is unchanged because a style keeps its id. `toEqual` takes an undefined `layout` for
  // a missing one.
  expect(copyOf(first)).toEqual({
    ...entities[first],
    id: slideId,
    children: [ids.get(group), ids.get(table)],
    clips: [ids.get(clip)],
    notes: anchor(slideId),
    layout: undefined,
  });
  expect(copyOf(clip)).toMatchObject({ segments: [{ slideId }, { slideId: second }] });
  expect(copyOf(member)).toMatchObject({ link: { slideId: second } });
});

it("copies a slide into another workspace: with style and font, without outer links, assignee and status", () => {
  const { copyOf } = insertFirstSlide({}, false);
  expect(copyOf(style)).toEqual({ id: style, kind: "style", name: "Ours" });
  expect(copyOf(font)).toEqual(entities[font]);
  // Compares the names themselves, since `toEqual` on the slide would let an attribute pass that
  // is there but undefined.
  expect(Object.keys(copyOf(first) ?? {})).toEqual(["id", "kind", "children", "theme", "clips", "notes"]);
  expect(copyOf(member)).not.toHaveProperty("link");
  expect(copyOf(table)).toMatchObject({ cells: [["<p>go</p>", ""]] });
});

it("copies a whole document without what was deleted", () => {
  const copy = copyDocument(entities, documentId, id(3), idsFrom(500));
  expect(Object.keys(copy).filter((key) => key in entities)).toEqual([style, font]);
  // Ten entities go in and nine come out: only `removed` is lost.
  expect(Object.keys(copy)).toHaveLength(Object.keys(entities).length - 1);
  // The document takes the id it is given and uses up none of the new ones. The slides get 500 and
  // 501 because they are reached before their blocks and clips.
  expect(copy[id(3)]).toMatchObject({ slides: [id(500), id(501)] });
  expect(copy[id(501)]).toMatchObject({ theme: "ocean", notes: anchor(id(500)) });
});

// Where nothing is expected, the markup must come back as it was: a link to another slide, or a
// web address that merely ends in the same hash, isn't touched.
it.each([
  [`<a href="#slide-${first}"><span>a &amp; b</span></a>`, "a &amp; b"],
  [`<a style="color: red" title="a > b" href='#slide-${first}'>x</a>`, '<span style="color: red">x</span>'],
  [`<a href="#slide-${first}" style="">x</a>`, '<span style="">x</span>'],
  [`<a href="#slide-${second}">x</a><a href="https://example.org/#slide-${first}">y</a>`, undefined],
])("strips the link in %s", (markup, expected) => {
  expect(stripSlideLinks(html(markup), new Set([first]))).toBe(expected ?? markup);
});

it("finds and re-targets links in all their forms", () => {
  // The notes of `removed` lead to the second slide too, but a slide outside the document isn't
  // reported. Nor, below, is the first slide's link to itself.
  expect(slideLinks(entities, new Set([second]))).toEqual({ blocks: [entities[table], entities[member]], slides: [] });
  expect(slideLinks(entities, new Set([first]))).toEqual({ blocks: [], slides: [second] });
  const block = entities[table] as TableBlock;
  expect(remapSlideLinks(() => id(5), block).cells).toEqual([[anchor(id(5)), ""]]);
  // Without a new target the very same object comes back, not an equal copy.
  expect(remapSlideLinks(() => undefined, block)).toBe(block);
});

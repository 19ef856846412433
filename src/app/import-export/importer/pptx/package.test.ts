// @vitest-environment happy-dom
import {
  design,
  imported,
  page,
  picture,
  place,
  pptxFile,
  presentation,
  rels,
  shape,
  words,
} from "app/import-export/importer/pptx/fixtures";
import { openPackage, resolvePath } from "app/import-export/importer/pptx/package";
import { strToU8, zipSync } from "fflate";
import { errorData } from "lib/error";
import { describe, expect, it } from "vitest";

const hello = { shapes: shape(place, words("Hello")) };
/**
 * An intact file, from which several broken ones below are made.
 */
const sound = pptxFile([hello]);
/**
 * Turns the outcome into a word and never rejects. A file that gets through gives "accepted", and
 * an error without a reason "other", so either shows in the comparison.
 */
const reasonOf = (work: Promise<unknown>) =>
  work.then(
    () => "accepted",
    (error) => errorData(error).reason ?? "other",
  );

/** Changes every record of the archive's directory. */
function patched(bytes: Uint8Array, change: (view: DataView, record: number) => void): Uint8Array<ArrayBuffer> {
  // A copy, because `sound` is shared by several cases; it also has a buffer of its own that
  // starts at 0, as the view needs.
  const copy = new Uint8Array(bytes);
  const view = new DataView(copy.buffer);
  // Looks at each byte for the signature of a directory record, in little-endian order, since
  // records differ in length.
  for (let at = 0; at < copy.length - 4; at++) if (view.getUint32(at, true) === 0x02014b50) change(view, at);
  return copy;
}

it.each([
  ["ppt/slides", "../slideLayouts/a.xml", "ppt/slideLayouts/a.xml"],
  ["ppt/slides", "./media/../a.png", "ppt/slides/a.png"],
  ["ppt/slides", "../../../a.xml", "a.xml"],
  ["ppt/slides", "/other/a.xml", "other/a.xml"],
])("resolves from %s the target %s", (folder, target, path) => {
  // The cases include a target that climbs above the root, where the surplus steps are ignored,
  // and one with a leading slash, which disregards the folder.
  expect(resolvePath(folder, target)).toBe(path);
});

describe("refuses", () => {
  // Bytes 8 and 9 of a directory record are flags, and the lowest bit marks an encrypted entry.
  // The document type is refused even inside a comment and in mixed case.
  it.each([
    ["what is no archive", strToU8("A letter, and long enough to hold the end of an archive."), "no-archive"],
    ["an empty file", new Uint8Array(), "no-archive"],
    ["a file that is cut off", sound.slice(0, -30), "no-archive"],
    ["encrypted entries", patched(sound, (view, at) => view.setUint16(at + 8, 1, true)), "no-archive"],
    ["another kind of document", pptxFile([], { "ppt/presentation.xml": "<document/>" }), "no-slides"],
    ["a missing slide", pptxFile([hello], { "ppt/slides/0.xml": undefined }), "no-content"],
    [
      "a document type in a theme",
      pptxFile([hello], { "ppt/theme/theme.xml": "<!-- <!DocType --><a/>" }),
      "malicious-xml",
    ],
    [
      "10,001 entries",
      zipSync(
        Object.fromEntries(Array.from({ length: 10_001 }, (_, n) => [`${n}.bin`, [new Uint8Array(), { level: 0 }]])),
      ),
      "too-large",
    ],
  ])("%s", async (_, bytes, reason) => {
    expect(await reasonOf(imported(new Uint8Array(bytes)))).toBe(reason);
  });

  it("a part that inflates beyond 100 MB, though it claims to be small", async () => {
    // 101 MB of zeros pack into a small archive, and the low level keeps that quick.
    const bomb = zipSync({ "a.xml": new Uint8Array(101 * 2 ** 20) }, { level: 1 });
    // At byte 24 a record states the inflated size. It now says 10, so only counting the bytes
    // that really come out can find the excess.
    const lying = patched(bomb, (view, at) => view.setUint32(at + 24, 10, true));
    expect(await reasonOf(openPackage(new Blob([lying])))).toBe("too-large");
  }, 120_000);
});

it("finds parts wherever the relationships say, also in UTF-16", async () => {
  // The usual presentation is taken away, so the slide is reached only through the relations: a
  // target from the root, then one with an escaped space. The byte order mark at its start tells
  // the encoding.
  const bytes = pptxFile([], {
    "_rels/.rels": rels({ main: ["officeDocument", "/talk.xml"] }),
    "ppt/presentation.xml": undefined,
    "talk.xml": presentation(1),
    "_rels/talk.xml.rels": rels({ slide0: ["slide", "my%20pages/one.xml"] }),
    "my pages/one.xml": new Uint8Array(Buffer.from(`\ufeff${page("sld", hello)}`, "utf16le")),
  });
  expect((await imported(bytes))[0]?.blocks).toMatchObject([{ block: { body: expect.stringContaining("Hello") } }]);
});

it.each([...Object.keys(design("main")), "ppt/theme/theme.xml", "ppt/slides/_rels/0.xml.rels", "_rels/.rels"])(
  "does without %s",
  async (path) => {
    // Both targets are missing from the archive. The notes are passed over, and the picture is
    // reported as unsupported.
    const related = { notes: ["notesSlide", "../gone.xml"], image: ["image", "../gone.png"] } as const;
    const [slide] = await imported(
      pptxFile([{ shapes: hello.shapes + picture("image"), related }], { [path]: undefined }),
    );
    // The text must survive the loss of any one of these parts, and the order of the elements is
    // kept.
    expect(slide?.blocks).toMatchObject([{ block: { type: "text" } }, { unsupported: "image" }]);
  },
);

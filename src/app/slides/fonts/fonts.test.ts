// @vitest-environment happy-dom
import "app/slides/fonts/fx";
import "app/frame/page/fx";
import { existsSync } from "node:fs";
import { initialState } from "app/db";
import { request } from "app/services/api-client";
import {
  builtInFamily,
  fontDescriptors,
  fontFaceCss,
  resolveFontChoice,
  slideFonts,
  webFontCatalogue,
} from "app/slides/fonts/core";
import { uploadFontFile } from "app/slides/fonts/dom";
import { declareFontFaces } from "app/slides/fonts/faces";
import { fontVariants } from "app/slides/fonts/variants";
import { AppError } from "lib/error";
import { fontCssName } from "model/text-style";
import { defaultTheme } from "model/theme/core";
import type { FontFamily, FontVariant, ResolvedSlide, RichTextHtml } from "model/types";
import { afterEvent, dispatchSync } from "store/events";
import type { AppEvent } from "store/registry";
import { getState, initState } from "store/state";
import { afterEach, describe, expect, it, onTestFinished, vi } from "vitest";

// Only `request` is replaced; the module's other exports stay real. Until a test gives it an
// answer, a call returns undefined.
vi.mock("app/services/api-client", async (original) => ({ ...(await original<object>()), request: vi.fn() }));
// This takes back the `fetch` that `answerWith` stubs. It leaves the answers of `request` alone,
// so each upload test that needs one sets its own.
afterEach(() => vi.unstubAllGlobals());

const face = (weight: number, style: FontVariant["style"] = "normal", own?: Partial<FontVariant>): FontVariant => ({
  name: "Face",
  weight,
  style,
  files: [],
  ...own,
});
/**
 * The id is fixed, so each family made here has the CSS name "font-id", whatever its `fontFamily`.
 */
const custom = (variants: readonly FontVariant[], fontFamily = "Own"): FontFamily => ({
  id: "id",
  type: "custom",
  fontFamily,
  variants,
});

/**
 * Call it inside a test and before the action: the returned array is live and fills as events
 * pass. The listener is removed when the test ends.
 */
function noteEvents(): AppEvent[] {
  const events: AppEvent[] = [];
  onTestFinished(afterEvent((event) => events.push(event)));
  return events;
}

// An asterisk marks a synthetic face. In the first row nothing upright is heavier than 400, so a
// 700 is added and both get italics. In the second, 600 already counts as bold, and 400 is
// directly followed by its own italic, so only 600i is made. In the third, a lone italic brings no
// upright 400, just the added bold and its italic.
it.each([
  [[face(400)], "400 400i* 700* 700i*"],
  [[face(600), face(400, "italic"), face(400)], "400 400i 600 600i*"],
  [[face(400, "italic")], "400i 700* 700i*"],
])("completes variants with what the browser can make (%#)", (variants, offered) => {
  const short = ({ weight, style, synthetic }: FontVariant) =>
    `${weight}${style === "italic" ? "i" : ""}${synthetic ? "*" : ""}`;
  expect(fontVariants(custom(variants)).map(short).join(" ")).toBe(offered);
});

it("declares a face's files in their order, and names faces in short", () => {
  const files = [
    { local: "Lato", url: "", format: "" },
    { url: "https://files.example/a", format: "woff2" },
  ];
  const family = custom([
    face(400, "normal", { files }),
    face(700, "italic"),
    face(400, "normal", { familyOverride: "font-other" }),
  ]);

  // Just one rule comes out of three variants, because the other two have no files and so an empty
  // `src`. The descriptors below list all three, grouped by the name they are declared under.
  expect(fontFaceCss(family)).toBe(
    '@font-face {font-family:"font-id";font-style:normal;font-weight:400;src:local("Lato"), url("https://files.example/a") format("woff2");}',
  );
  expect(fontDescriptors(family)).toEqual(["font-id:n4,i7", "font-other:n4"]);
});

it("has a catalogue of 122 families, and the file of each upright regular face that it offers", () => {
  // Two families with the same CSS name would collapse in the set and lower the count.
  expect(new Set(webFontCatalogue.map(fontCssName)).size).toBe(122);
  const sheets = webFontCatalogue.map(({ fontFamily, variants }) => {
    // A family without a 400 is checked by the weight of its first variant.
    const weight = variants.find((variant) => variant.weight === 400)?.weight ?? variants[0]?.weight;
    return `node_modules/@fontsource/${fontFamily.toLowerCase().replaceAll(" ", "-")}/${weight}.css`;
  });
  // Comparing the missing paths with an empty list makes a failure name them. The paths are
  // relative, so the test has to run from the directory that holds node_modules.
  expect(sheets.filter((sheet) => !existsSync(sheet))).toEqual([]);
});

it("stores a chosen font under the name of its kind", () => {
  // The uploaded "Lato" shares its name with a web font and loses to it, while "Outfit" is found
  // at the first attempt, as "font-Outfit".
  const uploaded = [custom([face(400)]), custom([face(400)], "Lato")];
  expect(
    ["Outfit", "Lato", "Own", "Gone"]
      .map((name) => resolveFontChoice(name, uploaded))
      .map((family) => family && fontCssName(family)),
  ).toEqual(["font-Outfit", "Lato", "font-id", undefined]);
});

it("finds the fonts of a slide's theme, blocks, texts, cells and chart labels", () => {
  const placed = { kind: "block", id: "a", frame: { xStart: 0, xEnd: 1, yStart: 0, yEnd: 1 } } as const;
  // The quotes are written as entities, as they must be inside a double-quoted attribute; the
  // search for inline families has to skip the first and stop at the second.
  const span = (name: string) => `<p><span style="font-family:&quot;${name}&quot;, serif">a</span></p>` as RichTextHtml;
  // One text has an object for a body whose `toString` can't be called. Joining it with the others
  // would throw, so it must be dropped before the texts are searched.
  const children: ResolvedSlide["children"] = [
    {
      ...placed,
      kind: "group",
      children: [{ ...placed, type: "text", textStyle: "paragraph", fontFamily: "font-id", body: span("Open Sans") }],
    },
    { ...placed, type: "table", cells: [["", span("Lora")]] },
    { ...placed, type: "text", textStyle: "paragraph", body: { toString: 1 } as unknown as RichTextHtml },
    { ...placed, type: "chart", chartType: "bar", data: [], "value-labels/font-family": "Anton" },
  ];
  // The order is part of the expectation: the theme's font first, then the blocks as they stand,
  // with a block's own attributes before its texts.
  const found = slideFonts({ id: "slide", kind: "slide", index: 0, theme: defaultTheme, children }, [
    custom([face(400)]),
  ]);
  expect(found.map(({ fontFamily }) => fontFamily)).toEqual(["Inter", "Own", "Open Sans", "Lora", "Anton"]);
});

it("links each web font once, also one whose name is part of another's", () => {
  const linked: string[] = [];
  const page = document.implementation.createHTMLDocument();
  page.head.append = (link) => void linked.push((link as HTMLLinkElement).href.replace(/.*=|:.*/g, ""));
  // The promises are not awaited, as those for linked sheets never settle here. The links are made
  // before the first await, so they can be checked right after the loop. "Inter" is declared
  // through the default style sheet and needs no link.
  for (const name of ["Open Sans Condensed", "Open Sans", "Open Sans", "Inter"])
    void declareFontFaces(page, [builtInFamily(name) as FontFamily]);
  expect(linked).toEqual(["Open+Sans+Condensed", "Open+Sans"]);
});

describe("uploading", () => {
  const upload = { file: new File(["font"], "own.ttf"), contentType: "font/ttf" };
  // What the answers below should become: the label keeps its spaces, which are trimmed when a
  // family is built, and the weight is 400 because the answer names none.
  const variant = {
    familyOverride: "Own",
    format: "woff2",
    label: " Oblique ",
    style: "italic",
    url: "https://files.example/key.woff2",
    weight: 400,
  } as const;

  // `put` plays the storage, and `request` answers by path. The processed address is built from
  // the one it was sent, so it matches `variant.url` only if the signature was cut off first.
  function answerWith(put: () => Promise<Response>): void {
    initState(initialState());
    vi.stubGlobal("fetch", put);
    vi.mocked(request).mockImplementation(async ({ path, params }) =>
      path === "/asset/upload-url"
        ? { url: "https://files.example/key?signature=1" }
        : {
            fontFamily: "Own",
            url: `${Reflect.get(params as object, "url")}.woff2`,
            format: "woff2",
            styleName: " Oblique ",
            italic: true,
          },
    );
  }

  it("reports the face, and lets it be tried under the upload's key", async () => {
    answerWith(async () => new Response());
    const events = noteEvents();
    await uploadFontFile("key", upload, new AbortController().signal);

    expect(events).toEqual([
      ["fonts/upload-started", "key", "own.ttf"],
      ["fonts/upload-processed", "key", variant],
    ]);
    expect(document.getElementById("font-key")?.textContent).toContain(variant.url);
  });

  it.each([
    [false, ["fonts/upload-started", "fonts/upload-failed"]],
    [true, ["fonts/upload-started"]],
  ])("reports a refused file unless it was cancelled (%s)", async (cancelled, reported) => {
    // The mocks ignore the signal, so the upload fails with 403 in both rows; what differs is
    // whether the failure is reported.
    answerWith(async () => new Response(null, { status: 403 }));
    const events = noteEvents();
    await uploadFontFile("key", upload, cancelled ? AbortSignal.abort() : new AbortController().signal);
    await expect.poll(() => events.map(([id]) => id)).toEqual(reported);
  });

  it.each([
    [400, "It is damaged"],
    [413, "up to 30 MB"],
  ])("says what is wrong with a file that is refused with %i", async (status, reason) => {
    initState(initialState());
    // The very first request fails, so `fetch` is not reached and needs no stub.
    vi.mocked(request).mockRejectedValue(new AppError("Request error", { status }));
    const events = noteEvents();
    await uploadFontFile("key", upload, new AbortController().signal);
    expect(events.at(-1)).toEqual(["fonts/upload-failed", "key", expect.stringContaining(reason)]);
  });

  it("saves the confirmed files as one family of the workspace, lightest first", () => {
    const db = initialState();
    const files = [
      { ...variant, key: "a", weight: 700 },
      { ...variant, key: "b" },
    ];
    // The handler does nothing without a current workspace, hence "team". The heavier file comes
    // first to show that the family is sorted by weight.
    initState({
      ...db,
      workspaces: { ...db.workspaces, currentId: "team" },
      fontUpload: { familyName: "Ours", files, uploading: [], rejected: [] },
    });
    const events = noteEvents();
    dispatchSync(["fonts/confirm-upload"]);

    const family = {
      fontFamily: "Ours",
      type: "custom",
      variants: [{ weight: 400, name: "Oblique" }, { weight: 700 }],
    };
    // The id is made anew on each run, so any string will do. Fields that aren't listed are
    // ignored, but the number of variants must match.
    expect(events.find(([id]) => id === "objects/set")).toMatchObject([
      "objects/set",
      ["workspace", "team"],
      ["font", expect.any(String), family, { workspaceId: "team" }],
    ]);
    expect(events).toContainEqual(["alerts/show", expect.objectContaining({ type: "fonts/uploaded", count: 2 })]);
    expect(getState().fontUpload).toBeUndefined();
  });
});

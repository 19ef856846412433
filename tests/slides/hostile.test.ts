/*
 * Draws slides that hold missing, broken or hostile values and checks what the browser then shows,
 * runs and requests. A test takes the shared page through `open`, which clears it, drops the
 * answers of the test before and empties the request and error lists, so it has to come first.
 * Sample builders make the blocks, `forged` gets wrong values past the type checker, and
 * `stage.show` carries the slide into the page. What depends on loading is polled with
 * `eventually`.
 */
import { expandTheme } from "model/theme/core";
import type { Block, Color, ResolvedSlide, Theme } from "model/types";
import { block, color, group, html, image, shape, slide, text } from "playground/stories/slides/samples";
import { sharedStage, stageOrigin } from "tests/slides/stage";
import { eventually } from "tests/support/browser";
import { expect, it } from "vitest";

const open = sharedStage();

const place = [100, 100, 600, 400] as const;
/** What no editor writes, and a document can hold all the same. */
const forged = <Value>(value: unknown) => value as Value;
const standing = text("headline-big", [100, 900, 1700, 120], "Still here");
/**
 * The number in place of a path string makes the drawing throw. The second test puts a string
 * there, after which the body `Mended` has to appear.
 */
const throwing = shape("custom-shape", place, {
  path: forged(7),
  pathOptions: { scaleWithWidth: true },
  body: html("Mended"),
});

it.each([false, true])(
  "puts a quiet placeholder where something is missing or broken (preview: %s)",
  async (preview) => {
    const stage = await open();
    const broken = {
      picture: image(place, { url: "http://localhost:8078/ostrel-assets/gone" }),
      video: block("video", place, { sources: [{ type: "mux", playbackId: "gone" }] }),
      sticker: block("sticker", place, { stickerCategory: "spot", stickerName: "gone.png" }),
      "unknown type": { ...shape("rectangle", place), type: forged<"shape">("hologram") },
      "no type": { ...shape("rectangle", place), type: forged<"shape">(undefined) },
      throws: throwing,
      "throws in a group": block("embed", place, { url: forged({}) }),
    };
    const { "throws in a group": member, ...others } = broken;
    // No placeholder is asked for these two, they just mustn't stop the rest. The frameless copy
    // shares its words with `standing`, and `isVisible` throws when a text matches twice, so the
    // check of "Still here" also demands that the copy isn't drawn.
    const unplaced = [
      { ...standing, id: "no frame", frame: forged(undefined) },
      { ...group(place, []), children: forged(undefined) },
    ];
    const lettered = text("paragraph", [100, 700, 900, 60], "In a font that is gone", { fontFamily: "Lobster" });
    await stage.show(
      slide(forged([...Object.values(others), group(place, [member]), ...unplaced, lettered, standing])),
      { preview },
    );

    await eventually(async () => {
      // A block that is in order gives `[]`, which `flat` drops, and another gives its name, so a
      // failing poll lists names such as `video`. The 600 is the width in `place`, unscaled
      // because `show` draws 1920 px wide by default.
      const without = Object.entries(broken).map(async ([name, { id }]) => {
        const placeholder = stage.page.locator(`[data-test-id="${id}"]`).locator(".block-fallback, .media-placeholder");
        return (await placeholder.count()) === 1 && (await placeholder.boundingBox())?.width === 600 ? [] : name;
      });
      return (await Promise.all(without)).flat();
    }).toEqual([]);
    expect(await stage.page.getByText("Still here").isVisible()).toBe(true);
    expect(await stage.page.getByText("This shape can’t be shown").isVisible()).toBe(true);
    expect(
      await stage.page.getByText("In a font that is gone").evaluate((words) => getComputedStyle(words).fontFamily),
    ).toMatch(/^Lobster, Inter, .*"Noto Color Emoji", sans-serif$/);
    // Not only the sized ones.
    expect(stage.requests).toContain(broken.picture.url);
  },
);

it("reports a block that throws once, and draws it when it is mended", async () => {
  const stage = await open();
  const shown = slide([throwing, standing]);
  await stage.show(shown);
  // Changing the neighbour draws the slide again while the shape stays as broken as before. The
  // count below must still be one.
  await stage.show({ ...shown, children: [throwing, { ...standing, rotation: 5 }] });
  expect((await stage.seen()).errors).toHaveLength(1);

  await stage.show({ ...shown, children: [{ ...throwing, path: "M0 0H9V9z" }, standing] });
  await stage.page.getByText("Mended").waitFor();
});

it("lets a hostile document run nothing, cover nothing and fetch nothing", async () => {
  const stage = await open();
  const run = "window.ran=true";
  const url = "url(https://evil.example/x)";
  // Closes a declaration, a rule and the style element in turn, then adds an image with a handler,
  // so the one string tries both CSS and HTML wherever it ends up.
  const breakOut = `red;}body{background:${url};display:none}</style><img src=x onerror="${run}">`;
  const paint = forged<Color>(breakOut);
  // Put into `linear-gradient(…)`, the start and the angle close the bracket, add `url` as a layer
  // of its own and open another gradient, so that the text behind them can still parse and the
  // declaration isn't just dropped as invalid.
  const gradient = {
    start: forged<Color>(`red,red),${url},linear-gradient(red`),
    stop: paint,
    angle: forged<number>(`0deg,red,red),${url},linear-gradient(0`),
  };
  const style = forged<object>(
    Object.fromEntries(
      [
        "fontFamily",
        "fontSize",
        "fontWeight",
        "fontStyle",
        "letterSpacing",
        "lineHeight",
        "paragraphSpacing",
        "textTransform",
        "textDecoration",
        "color",
        "textColor",
        "strokeColor",
        "axisColor",
        "borderColor",
        "backgroundColor",
      ].map((key) => [key, breakOut]),
    ),
  );
  const face = (familyOverride?: string) => ({
    name: "",
    weight: 400,
    style: "normal",
    familyOverride,
    files: [
      { url: `file:///etc/passwd") ${url}`, format: breakOut },
      { url: "", format: "", local: breakOut },
    ],
  });
  const theme = forged<Theme>({
    ...style,
    id: "x{}body{display:none} modal-layer",
    backgroundGradient: gradient,
    link: style,
    bullet: style,
    styles: { paragraph: style, shape: style, table: style, chart: style },
    fonts: [
      {
        id: "own",
        type: "custom",
        fontFamily: breakOut,
        variants: [face(), { ...face("Lato"), files: [{ url: "https://evil.example/lato.woff2", format: "woff2" }] }],
      },
    ],
  });
  // Browsers strip the leading space and the tab that `&#x09;` stands for from an address, so the
  // last link is a `javascript:` one too, though a plain comparison of its start wouldn't tell.
  const body = html(
    `<p onclick="${run}"><script>${run}</script><img src="https://evil.example/i" onerror="${run}"><iframe src="https://evil.example"></iframe><style>body{display:none}</style>` +
      `<span class="modal-layer" style="position:fixed;inset:0;background:${url};font-family:font-own">Text</span><a href="javascript:${run}">Link</a><a href=" jav&#x09;ascript:${run}">Link</a></p>`,
  );
  const media = {
    overlayColor: paint,
    filter: forged<object>({ sepia: `1) ${url} sepia(1` }),
    shadow: { enabled: true, preset: "small", opacity: forged<number>(`1)) ${url} drop-shadow(0 0 rgb(0`) },
  } as const;
  const addresses = [
    `javascript:${run}`,
    "file:///etc/passwd",
    `data:text/html,<script>parent.${run}</script>`,
    "//evil.example/x",
  ];
  const blocks: Block[] = [
    text(forged("x modal-layer"), place, body, style),
    block("table", place, { ...style, cells: [[body]], borders: true, background: forged(url) }),
    shape("rectangle", place, {
      ...style,
      body,
      fillGradient: gradient,
      border: true,
      link: { url: `javascript:${run}` },
    }),
    shape("custom-shape", place, {
      path: `M0 0"/><script>${run}</script>`,
      fillColor: forged(url),
      viewBox: forged([breakOut]),
    }),
    shape("marker-line", place, { borderColor: forged(url), markerEnd: "arrow" }),
    shape("rectangle", [-9000, -9000, 30000, 30000], { fillColor: color("#f00"), opacity: 0.5, id: "x modal-layer" }),
    { ...shape("rectangle", place), type: forged<"shape">("x modal-layer") },
    block("sticker", place, { stickerCategory: "../../..", stickerName: `x") , ${url}` }),
    image(place, { ...media, fillColor: paint, link: { url: `JavaScript:${run}` }, focalPoint: forged({ x: url }) }),
    ...addresses.flatMap((address) => [
      image(place, { url: address }),
      block("embed", place, { url: address, iconUrl: address, thumbnails: [{ href: address }] }),
      block("video", place, { ...media, sources: [{ type: "poster-image", posterUrl: address }] }),
    ]),
  ];
  const hostile: ResolvedSlide = slide([...blocks, standing], {
    theme: expandTheme(theme),
    backgroundGradient: gradient,
  });

  for (const preview of [false, true]) {
    await stage.show(hostile, { width: 960, preview });
    await stage.settled();
    // Calling `click()` in the page reaches covered and hidden elements too, which a mouse click
    // wouldn't, so a surviving handler or script link gets its chance to set `ran`.
    await stage.page
      .locator("a, p")
      .evaluateAll((elements) => elements.map((element) => (element as HTMLElement).click()));

    expect(await stage.page.getByText("Still here").isVisible()).toBe(true);
    expect(
      await stage.page
        .locator(".slide :is(script, style, iframe, a[href], [onclick], [onerror], .modal-layer), .slide.modal-layer")
        .count(),
    ).toBe(0);
    // One point is right of the 960 px that the slide is drawn wide, the other lower down. The
    // rectangle from -9000 to 21000 would lie over both if it weren't clipped.
    expect(
      await stage.page.evaluate(() =>
        [
          [1000, 200],
          [200, 600],
        ].map(([x = 0, y = 0]) => document.elementFromPoint(x, y)?.closest(".slide") ?? null),
      ),
    ).toEqual([null, null]);
    // Cutting at the first `>` leaves an element's opening tag, so an ancestor isn't blamed for
    // text or children that mention the host. For a `style` element the whole content is searched
    // as well.
    expect(
      await stage.page.evaluate(
        () =>
          [...document.querySelectorAll("style, [style]")].filter(({ outerHTML }) =>
            /evil\.example|passwd/.test(
              outerHTML.replace(/>.*/s, "") + (outerHTML.startsWith("<style") ? outerHTML : ""),
            ),
          ).length,
      ),
    ).toBe(0);
  }
  expect(await stage.page.evaluate(() => "ran" in window)).toBe(false);
  expect(stage.requests).toEqual([]);
});

it("shuts embedded pages off from the application and from the person's cookies, and hears their players", async () => {
  const stage = await open();
  // `open` stands outside `attempt` because a blocked popup returns null instead of throwing. The
  // message handler answers a request for `ready` or `play` with the event of that name, which is
  // as much of a player as the host needs to reach `playing`.
  const probe = `<script>
    const attempt = (act) => { try { return act(); } catch { return "refused"; } };
    document.write(JSON.stringify([attempt(() => parent.document.title), attempt(() => void (top.location = "https://evil.example")), open("https://evil.example")]));
    const say = (event) => parent.postMessage(JSON.stringify({ context: "player.js", event }), "*");
    onmessage = ({ data }) => { const { value } = JSON.parse(data); if (value === "ready" || value === "play") say(value); };
    parent.postMessage({ operation: "focused-dom-element", target: "INPUT" }, "*");
  </script>`;
  // `None` and `secure` let the cookie go into a frame on another site, so the empty
  // `document.cookie` below is due to the frame and not to the cookie's own limits.
  await stage.page
    .context()
    .addCookies([{ name: "session", value: "secret", url: "https://board.example", sameSite: "None", secure: true }]);
  await stage.serve(/\/page$/, { contentType: "text/html", body: probe });
  // On the page's own origin the browser would let a plain frame read `parent`, so the second
  // address shows that the refusal comes from how the frame is set up.
  const embeds = ["https://board.example/page", `${stageOrigin}/page`].map((url) => block("embed", place, { url }));
  await stage.show(slide([...embeds, block("embed", place, { url: "https://unreachable.example/" })]));

  for (const { id } of embeds) {
    const frame = stage.page.locator(`[data-test-id="${id}"] iframe`);
    await eventually(() => frame.contentFrame().locator("body").innerText()).toBe('["refused","refused",null]');
    await eventually(() => stage.page.evaluate((blockId) => window.stage.embedPlayerState(blockId), id)).toBe(
      "playing",
    );
    expect(await frame.getAttribute("data-focused-element")).toBe("INPUT");
  }
  expect(await stage.page.frame({ url: /board\.example/ })?.evaluate(() => document.cookie)).toBe("");
  await stage.page.getByText("This page can’t be shown here").waitFor();
});

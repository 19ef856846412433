/*
 * Checks which addresses preloading picks for a slide, with what priority, and how the loader
 * queues them. Pictures and requests are stubbed, so a test decides when a load ends. The loader
 * and the upload check keep their maps for as long as the module lives, and unstubbing doesn't
 * clear those: each test therefore uses ids or addresses of its own.
 */
import { initialState } from "app/db";
import { preloadUrl } from "app/slides/media/loading";
import { displaySources, imageOptions, isFreshUploadPending } from "app/slides/media/sources";
import { preloadItems } from "app/slides/preload";
import { storedAssetUrl } from "lib/media";
import { pixelFrame } from "model/slide-size";
import { defaultTheme } from "model/theme/core";
import type { ImageBlock, ResolvedSlide } from "model/types";
import { initState } from "store/state";
import { afterEach, expect, it, vi } from "vitest";

initState(initialState());
afterEach(() => vi.unstubAllGlobals());

const frame = pixelFrame(0, 0, 800, 400);
const image = (id: string, own?: Partial<ImageBlock>): ImageBlock => ({
  id,
  kind: "block",
  type: "image",
  frame,
  url: storedAssetUrl(id),
  imageRatio: 1,
  ...own,
});
const slide = (children: ResolvedSlide["children"]): ResolvedSlide => ({
  id: "slide",
  kind: "slide",
  index: 0,
  theme: defaultTheme,
  backgroundImage: "behind",
  children,
});
const options = { documentId: "document", presenting: true, shown: false };
const urls = (items: ReturnType<typeof preloadItems>) =>
  items.map((item) => (item.type === "image" ? item.url : item.kind));

/** Notes what is loaded; a load ends when its function is called. */
function stubImages(): Map<string, () => void> {
  const loading = new Map<string, () => void>();
  vi.stubGlobal(
    "Image",
    class {
      onerror = () => {};
      set src(url: string) {
        // The loader assigns src last, after its own onerror, so the function stored here ends
        // that load as a failure.
        loading.set(url, () => this.onerror());
      }
    },
  );
  return loading;
}

it("preloads the very addresses that the views ask for, in groups too, and crops all but the background", () => {
  // Needed although nothing is awaited: displaySources itself begins to load the large picture
  // when it offers a small one first.
  stubImages();
  const [behind, member] = [image("behind"), image("member")];
  const asked = [behind, member].flatMap((block) => {
    const sources = displaySources(block, "L", imageOptions(block, { ...options, background: block === behind }));
    return [sources?.displayUrl, sources?.cdnUrl];
  });

  const items = preloadItems(
    slide([behind, { id: "group", kind: "group", frame, children: [member, image("empty", { url: "" })] }]),
    options,
  );
  expect(urls(items)).toEqual(asked);
  expect(asked.map((url) => url?.includes("rect="))).toEqual([false, false, true, true]);
});

it("puts the shown slide first, and on phones the medium size of the others next", () => {
  vi.stubGlobal("navigator", { userAgent: "Android Mobile" });
  const priorities = (shown: boolean) =>
    preloadItems(slide([image("phone")]), { ...options, shown }).map(({ priority }) => priority);
  // The phone's presets are XS and M. Shown, both are high; otherwise XS is low and M medium.
  expect([priorities(true), priorities(false)]).toEqual([
    ["high", "high"],
    ["low", "medium"],
  ]);
});

it("leaves a fresh upload alone until it is served, for two minutes at most", async () => {
  // An empty Response has status 200, the only one that counts as served.
  vi.stubGlobal("fetch", async () => new Response());
  // At 110 s old, 10 of the 120 s are left, so age alone doesn't end the wait yet. The first call
  // below starts the request.
  const fresh = image("fresh", { createdAt: Date.now() - 110_000 });

  expect(preloadItems(slide([fresh]), options)).toEqual([]);
  expect(isFreshUploadPending(image("old", { createdAt: Date.now() - 121_000 }), "document")).toBe(false);
  await expect.poll(() => preloadItems(slide([fresh]), options)).toHaveLength(2);
});

it("loads six at a time from a host, each address once, and lets a waiting one become urgent", async () => {
  const loading = stubImages();
  const address = (index: number) => `https://pictures.example/${index}`;
  const all = Array.from({ length: 9 }, (_, index) => preloadUrl(address(index), "low"));
  void preloadUrl(address(0), "high");
  void preloadUrl(address(8), "high");
  await expect.poll(() => loading.size).toBe(6);

  loading.get(address(0))?.();
  // One finished load frees one place, and address 8 takes it ahead of 6 and 7, which still wait
  // at low.
  await expect.poll(() => [...loading.keys()].slice(6)).toEqual([address(8)]);
  // The load ended in an error, yet its promise resolves to the address.
  expect(await all[0]).toBe(address(0));
});

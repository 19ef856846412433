/*
 * Checks the media endpoints through one shared backend: photo, animation and icon searches, and
 * metadata for embedded links. Most tests search first and then judge the answer, and those on
 * photos and animations also fetch the pictures it points to and measure them. The searches go
 * without a token, while the metadata is asked for as a signed-in member.
 */
import type { GifPage, IconPage, PhotoPage } from "api/media";
import sharp from "sharp";
import { startBackend, statusOf, type TestBackend } from "tests/support/backend";
import { shareInTests } from "tests/support/tries";
import { expect, it } from "vitest";

let backend: TestBackend;
shareInTests(
  async () => {
    backend = await startBackend();
  },
  () => backend.stop(),
);

async function get<Page>(path: string, params: Record<string, string>): Promise<Page> {
  return (await fetch(`${backend.url}/media/${path}?${new URLSearchParams(params)}`)).json() as Promise<Page>;
}
const photos = (query: string, page = 1) => get<PhotoPage>("unsplash/search/search/photos", { query, page: `${page}` });
/**
 * Without the animated option sharp reads the first frame only and could not tell a moving picture
 * from a still. The default satisfies the type when a result lacks a URL; fetch then rejects the
 * empty address, so the test fails.
 */
const opened = async (url = "") => sharp(await (await fetch(url)).arrayBuffer(), { animated: true }).metadata();

const ORDINARY = `team office money growth idea city nature mountains ocean coffee laptop meeting success future strategy
  customers sales people children school hospital food pizza dog cat car train airplane house bridge music sport football
  winter summer rain sun night world map phone email security cloud data chart time calendar love family thanks questions
  goals energy factory farm book science robot rocket flower tree water fire art travel shopping bank law health yoga`;

it("finds pictures for every ordinary word, and different ones", async () => {
  const firsts = new Set<string | undefined>();
  const words = ORDINARY.split(/\s+/);
  for (const word of words) {
    const { results } = await photos(word);
    expect(results.length, word).toBeGreaterThan(1);
    firsts.add(results[0]?.id);
  }
  // One default picture for many words would pass the check on length but not this one. With 71
  // words, at least 50 different first pictures are needed.
  expect(firsts.size).toBeGreaterThan(0.7 * words.length);
  expect((await photos("qqzx")).total).toBe(0);
});

it("pages on without repeating, and serves each kind of picture in the shape it announces", async () => {
  const listed = [...(await photos("")).results, ...(await photos("", 2)).results];
  // A picture that came on both pages would count once and leave the set below 60.
  expect(new Set(listed.map(({ id }) => id)).size).toBe(60);
  for (const photo of [listed[0], listed.at(-1), (await photos("pizza")).results.at(-1)]) {
    for (const url of [photo?.urls.raw, photo?.urls.small]) {
      const { width, height } = await opened(url);
      // With one digit the ratios may differ by less than 0.05, which leaves room for whole pixels
      // in the small size.
      expect(width / height).toBeCloseTo((photo?.width ?? 0) / (photo?.height ?? 1), 1);
    }
  }
});

it("has animations that move, and a still of each", async () => {
  const { data } = await get<GifPage>("giphy/search", { query: "party" });
  const url = data[0]?.images.original?.url;
  expect((await opened(url)).pages).toBeGreaterThan(10);
  expect((await opened(url?.replace("giphy.gif", "giphy_s.gif"))).pages).toBe(1);
});

it.each([
  ["home", "House"],
  ["time", "Clock"],
  ["idea", "Lightbulb"],
  ["music", "Eighth note"],
  ["team", "User group"],
])("shows for %s first what it is mostly drawn as", async (query, name) => {
  const { icons } = await get<IconPage>("icons8/search", { query, category: "line", limit: "1" });
  // With a limit of 1 the order alone decides, so a match in second place would fail.
  expect(icons.map((icon) => icon.name)).toEqual([name]);
});

it("keeps icons to the category asked for, and mixes them without one", async () => {
  const categories = async (params: Record<string, string>) =>
    new Set((await get<IconPage>("icons8/search", { query: "heart", ...params })).icons.map((icon) => icon.category));
  expect(await categories({ category: "badge" })).toEqual(new Set(["badge"]));
  // Three icons of three categories: a list sorted by category would give fewer.
  expect((await categories({ limit: "3" })).size).toBe(3);
});

it("knows the players without asking them, and asks nothing inside the network", async () => {
  const mara = await backend.signIn("mara");
  const metadata = (url: string) => mara.call("/media/embed-metadata", { url });
  expect((await metadata("https://vimeo.com/1234")).links.player?.[0]?.media?.aspectRatio).toBe(16 / 9);
  // One address is the backend's own and the other names a file, so neither may be fetched; both
  // are refused with 422.
  for (const url of [`${backend.url}/help/about`, "file:///etc/passwd"])
    expect(await statusOf(metadata(url))).toBe(422);
});

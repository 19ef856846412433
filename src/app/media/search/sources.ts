// What each service is asked, and what is read from its answer.
import type { GifPage } from "api/media";
import { loadImage } from "app/media/asset/read";
import type { Found, FoundMedia, Question } from "app/media/search/core";
import { publicRequest } from "app/services/api-client";

const PAGE = 30;
const ICON_PAGE = 84;
/** px of the slide: a logo is seldom its subject. */
const LOGO_ROOM = { width: 480, height: 200 };
const EXAMPLE_BRANDS: readonly string[] = ["vesper.example", "harbour.example", "nightschool.example", "kiln.example"];

async function photos({ query, offset }: Question, signal: AbortSignal): Promise<Found> {
  const params = { query, page: Math.ceil(offset / PAGE) + 1, per_page: PAGE };
  const page = await publicRequest({ path: "/media/unsplash/search/search/photos", params, signal });
  const items = page.results.map(
    ({ id, width, height, alt_description, urls, links, user }): FoundMedia => ({
      id,
      mediaSource: "unsplash",
      url: urls.raw,
      thumbnailUrl: urls.small,
      width,
      height,
      description: alt_description ?? "",
      reportValue: links.download_location,
      sourceMeta: { mediaSource: "unsplash", id, author: user.name, authorUrl: user.links.html },
    }),
  );
  return { items, more: params.page < page.total_pages };
}

function gifItem({ id, title, images }: GifPage["data"][number]): FoundMedia | [] {
  const { original, fixed_width_downsampled, fixed_width, preview_gif } = images;
  if (!original) return [];
  return {
    id,
    mediaSource: "giphy",
    url: original.url,
    thumbnailUrl: (fixed_width_downsampled ?? fixed_width ?? preview_gif ?? original).url,
    width: Number.parseInt(original.width, 10),
    height: Number.parseInt(original.height, 10),
    description: title,
  };
}

async function gifs({ query, offset }: Question, signal: AbortSignal): Promise<Found> {
  const page = await publicRequest({ path: "/media/giphy/search", params: { query, offset, limit: 18 }, signal });
  return { items: page.data.flatMap(gifItem), more: offset + page.data.length < page.pagination.total_count };
}

async function icons({ query, offset, category }: Question, signal: AbortSignal): Promise<Found> {
  const params = { query, offset, category, limit: ICON_PAGE };
  const { icons, total } = await publicRequest({ path: "/media/icons8/search", params, signal });
  const items = icons.map(
    ({ name, ...icon }): FoundMedia => ({
      ...icon,
      mediaSource: "icons8",
      description: name,
      sourceMeta: { mediaSource: "icons8", id: icon.id },
    }),
  );
  // The overview shows the first of each category; its buttons lead on.
  return { items, more: category !== undefined && offset + icons.length < total };
}

/** The service doesn't tell their sizes, so they are loaded first. */
async function logosOf(domain: string, signal: AbortSignal): Promise<readonly FoundMedia[]> {
  const brand = await publicRequest({ path: "/media/brandfetch/search", params: { domain }, signal });
  const logos = (brand?.logos ?? []).map(async ({ type, formats }): Promise<FoundMedia | []> => {
    const url = (formats.find(({ format }) => format === "png") ?? formats[0])?.src;
    const image = url && (await loadImage(url).catch(() => undefined));
    if (!image || !brand) return [];
    const scale = Math.min(LOGO_ROOM.width / image.naturalWidth, LOGO_ROOM.height / image.naturalHeight);
    const size = { width: image.naturalWidth * scale, height: image.naturalHeight * scale };
    const id = `${brand.domain}/${type}`;
    return { id, mediaSource: "brandfetch", url, thumbnailUrl: url, description: brand.name, ...size };
  });
  return (await Promise.all(logos)).flat().sort((a, b) => b.width / b.height - a.width / a.height);
}

async function brands({ query }: Question, signal: AbortSignal): Promise<Found> {
  if (query) return { items: await logosOf(query.replace(/^https?:\/\/|\/.*$/g, ""), signal), more: false };
  const examples = await Promise.all(EXAMPLE_BRANDS.map((domain) => logosOf(domain, signal)));
  return { items: examples.flatMap(([widest]) => widest ?? []), more: false };
}

const services = { unsplash: photos, giphy: gifs, icons8: icons, brandfetch: brands };

/** For the sources outside the library. */
export function ask(question: Question, signal: AbortSignal): Promise<Found> {
  return services[question.source as keyof typeof services](question, signal);
}

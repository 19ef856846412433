/*
 * Finds the pickers and their cards on the page, and fetches from the backend what tests compare
 * them with. The locators are lazy and look anew at each use, while the functions that ask the
 * backend or the app return what it had at that moment.
 */
import type { Answer, Template } from "api/endpoints";
import type { Keyspace } from "api/objects";
import { read } from "lib/codec/transit";
import type { Locator } from "playwright-core";
import type { TestBackend } from "tests/support/backend";
import type { AppWindow } from "tests/support/browser";
import type { Writer } from "tests/support/documents";

export const picker = ({ page }: AppWindow) => page.getByTestId("template-picker-content");
export const slidePicker = ({ page }: AppWindow) => page.getByTestId("slide-picker-content");

/**
 * The name stands in a quoted attribute selector, so it has to match as a whole and must not
 * contain a double quote.
 */
export const templateCard = (within: Locator, name: string) => within.locator(`[data-template-name="${name}"]`);

export const cardNames = (within: Locator) =>
  within.getByTestId("template-card").evaluateAll((cards) => cards.map((card) => card.dataset.templateName));

/**
 * Asks the backend directly with the writer's token, not through a window. An unknown name throws
 * here, rather than as a puzzling failure later in the test.
 */
export async function galleryTemplate({ url }: TestBackend, { client }: Writer, name: string): Promise<Template> {
  const listing = await fetch(`${url}/templates`, {
    headers: { authorization: `Bearer ${client.tokens.access_token}` },
  });
  const { templates } = read(await listing.text()) as Answer<"/templates">;
  const template = templates.find((one) => one.name === name);
  if (!template) throw new Error(`The gallery has no template "${name}".`);
  return template;
}

/** As the backend has them. */
export async function documentsNamed(writer: Writer, keyspace: Keyspace, name: string) {
  const dirents = Object.values(await writer.live(keyspace, "dirent"));
  // Testing the type and mapping in one step lets the result be typed as documents, which a plain
  // filter might not.
  return dirents.flatMap((dirent) => (dirent.entryType === "document" && dirent.name === name ? dirent : []));
}

/** Until a presentation made from a template is open, with that template's slides on offer. */
export async function startedDeck(app: AppWindow) {
  // The second layout is the sign that the offer is drawn; the deck is read after that.
  await slidePicker(app).locator("[data-idx='1']").waitFor();
  const deck = await app.sub("document/current");
  if (!deck) throw new Error("No presentation is open.");
  return deck;
}

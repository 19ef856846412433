/*
 * Builds decks in the look of a gallery template and reads the layout ideas that the editor offers
 * for their slides. The template's first everyday slide supplies the theme, the lists of blocks
 * become slides, and the writer stores them as a deck whose IDs are then read back. With an editor
 * open on such a deck, the ideas are fetched by going to a slide, opening the suggestions and
 * waiting for a result.
 */
import type { Keyspace } from "api/objects";
import { ideasIn } from "app/editor/suggestions/core";
import { documentOf } from "app/templates/core";
import { slideIdsOf } from "model/entities/read";
import type { Block, DocumentId, EntityMap } from "model/types";
import { slide } from "playground/stories/slides/samples";
import type { EditedDeck, Editor } from "tests/editor/support";
import type { TestBackend } from "tests/support/backend";
import { eventually } from "tests/support/browser";
import { Writer, workspace } from "tests/support/documents";
import { galleryTemplate } from "tests/templates/support";

/** Mira's, in the demonstration workspace. */
export async function createTemplateDeck(backend: TestBackend, name: string, ...lists: readonly (readonly Block[])[]) {
  return createTemplateDeckIn(backend, await Writer.signIn(backend, "mira"), workspace, name, lists);
}

/** Made from a template of the gallery, with a slide for each list, in the style that the template uses most. */
export async function createTemplateDeckIn(
  backend: TestBackend,
  writer: Writer,
  keyspace: Keyspace,
  name: string,
  lists: readonly (readonly Block[])[],
): Promise<EditedDeck> {
  const { id: templateId } = await galleryTemplate(backend, writer, name);
  // Without an everyday slide the theme stays undefined, and the slides are made with no theme of
  // their own.
  const { everydaySlides: [everyday] = [] } = await writer.client.call("/fetch-template", { templateId });
  const theme = everyday?.theme;
  const slides = lists.map((children) => slide(children, theme && { theme }));
  // The entities can be made only once the document's ID is known, inside `createDeck`. They are
  // kept here because their random IDs can't be made a second time, and `slideIdsOf` needs them
  // afterwards.
  let made: EntityMap = {};
  const entities = (id: DocumentId) => {
    made = documentOf({ id, templateId }, slides, () => crypto.randomUUID());
    return made;
  };
  const { documentId } = await writer.createDeck(keyspace, { entities });
  const slideIds = slideIdsOf(made, documentId);
  // With no lists there is no first slide, and the route gets an empty slide ID.
  const params = { workspaceId: keyspace[1], documentId, slideId: slideIds[0] ?? "" };
  return { documentId, slideIds, writer, route: { name: "slide", params } };
}

export const ideasButton = ({ page }: Editor) => page.getByRole("button", { name: "Layout ideas" });
export const cards = ({ page }: Editor) => page.locator(".suggestion-card");

/** Goes to a slide, and waits for the end of its run. */
export async function ideasFor(editor: Editor, index: number) {
  const { app, deck } = editor;
  await app.dispatch(["editor/go-to-slide", deck.slideIds[index] ?? ""]);
  // The suggestions may be opened only when the editor has arrived, or they could be those of the
  // slide before.
  await eventually(() => app.sub("editor/current-slide-id")).toBe(deck.slideIds[index]);
  await app.dispatch(["popover/open", "suggestions", {}]);
  // An undefined value keeps the wait going.
  await eventually(async () => typeof (await app.sub("suggestions/current"))).toBe("object");
  return ideasIn(await app.sub("suggestions/current"));
}

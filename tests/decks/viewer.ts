/*
 * Stores the entities as a new deck, opens it and yields one slide at a time. The arrow key is
 * pressed only when the consumer asks for the next slide, so `faults()` must be awaited before
 * that: its selector matches the current slide alone.
 */
import { withPhotosFrom } from "backend/gallery/stored";
import type { EntityMap } from "model/types";
import type { Locator } from "playwright-core";
import { slideFaults } from "tests/decks/slide-faults";
import type { TestBackend } from "tests/support/backend";
import type { AppWindow } from "tests/support/browser";
import { Writer, workspace } from "tests/support/documents";

export interface ShownSlide {
  readonly number: number;
  readonly slide: Locator;
  faults(): Promise<readonly string[]>;
}

/** Opens a copy of the entities in Mara's editor, and goes from slide to slide. */
export async function* showSlides(
  backend: TestBackend,
  app: AppWindow,
  entities: EntityMap,
): AsyncGenerator<ShownSlide> {
  // The document entity takes the id of the new deck, while other entities keep theirs, so the
  // slide references still hold.
  const copy = (id: string): EntityMap =>
    Object.fromEntries(
      Object.values(withPhotosFrom(backend.addresses.files, entities)).map((entity) =>
        entity.kind === "document" ? [id, { id, kind: "document", slides: entity.slides }] : [entity.id, entity],
      ),
    );
  const { documentId } = await (await Writer.signIn(backend, "mara")).createDeck(workspace, { entities: copy });
  await app.navigate({ name: "document", params: { workspaceId: workspace[1], documentId } });
  const count = Object.values(entities).filter(({ kind }) => kind === "slide").length;
  for (let index = 0; index < count; index++) {
    if (index > 0) await app.page.keyboard.press("ArrowDown");
    const selector = `[data-test-id="current-slide"] .slide[data-slide-index="${index}"][class*="${documentId}"]`;
    const slide = app.page.locator(selector);
    await slide.waitFor();
    // The function itself is sent to the page, so `slideFaults` can't use anything from outside
    // its body.
    yield { number: index + 1, slide, faults: () => app.page.evaluate(slideFaults, selector) };
  }
}

// A presentation open in the editor, and a hand on it. Places are px of the 1920 × 1080 slide, whatever the window's size.
import { entitiesOf, idsOf, type SlideChild } from "app/editor/operations/edit";
import type { DemoPerson } from "backend/seed/cast";
import { indexBy } from "lib/collections";
import { minX, minY, type Point, REFERENCE_WIDTH, rectHeight, rectToUnits, rectWidth } from "lib/geometry";
import type { Route } from "lib/router";
import type { DocumentId, Entity, EntityId, SlideEntity, SlideId } from "model/types";
import type { Locator } from "playwright-core";
import type { TestBackend } from "tests/support/backend";
import { type AppWindow, eventually, type OpenOptions } from "tests/support/browser";
import { Writer, workspace } from "tests/support/documents";

export type Key = "Shift" | "Alt" | "Control" | "Meta";
export type Box = readonly [left: number, top: number, width: number, height: number];

/** Of measured costs: the machine's other work disturbs some. */
interface Ostrel {
  readonly backend: TestBackend;
  open(options?: OpenOptions): Promise<AppWindow>;
}

export interface EditedDeck {
  readonly documentId: DocumentId;
  readonly slideIds: readonly SlideId[];
  readonly route: Route;
  /** Mira, speaking to the backend without a window. */
  readonly writer: Writer;
}

/** In the demonstration workspace, with a slide for each list. "playground/stories/slides/samples" makes blocks. */
export async function createDeck(ostrel: Ostrel, ...slides: readonly (readonly SlideChild[])[]): Promise<EditedDeck> {
  const writer = await Writer.signIn(ostrel.backend, "mira");
  const stored = slides.map(
    (children): SlideEntity => ({ id: crypto.randomUUID(), kind: "slide", children: idsOf(children) }),
  );
  const slideIds = idsOf(stored);
  const entities = (id: DocumentId) =>
    indexBy<Entity, string>(
      [{ id, kind: "document", slides: slideIds }, ...stored, ...slides.flat().flatMap(entitiesOf)],
      (entity) => entity.id,
    );
  const { documentId } = await writer.createDeck(workspace, { entities });
  const route = {
    name: "slide",
    params: { workspaceId: workspace[1], documentId, slideId: slideIds[0] ?? "" },
  } as const;
  return { documentId, slideIds, route, writer };
}

export async function openEditor(
  ostrel: Ostrel,
  deck: EditedDeck,
  as: DemoPerson = "mira",
  options?: OpenOptions,
): Promise<Editor> {
  const app = await ostrel.open({ as, at: deck.route, viewport: { width: 1400, height: 840 }, ...options });
  await app.page
    .locator("#read-layer .slide")
    .waitFor()
    .catch((cause) => {
      throw new Error(`The editor didn't open.\n${[...app.warnings, ...app.errors].join("\n")}`, { cause });
    });
  return new Editor(app, deck);
}

/** Until each sees the others on the slide. What a hand does there is shown to them for seconds only. */
export async function meet(...editors: readonly Editor[]): Promise<void> {
  for (const { app, deck } of editors) {
    const members = async () =>
      app.sub("presence/slide-members", deck.documentId, (await app.sub("editor/current-slide-id")) ?? "");
    await eventually(async () => Object.keys(await members())).toHaveLength(editors.length - 1);
  }
}

export class Editor {
  constructor(
    readonly app: AppWindow,
    readonly deck: EditedDeck,
  ) {}

  get page() {
    return this.app.page;
  }

  /** The wrapper of a block or group on the canvas. */
  block(id: EntityId): Locator {
    return this.page.locator(`#read-layer [data-test-id="${id}"]`);
  }

  /** By its place on the screen, such as "bottom-right". */
  handle(name: string): Locator {
    return this.page.locator(`#resize-handle-${name}`);
  }

  async #slideBox() {
    const box = await this.page.locator("#edit-layer").boundingBox();
    if (!box) throw new Error("The canvas doesn't show.");
    return { ...box, scale: box.width / REFERENCE_WIDTH };
  }

  /** A place on the slide, or the middle of an element, as a place on the slide. */
  async pointOf(target: Point | Locator): Promise<Point> {
    if (!("boundingBox" in target)) return target;
    const [left, top, width, height] = await this.drawnBox(target);
    return [left + width / 2, top + height / 2];
  }

  /** The upright box around an element, as the browser has drawn it. */
  async drawnBox(element: Locator): Promise<Box> {
    // The view of a block that is edited may arrive just now, and take the place of the plain one.
    const box = (await element.boundingBox()) ?? (await element.boundingBox());
    if (!box) throw new Error("The element doesn't show.");
    const slide = await this.#slideBox();
    return [box.x - slide.x, box.y - slide.y, box.width, box.height].map((px) => px / slide.scale) as unknown as Box;
  }

  async moveTo(target: Point | Locator, steps = 1): Promise<void> {
    const [[x, y], slide] = [await this.pointOf(target), await this.#slideBox()];
    await this.page.mouse.move(slide.x + x * slide.scale, slide.y + y * slide.scale, { steps });
  }

  async holding(keys: readonly Key[], run: () => Promise<void>): Promise<void> {
    for (const key of keys) await this.page.keyboard.down(key);
    await run();
    for (const key of keys) await this.page.keyboard.up(key);
  }

  async click(target: Point | Locator, options: { keys?: readonly Key[]; count?: number; button?: "right" } = {}) {
    const { keys = [], count = 1, button } = options;
    await this.moveTo(target);
    await this.holding(keys, async () => {
      for (let clickCount = 1; clickCount <= count; clickCount++) {
        await this.page.mouse.down({ button, clickCount });
        await this.page.mouse.up({ button, clickCount });
      }
    });
  }

  /** Moves the pressed pointer. `mouse.move` also has the page run scripts of the test tool's own, which a bench would count in. */
  async barePointer(): Promise<(x: number, y: number) => Promise<unknown>> {
    const session = await this.app.context.newCDPSession(this.page);
    return (x, y) => session.send("Input.dispatchMouseEvent", { type: "mouseMoved", x, y, button: "left", buttons: 1 });
  }

  /** Presses and moves, and leaves the button down. */
  async startDrag(from: Point | Locator, [dx, dy]: Point): Promise<void> {
    const [x, y] = await this.pointOf(from);
    await this.moveTo([x, y]);
    await this.page.mouse.down();
    await this.moveTo([x + dx, y + dy], 4);
  }

  /** The keys go down after the press, so that they change the drag and not the selection. */
  async drag(from: Point | Locator, by: Point, keys: readonly Key[] = []): Promise<void> {
    await this.startDrag(from, by);
    await this.holding(keys, () => this.page.mouse.up());
  }

  /** As this window has it, a member as it lies on the slide; whole px, not turned. Nothing when it is gone. */
  async box(id: EntityId): Promise<Box | undefined> {
    const child = await this.app.sub("editor/block", id);
    const rect = child && rectToUnits(child.frame);
    return (
      rect &&
      ([minX(rect), minY(rect), rectWidth(rect), rectHeight(rect)].map((px) => Math.round(px) + 0) as unknown as Box)
    );
  }

  async children(): Promise<readonly SlideChild[]> {
    return (await this.app.sub("editor/current-slide"))?.children ?? [];
  }

  async selected(): Promise<readonly EntityId[]> {
    const { blocks, groups } = await this.app.sub("editor/selection");
    return [...blocks, ...groups];
  }

  undoSteps(): Promise<number> {
    return this.app.sub("undo/count", this.deck.documentId);
  }
}

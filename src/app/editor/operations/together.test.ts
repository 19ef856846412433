// @vitest-environment happy-dom
// Two people work on one slide at once, each with their own blocks and both in one text, and then take it all back.
import { block, slideId } from "app/editor/operations/fixtures";
import { openTogether, Person } from "app/editor/operations/people";
import type { AppState } from "app/state";
import { html, id } from "model/entities/fixtures";
import type { EntityMap, TextBlock } from "model/types";
import type { AppEvent } from "store/registry";
import { type Random, seededRandom } from "tests/sync/random";
import { expect, it } from "vitest";

/**
 * The text that both people write in. Its number lies outside 2 to 7, the blocks of their own.
 */
const SHARED_TEXT = 10;
/**
 * Six blocks in three columns and two rows: block 4 gives 4 % 3 = 1, so 650 and 100, and block 5
 * gives 1250 and 500. No two start at the same place.
 */
const blocks = [
  ...[2, 3, 4, 5, 6, 7].map((number) => block(number, [(number % 3) * 600 + 50, number < 5 ? 100 : 500, 300, 200])),
  block(SHARED_TEXT, [100, 800, 900, 60], { type: "text", body: html("<p>one two three four</p>") }),
];

const LOOKS = [{ opacity: 0.5 }, { opacity: 0.8 }, { borderRadius: 0.2 }];
/**
 * None of these names a block, so they depend on what `act` has selected just before.
 */
const ARRANGING: readonly AppEvent[] = [
  ["arrange/align", "left"],
  ["arrange/distribute", "horizontal"],
  ["arrange/bring-to-front"],
  ["arrange/send-backward"],
  ["editor/tidy"],
  ["editor/duplicate-selection"],
  ["editor/delete-selection"],
];

class Colleague extends Person {
  /**
   * Goes up with each word written and ends that word, so that no two words of one person are
   * alike.
   */
  private words = 0;

  constructor(
    state: AppState,
    private readonly own: readonly number[],
  ) {
    super(state, own[0] ?? 0);
  }

  /** Sends what was done here, and gets what was done elsewhere. */
  sync(): Promise<void> {
    this.send();
    return this.receive();
  }

  private write(random: Random): AppEvent {
    const { body = "" } = this.entities[id(SHARED_TEXT)] as TextBlock;
    // Holds only while the body is a single plain paragraph, as `write` itself leaves it. The
    // start text gives four words, and `below(5)` may then pick the place behind the last.
    const words = body.slice("<p>".length, -"</p>".length).split(" ");
    words.splice(random.below(words.length + 1), 0, `${"abc"[this.own[0] ?? 0]}${this.words++}`);
    return ["text-editor/save-text", id(SHARED_TEXT), html(`<p>${words.join(" ")}</p>`), true];
  }

  /**
   * Writes in the shared text when no own block was chosen, or else in one case of five; otherwise
   * changes the chosen blocks.
   */
  async act(random: Random): Promise<void> {
    const chosen = this.own.filter(() => random.chance(0.6)).map(id);
    if (chosen.length === 0 || random.chance(0.2)) return this.does(this.write(random));
    const looks = random.pick(LOOKS);
    const events: readonly AppEvent[] = [
      ["editor/set-attributes", chosen, { ...looks }],
      ["editor/flip", "horizontal", chosen],
    ];
    const event = random.pick(events.concat(ARRANGING));
    // Has to be finished before the event is sent, since the arranging events work on the
    // selection.
    await this.does(["editor/select", { blocks: chosen }]);
    if (event) await this.does(event);
  }

  /**
   * The count is read once, before the first undo, so the loop takes back just the steps that were
   * there at its start.
   */
  async undoAll(): Promise<void> {
    for (let { undoSteps } = this; undoSteps > 0; undoSteps--) await this.does(["history/undo"]);
  }
}

/** Who has moved blocks past each other's may leave them in another order, and a blank more between words. */
function shown(entities: EntityMap): unknown {
  // Sorting takes the stacking order out of the comparison. Of the shared text only the words
  // count, while the other blocks are compared whole.
  const slide = entities[slideId];
  const children = slide?.kind === "slide" ? slide.children.toSorted() : [];
  const text = (entities[id(SHARED_TEXT)] as TextBlock).body?.match(/\w+/g);
  return children.map((child) => (child === id(SHARED_TEXT) ? text : entities[child]));
}

// Something stayed in the last three of these rounds once.
it.each([1, 2, 3, 122, 168, 226])("brings the slide back, in round %i", async (seed) => {
  // All chance comes from this seed. One draw more, or draws in another order, would make each
  // round play out differently.
  const random = seededRandom(seed);
  const state = openTogether(blocks);
  const start = state.document?.entities ?? {};
  const people = [new Colleague(state, [2, 4, 6]), new Colleague(state, [3, 5, 7])] as const;
  for (let step = 0; step < 14; step++) {
    const person = people[random.below(2)] ?? people[0];
    await (random.chance(0.3) ? person.sync() : person.act(random));
  }
  // Twice, because the first person syncs before the second has sent; only the next turn brings
  // those changes over.
  for (const person of [...people, ...people]) await person.sync();
  for (const person of people) {
    await person.undoAll();
    for (const one of [...people, ...people]) await one.sync();
  }
  expect(shown(people[0].entities)).toEqual(shown(start));
});

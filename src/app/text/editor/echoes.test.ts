// @vitest-environment happy-dom
import { splitLine } from "app/text/editor/commands";
import { Echoes } from "app/text/editor/echoes";
import { brief, stateOf } from "app/text/editor/fixtures";
import { docToHtml } from "app/text/editor/html";
import { takeOver } from "app/text/editor/replace";
import type { Transaction } from "prosemirror-state";
import { expect, it } from "vitest";

interface Save {
  readonly html: string;
  readonly origin: string;
}

/** An editor, and its saves that are on their way. */
class Writer {
  state;
  readonly echoes;
  readonly unanswered: Save[] = [];
  readonly origins = new Map<string, string>();
  stored: string;

  constructor(text: string) {
    this.state = stateOf(text);
    this.stored = this.html;
    this.echoes = new Echoes(this.stored, (html) => this.origins.get(html));
  }

  get html() {
    return docToHtml(this.state.doc);
  }

  private apply = (transaction: Transaction) => {
    this.state = this.state.apply(transaction);
  };

  type(key: string): void {
    if (key === "\n") splitLine(this.state, this.apply);
    else this.apply(this.state.tr.insertText(key));
  }

  save(): void {
    this.echoes.send(this.state.doc);
    this.push();
  }

  private push(): void {
    this.unanswered.push({ html: this.html, origin: this.stored });
    this.receive(this.html);
  }

  receive(html: string): void {
    this.stored = html;
    const { shown, unsaved } = this.echoes.receive(html, this.state.doc);
    this.state = this.state.apply(takeOver(this.state, shown));
    if (unsaved) this.push();
  }
}

/** Saves are stored in turn; whoever has one on its way sees nothing of the other's meanwhile. */
function deliver(from: Writer, to: Writer): void {
  const save = from.unanswered.shift();
  if (!save) return;
  to.origins.set(save.html, save.origin);
  if (to.unanswered.length === 0) to.receive(save.html);
}

it.each([
  ["one two|", "|one two", " and then the rest", "the start, ", "<p>the start, one two and then the rest</p>"],
  ["one| two", "one two|", " a\nbb c", "\nd ee", "<p>one a</p><p>bb c two</p><p>d ee</p>"],
  [
    "<ul><li>a|</li><li>b</li></ul>",
    "<ul><li>a</li><li>b|</li></ul>",
    "x\nyz",
    "123",
    "<ul><li>ax</li><li>yz</li><li>b123</li></ul>",
  ],
])("loses no key of two people who write in %s and %s at once", (hers, his, herKeys, hisKeys, expected) => {
  for (let seed = 1; seed <= 25; seed++) {
    let random = seed * 7919;
    const [she, he] = [new Writer(hers), new Writer(his)];
    const keys = new Map([
      [she, [...herKeys]],
      [he, [...hisKeys]],
    ]);
    for (let turn = 0; turn < 300; turn++) {
      random = (random * 48271) % 2147483647;
      const [one, other] = random % 2 ? [she, he] : [he, she];
      const key = (random >> 3) % 3 === 0 ? keys.get(one)?.shift() : undefined;
      if (key === undefined) deliver(one, other);
      else {
        one.type(key);
        one.save();
      }
    }
    expect([brief(she.html), brief(he.html), she.unanswered, he.unanswered]).toEqual([expected, expected, [], []]);
  }
});

it("lets a colleague overwrite and delete at once what was just typed, while one goes on elsewhere", () => {
  const [she, he] = [new Writer("one|"), new Writer("one|")];
  const settle = () => {
    while (she.unanswered.length + he.unanswered.length > 0) {
      deliver(she, he);
      deliver(he, she);
    }
  };
  she.type(" apple");
  she.save();
  settle();
  for (const [index, key] of [..."pear"].entries()) {
    he.state = he.state.apply(he.state.tr.insertText(key, 5 + index, index === 0 ? 10 : 5 + index));
    he.save();
  }
  she.state = she.state.apply(she.state.tr.insertText("> ", 1));
  she.save();
  settle();
  expect([she.html, he.html]).toEqual(["<p>&gt; one pear</p>", "<p>&gt; one pear</p>"]);
  he.state = he.state.apply(he.state.tr.delete(6, 11));
  he.save();
  settle();
  expect([she.html, he.html]).toEqual(["<p>&gt; one</p>", "<p>&gt; one</p>"]);
});

it("saves a colleague's text again that came while a letter and its deletion waited to be saved", () => {
  const she = new Writer("one|");
  const before = she.state.doc;
  she.type("x");
  she.echoes.send(she.state.doc);
  she.echoes.send(before);
  const late = she.echoes.receive("<p>one two</p>", before);
  expect([docToHtml(late.shown), late.unsaved]).toEqual(["<p>one two</p>", true]);
});

it("shows nothing of a colleague's words that come letter by letter over those which were replaced here", () => {
  const she = new Writer("one|");
  she.state = she.state.apply(she.state.tr.insertText("pear", 1, 4));
  she.save();
  she.origins.set("<p>a</p>", "<p>one</p>");
  she.origins.set("<p>apple</p>", "<p>a</p>");
  for (const html of ["<p>a</p>", "<p>apple</p>"]) she.receive(html);
  expect(she.html).toBe("<p>pear</p>");
});

it("uncovers a colleague's text that an own save lay over, once, and none that has shown", () => {
  const she = new Writer("one|");
  const uncover = (html: string) => {
    const { shown, unsaved } = she.echoes.uncover(html, she.state.doc);
    she.state = she.state.apply(takeOver(she.state, shown));
    return [she.html, unsaved];
  };
  she.receive("<p>one two</p>");
  she.type("!");
  she.save();
  expect(uncover("<p>one two</p>")).toEqual(["<p>one! two</p>", false]);
  she.origins.set("<p>zero one two</p>", "<p>one two</p>");
  expect(uncover("<p>zero one two</p>")).toEqual(["<p>zero one! two</p>", true]);
  expect(uncover("<p>zero one two</p>")).toEqual(["<p>zero one! two</p>", false]);
});

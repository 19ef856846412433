// Undo in a text that colleagues write in, too. A step knows its own letters, and leaves what others have put between them.
import { refusal } from "app/documents/undo/refusal";
import {
  type Changes,
  docWith,
  endOf,
  firstLetters,
  joined,
  type Letters,
  received,
  type Selected,
  written,
} from "app/text/editor/letters";
import { lettersBefore, positionBehind, takeOver, wordBefore } from "app/text/editor/replace";
import { isOverwritten, isPartlyTaken, isTorn, withoutChanges, withoutWords } from "app/text/editor/take-back";
import type { Node } from "prosemirror-model";
import {
  type Command,
  type EditorState,
  Plugin,
  PluginKey,
  Selection,
  type SelectionBookmark,
  TextSelection,
  type Transaction,
} from "prosemirror-state";
import { dispatch as tell } from "store/events";

interface Step {
  readonly changes: Changes;
  /** The number of the first letter that has come since it was begun. */
  readonly since: number;
  /** The text that it began with, and what was selected there. */
  readonly doc: Node;
  readonly selection: SelectionBookmark;
  /** The text that it has led to. */
  readonly left?: Letters;
  /** It couldn't be undone, and hasn't been tried again since others have changed the text. */
  readonly isRefused?: boolean;
}

/** What is written on from there without a pause belongs to the newest step. */
interface End {
  readonly caret: number;
  readonly time: number;
  readonly composition: unknown;
}

/** What the newest step has led to. */
interface Unread {
  readonly doc: Node;
  readonly caret: number;
}

interface Steps {
  readonly letters: Letters;
  /** Not in the letters yet: going through these at each key would slow down writing in a long text. */
  readonly unread?: Unread | undefined;
  readonly done: readonly Step[];
  readonly undone: readonly Step[];
  readonly end?: End | undefined;
}

interface Replay {
  readonly from: "done" | "undone";
  /** Of the step; nothing was left to see of the later ones. */
  readonly index: number;
  readonly letters: Letters;
  readonly changes: Changes;
}

interface Refusal {
  readonly from: Replay["from"];
  /** The index of the step. */
  readonly refused: number;
}

const MOST_STEPS = 120;
const PAUSE_MS = 250;

const key = new PluginKey<Steps>("shared-undo");
const APART = "step-apart";

/** A step of its own, whatever was done just before. */
export const asOwnStep = (transaction: Transaction): Transaction => transaction.setMeta(APART, true);

/** Whether it comes from undo or redo. */
export const isReplay = (transaction: Transaction): boolean => transaction.getMeta(key) !== undefined;

function goesOn(transaction: Transaction, end: End | undefined, { selection }: EditorState, madeAt: number): boolean {
  // Words that are put back as soon as they are cut would else be one step, which changes nothing.
  if (!end || transaction.getMeta(APART) || transaction.getMeta("uiEvent") === "paste") return false;
  const composition = transaction.getMeta("composition");
  if (composition !== undefined && composition === end.composition) return true;
  return madeAt - end.time <= PAUSE_MS && selection.from === end.caret;
}

function selectedAt({ doc, selection }: Step): Selected {
  const { from, to } = selection.resolve(doc);
  return [lettersBefore(doc, from), lettersBefore(doc, to)];
}

/** With all that has been written in the letters. */
function upToDate(steps: Steps): Steps {
  const { unread, done, letters: before } = steps;
  const last = done.at(-1);
  if (!unread || !last) return steps;
  const selected = last.left ? undefined : selectedAt(last);
  const { letters, changes } = written(before, unread.doc, lettersBefore(unread.doc, unread.caret), selected);
  const step = { ...last, changes: joined(last.changes, changes), left: letters };
  return { ...steps, letters, unread: undefined, done: done.with(-1, step) };
}

/** Once that has been said, the next wish is for what was done before. */
const withRefusal = (steps: Steps, { refused, from }: Refusal): Steps => ({
  ...steps,
  [from]: steps[from].map((step, index) => (index === refused ? { ...step, isRefused: true } : step)),
});

function withReplay(steps: Steps, replay: Replay, old: EditorState, now: EditorState): Steps {
  const { letters: before, done, undone } = steps;
  const { from, index, changes } = replay;
  // Lists may have been tidied meanwhile.
  const { letters } = written(replay.letters, now.doc, lettersBefore(now.doc, now.selection.from));
  const selection = old.selection.getBookmark();
  const step = { changes, since: before.length, doc: old.doc, selection, left: letters };
  const isKept = (one: Step, at: number) => at < index || (at > index && one.isRefused);
  return from === "done"
    ? { letters, done: done.filter(isKept), undone: [...undone, step] }
    : { letters, done: [...done, step], undone: undone.slice(0, index) };
}

function withOthers(steps: Steps, old: EditorState, now: EditorState): Steps {
  const [before, after] = [old, now].map(({ doc, selection }) => lettersBefore(doc, selection.from));
  const { end } = steps;
  const isKept = wordBefore(now.selection).endsWith(wordBefore(old.selection));
  return {
    ...steps,
    done: steps.done.map((step) => (step.isRefused ? { ...step, isRefused: false } : step)),
    letters: received(steps.letters, now.doc, [before ?? 0, after ?? 0]),
    end: isKept && end?.caret === old.selection.from ? { ...end, caret: now.selection.from } : undefined,
  };
}

/**
 * A caret at a line's end stays there when a colleague writes on. Behind what one has just written it stays where it is,
 * or the words of two people who write there at once would mix.
 */
function stayAtEnd({ selection: { empty, $head } }: EditorState, now: EditorState): Transaction | undefined {
  const { end } = key.getState(now) as Steps;
  const place = now.selection.$head.end();
  if (!empty || $head.pos < $head.end() || end || place === now.selection.head) return undefined;
  return now.tr.setSelection(TextSelection.create(now.doc, place)).setStoredMarks(now.storedMarks);
}

/** `pressedAt`: the key that it comes from. */
function follow(transaction: Transaction, steps: Steps, old: EditorState, now: EditorState, pressedAt?: number): Steps {
  const { doc, docChanged, time } = transaction;
  const replay = transaction.getMeta(key) as Replay | Refusal | undefined;
  if (replay && "refused" in replay) return withRefusal(upToDate(steps), replay);
  if (replay) return withReplay(upToDate(steps), replay, old, now);
  if (!docChanged) return steps;
  if (transaction.getMeta("addToHistory") === false) return withOthers(upToDate(steps), old, now);
  const caret = now.selection.from;
  const next = {
    undone: [],
    unread: { doc, caret },
    end: { caret, time, composition: transaction.getMeta("composition") },
  };
  if (goesOn(transaction, steps.end, old, pressedAt ?? time)) return { ...steps, ...next };
  const { letters, done } = upToDate(steps);
  const step = { changes: new Map(), since: letters.length, doc: old.doc, selection: old.selection.getBookmark() };
  return { ...next, letters, done: [...done.slice(-MOST_STEPS), step] };
}

const replaying =
  (from: Replay["from"]): Command =>
  (state, dispatch) => {
    const { letters, [from]: steps } = upToDate(key.getState(state) as Steps);
    for (const [index, step] of [...steps.entries()].reverse()) {
      const { changes, since, left, isRefused } = step;
      if (isRefused) continue;
      const byLetters = withoutChanges(letters, changes, since);
      const isOfOthers =
        (from === "done" && isOverwritten(letters, changes, since)) ||
        isPartlyTaken(letters, changes) ||
        isTorn(byLetters.letters, [letters, withoutChanges(left ?? letters, changes, since).letters]);
      const back = isOfOthers && left ? withoutWords(letters, changes, since, left) : byLetters;
      if (!back) {
        dispatch?.(state.tr.setMeta(key, { refused: index, from }));
        if (dispatch) tell(refusal(from === "done" ? "history/not-undone" : "history/not-redone"));
        return true;
      }
      if (back.changes.size === 0) continue;
      const replay: Replay = { from, index, ...back };
      const transaction = takeOver(state, docWith(back.letters)).setMeta(key, replay);
      const { doc } = transaction;
      const end = Selection.near(doc.resolve(positionBehind(doc, endOf(back))), -1);
      transaction.setSelection(doc.eq(step.doc) ? step.selection.resolve(doc) : end);
      dispatch?.(transaction.scrollIntoView());
      return true;
    }
    return false;
  };

export const undo = replaying("done");
export const redo = replaying("undone");

/** For the browser's own menu. */
const BROWSER_COMMANDS: Readonly<Record<string, Command>> = { historyUndo: undo, historyRedo: redo };

/** By the clock of transactions, which doesn't rest with the machine as that of events does. */
const timeOf = ({ timeStamp, view }: UIEvent) => Date.now() - ((view ?? window).performance.now() - timeStamp);

export function sharedUndo() {
  // A busy machine takes a key in late, which is no pause of the person's.
  let pressedAt: number | undefined;
  const forgetKey = () => {
    pressedAt = undefined;
  };
  return new Plugin<Steps>({
    key,
    state: {
      init: (_config, { doc }) => ({ letters: firstLetters(doc), done: [], undone: [] }),
      apply: (transaction, steps, old, now) => follow(transaction, steps, old, now, pressedAt),
    },
    appendTransaction(transactions, old, now) {
      const isForeign = transactions.some((one) => one.getMeta("addToHistory") === false && !isReplay(one));
      return isForeign ? stayAtEnd(old, now) : undefined;
    },
    props: {
      handleDOMEvents: {
        keydown(_view, event) {
          pressedAt = timeOf(event);
        },
        keyup: forgetKey,
        blur: forgetKey,
        beforeinput(view, event) {
          const command = BROWSER_COMMANDS[event.inputType];
          if (command) event.preventDefault();
          return command?.(view.state, view.dispatch) ?? false;
        },
      },
    },
  });
}

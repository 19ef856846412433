// Undo in a text that colleagues write in, too. A history of places would take along what they have put between one's own
// words, and lose those that they have formatted. So a step knows what it has written, and takes that from the text of now.
import { docToHtml, htmlToDoc } from "app/text/editor/html";
import { difference, takeOver } from "app/text/editor/replace";
import { cleanMerge } from "model/entities/merge";
import type { Node } from "prosemirror-model";
import {
  type Command,
  type EditorState,
  Plugin,
  PluginKey,
  Selection,
  type SelectionBookmark,
  type Transaction,
} from "prosemirror-state";

/** What one has written while nobody else did. */
interface Piece {
  readonly before: Node;
  readonly after: Node;
}

interface Step {
  readonly pieces: readonly Piece[];
  /** From before it. */
  readonly selection: SelectionBookmark;
}

/** What is written on from there without a pause belongs to the newest step. */
interface End {
  readonly caret: number;
  readonly time: number;
  readonly composition: unknown;
}

interface Steps {
  readonly done: readonly Step[];
  readonly undone: readonly Step[];
  readonly end?: End;
}

interface Replay {
  readonly from: "done" | "undone";
  /** Of the step; nothing was left to see of the later ones. */
  readonly index: number;
}

const MOST_STEPS = 120;
const PAUSE_MS = 250;

const key = new PluginKey<Steps>("shared-undo");
const APART = "step-apart";

/** A step of its own, whatever was done just before. */
export const asOwnStep = (transaction: Transaction): Transaction => transaction.setMeta(APART, true);

/** Whether it comes from undo or redo. */
export const isReplay = (transaction: Transaction): boolean => transaction.getMeta(key) !== undefined;

function extend({ pieces, selection }: Step, piece: Piece): Step {
  const last = pieces.at(-1);
  const isNext = last?.after === piece.before;
  return { pieces: isNext ? pieces.with(-1, { ...last, after: piece.after }) : [...pieces, piece], selection };
}

function goesOn(transaction: Transaction, end: End | undefined, { selection }: EditorState, madeAt: number): boolean {
  // Words that are put back as soon as they are cut would else be one step, which changes nothing.
  if (!end || transaction.getMeta(APART) || transaction.getMeta("uiEvent") === "paste") return false;
  const composition = transaction.getMeta("composition");
  if (composition !== undefined && composition === end.composition) return true;
  return madeAt - end.time <= PAUSE_MS && selection.from === end.caret;
}

function replayed({ done, undone }: Steps, { from, index }: Replay, step: Step): Steps {
  return from === "done"
    ? { done: done.slice(0, index), undone: [...undone, step] }
    : { done: [...done, step], undone: undone.slice(0, index) };
}

/** `pressedAt`: the key that it comes from. */
function follow(transaction: Transaction, steps: Steps, old: EditorState, now: EditorState, pressedAt?: number): Steps {
  const { before, doc: after, docChanged, time } = transaction;
  const { done, end } = steps;
  const piece = { before, after };
  const step = { pieces: [piece], selection: old.selection.getBookmark() };
  const replay = transaction.getMeta(key) as Replay | undefined;
  if (replay) return replayed(steps, replay, step);
  if (!docChanged) return steps;
  const caret = now.selection.from;
  if (transaction.getMeta("addToHistory") === false)
    return { ...steps, end: end?.caret === old.selection.from ? { ...end, caret } : undefined };
  const last = goesOn(transaction, end, old, pressedAt ?? time) ? done.at(-1) : undefined;
  return {
    done: last ? done.with(-1, extend(last, piece)) : [...done.slice(-MOST_STEPS), step],
    undone: [],
    end: { caret, time, composition: transaction.getMeta("composition") },
  };
}

function withoutPiece(doc: Node, { before, after }: Piece): Node {
  if (doc.eq(after)) return before;
  const [oldValue, value] = [docToHtml(after), docToHtml(before)];
  const rest = cleanMerge(docToHtml(doc), { attribute: "body", oldValue, value });
  return rest ? htmlToDoc(rest.value) : doc;
}

const replaying =
  (from: Replay["from"]): Command =>
  (state, dispatch) => {
    const { doc } = state;
    const steps = key.getState(state)?.[from] ?? [];
    let wanted = doc;
    const index = steps.findLastIndex(({ pieces }) => {
      wanted = pieces.toReversed().reduce(withoutPiece, doc);
      return !wanted.eq(doc);
    });
    const step = steps[index];
    if (!step) return false;
    const transaction = takeOver(state, wanted).setMeta(key, { from, index } satisfies Replay);
    const isAlone = step.pieces.length === 1 && step.pieces[0]?.after.eq(doc);
    const end = transaction.doc.resolve(difference(doc, wanted)?.endNew ?? 0);
    transaction.setSelection(isAlone ? step.selection.resolve(transaction.doc) : Selection.near(end, -1));
    dispatch?.(transaction.scrollIntoView());
    return true;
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
      init: () => ({ done: [], undone: [] }),
      apply: (transaction, steps, old, now) => follow(transaction, steps, old, now, pressedAt),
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

// Formatting of the selection in the editor that has the focus, or had it last.
import type { BlockAttributes } from "app/editor/operations/attributes";
import type { TrackingDetails } from "app/services/analytics/tracking";
import { installFontFaces } from "app/slides/fonts/dom";
import {
  inEm,
  removeLink,
  setFormats,
  setLink,
  setListType,
  setTextColor,
  stepFontSize,
  toggleDecoration,
} from "app/text/editor/commands";
import { activeReport, textEditors } from "app/text/editor/db";
import { previewStyle } from "app/text/editor/plugins/decorations";
import { asOwnStep } from "app/text/editor/plugins/shared-undo";
import { baseFormats } from "app/text/editor/subs";
import { cssValue, px } from "lib/css";
import { fontCssName } from "model/text-style";
import type { BlockId, TextAttributes } from "model/types";
import type { Command } from "prosemirror-state";
import type { EditorView } from "prosemirror-view";
import type { EffectMap } from "store/effects";
import { type Context, regEventFx } from "store/events";
import type { AppEvent } from "store/registry";

function baseOf({ db, read }: Context): TextAttributes {
  return baseFormats(read, activeReport(db)?.kind === "speaker-notes");
}

/** As a step of its own in the editor's undo. */
function format({ db, event }: Context, command: Command, tracking?: TrackingDetails): EffectMap | undefined {
  // No editor has been active, or the active one has closed: the event then has no effect at all.
  const id = textEditors(db).activeId;
  if (id === undefined) return undefined;
  // Wraps the dispatch and not the command, so that the change and the end of the preview are one
  // transaction. Otherwise the previewed style would still lie over the formatted text.
  const apart: Command = (state, dispatch) =>
    command(state, (transaction) => dispatch?.(previewStyle(asOwnStep(transaction), undefined)));
  // The first item of an event is its name, which tells the formatting actions apart.
  const properties = {
    action: event[0],
    editorKind: activeReport(db)?.kind,
    via: tracking?.via,
    source: tracking?.source,
  };
  return {
    "text-editor/run": { id, command: apart },
    "text-editor/focus": id,
    "analytics/track": ["text/formatted", properties],
  };
}

/**
 * Changes no text: the transaction carries only the style to show, and undefined takes the last
 * preview away. `style` is called when the command runs, so it can measure the mounted editor.
 */
function preview({ db }: Context, style: (view: EditorView) => string | undefined): EffectMap | undefined {
  const id = textEditors(db).activeId;
  const command: Command = (state, dispatch, view) => {
    dispatch?.(previewStyle(state.tr, view && style(view)));
    return true;
  };
  return id === undefined ? undefined : { "text-editor/run": { id, command } };
}

/** Without selected words all of a block's text is meant. */
const isAtCaret = ({ db }: Context) => activeReport(db)?.selection.kind === "cursor";

/** What holds for all of a block's text is the block's own: its lines, bullets and the next words follow then. */
function inWholeBlock(context: Context, change: (id: BlockId) => AppEvent): EffectMap | undefined {
  // Gives undefined for a part of the text, a table cell or speaker notes. Callers rely on that to
  // fall back to formatting the selection. Otherwise the preview is cleared here, since no command
  // of `format` will do it.
  const [id, report] = [textEditors(context.db).activeId, activeReport(context.db)];
  const isWhole = isAtCaret(context) || report?.selection.all;
  if (id === undefined || report?.kind !== "text-block" || !isWhole) return undefined;
  return { ...preview(context, () => undefined), dispatch: change(id), "text-editor/focus": id };
}

const wholeBlock = (context: Context, attributes: BlockAttributes, tracking?: TrackingDetails) =>
  inWholeBlock(context, (id) => ["editor/set-attributes", [id], attributes, tracking]);

function setting(context: Context, formats: TextAttributes, tracking?: TrackingDetails): EffectMap | undefined {
  return format(context, setFormats(formats, baseOf(context)), tracking);
}

// For leaving a choice without making it: the preview goes and the editor gets the focus back.
regEventFx("text-editor/refocus", (context) => ({
  ...preview(context, () => undefined),
  "text-editor/focus": textEditors(context.db).activeId,
}));

regEventFx("text-editor/preview-color", (context, color) =>
  preview(context, () => `color:${cssValue("color", color)}`),
);

// Unlike the font size, a colour goes to the block only at a caret. Text that is selected as a
// whole is coloured as words.
regEventFx(
  "text-editor/set-color",
  (context, { color, ...tracking }) =>
    (isAtCaret(context) && wholeBlock(context, { textColor: color }, tracking)) ||
    format(context, setTextColor(color, baseOf(context).textColor), tracking),
);

/**
 * A base size that is absent or 0 counts as 1, so that there is a number to relate the size to.
 */
const sizeInEm = (context: Context, fontSize: number) => inEm(fontSize, baseOf(context).fontSize || 1);

// In pixels, since the preview lies inside the sizes that the text has already.
regEventFx("text-editor/preview-font-size", (context, fontSize) => {
  const em = sizeInEm(context, fontSize);
  // The computed size of the editor element is what 1 em amounts to on the screen: at 40px, 1.5 em
  // is previewed as 60px.
  return preview(context, ({ dom }) => `font-size:${px(em * Number.parseFloat(getComputedStyle(dom).fontSize))}`);
});

// The block gets the size as it was given, a part of its text gets it in em. In that unit the
// block's own size is 1, hence the second argument.
regEventFx(
  "text-editor/set-font-size",
  (context, { fontSize, ...tracking }) =>
    wholeBlock(context, { fontSize }, tracking) ??
    format(context, setFormats({ fontSize: sizeInEm(context, fontSize) }, { fontSize: 1 }), tracking),
);

regEventFx("text-editor/step-font-size", (context, direction, tracking) => {
  // If this gives no size, text selected as a whole is stepped in the editor and not through the
  // block's event. At a caret the block is stepped either way.
  const size = context.read("text-editor/font-size");
  const step = (id: BlockId): AppEvent => ["editor/step-font-size", [id], direction, tracking];
  return (
    ((size || isAtCaret(context)) && inWholeBlock(context, step)) ||
    format(context, stepFontSize(direction, baseOf(context).fontSize || 1), tracking)
  );
});

regEventFx("text-editor/set-font-family", (context, { font }) => {
  const name = fontCssName(font);
  // Choosing the font that all the selected text has already takes it off again: undefined is set
  // in its place. With no formats to read this is true as well.
  const hasIt = context.read("text-editor/formats").every(({ fontFamily }) => fontFamily === name);
  const marked = setFormats({ fontFamily: hasIt ? undefined : name }, baseOf(context));
  const command: Command = (state, dispatch, view) => {
    if (view) void installFontFaces(view.dom.ownerDocument, [font]);
    return marked(state, dispatch);
  };
  // The block is asked only when the font is put on; taking it off concerns the text's own
  // formatting.
  return (!hasIt && wholeBlock(context, { fontFamily: name })) || format(context, command);
});

// A part that isn't given is left out instead of being passed as undefined, which is how the font
// family is taken off.
regEventFx("text-editor/set-font-variant", (context, { fontWeight, fontStyle, ...tracking }) =>
  setting(context, { ...(fontWeight && { fontWeight }), ...(fontStyle && { fontStyle }) }, tracking),
);

regEventFx("text-editor/preview-letter-spacing", (context, spacing) =>
  preview(context, () => `letter-spacing:${cssValue("letter-spacing", spacing)}`),
);

regEventFx("text-editor/set-letter-spacing", (context, { letterSpacing }) => setting(context, { letterSpacing }));

// A block of weight 300 goes to 700 and back to 300, not to 400. One of 800 goes to 400 and back
// to 800. Weights from 600 count as bold.
regEventFx("text-editor/toggle-bold", (context, tracking) => {
  const { fontWeight: own = 400 } = baseOf(context);
  const wanted = !context.read("text-editor/bold");
  // Back to the block's own weight where that is of the wanted kind.
  return setting(context, { fontWeight: own >= 600 === wanted ? own : wanted ? 700 : 400 }, tracking);
});

// "normal" is set by name, so that words can be upright in a block that is italic itself; "none"
// does the same for uppercase below.
regEventFx("text-editor/toggle-italic", (context, tracking) =>
  setting(context, { fontStyle: context.read("text-editor/italic") ? "normal" : "italic" }, tracking),
);

regEventFx("text-editor/toggle-uppercase", (context) =>
  setting(context, { textTransform: context.read("text-editor/uppercase") ? "none" : "uppercase" }),
);

/** A line that the block draws can't be taken from a part of its text. */
const togglingLine = (line: "underline" | "line-through") => (context: Context, tracking?: TrackingDetails) =>
  baseOf(context).textDecoration === line
    ? ({ dispatch: ["editor/toggle-text-format", line, tracking] } satisfies EffectMap)
    : format(context, toggleDecoration(line), tracking);

regEventFx("text-editor/toggle-underline", togglingLine("underline"));
regEventFx("text-editor/toggle-strikethrough", togglingLine("line-through"));

// No tracking details are handed on here, so `via` and `source` are undefined in what is tracked.
regEventFx("text-editor/set-list-type", (context, type) => format(context, setListType(type)));
regEventFx("text-editor/set-link", (context, { href }) => format(context, setLink(href)));
regEventFx("text-editor/remove-link", (context, tracking) => format(context, removeLink, tracking));

import type { HistoryEntry } from "app/documents/undo/types";
import type { BlockWithText } from "app/editor/operations/formats";
import type { TrackingDetails } from "app/services/analytics/tracking";
import type { TextEditorId, TextSelection } from "app/text/editor/core";
import type { EditorReport } from "app/text/editor/db";
import type { ListType } from "app/text/editor/schema";
import type { Outline } from "app/text/outline/core";
import type { Recoloring, StyleChange, StyleEditorState, StyleKey } from "app/text/styles/core";
import type { Restyling } from "app/text/styles/restyle";
import type { BeforeUndo } from "app/text/writing/undone";
import type {
  Block,
  BlockId,
  BlockType,
  Color,
  DocumentId,
  Edges,
  EntityMap,
  FontFamily,
  FontFamilyName,
  Op,
  ResolvedSlide,
  RichTextHtml,
  SlideId,
  StyleEntity,
  StyleId,
  TextAttributes,
  TextStyleName,
  Theme,
  ThemeId,
  Uuid,
} from "model/types";
import type { Command } from "prosemirror-state";

declare module "store/registry" {
  interface Events {
    /** After every transaction, and once at the start. */
    "text-editor/state-changed": [id: TextEditorId, report: EditorReport];
    "text-editor/closed": [id: TextEditorId];
    "text-editor/set-focused": [id: TextEditorId, focused: boolean];
    /** Before the document becomes `next`. `overtaken`: the own changes that the backend has put behind others'. */
    "text-editor/others-wrote": [next: EntityMap, overtaken: readonly Op[]];
    /** Goes out as presence. */
    "text-editor/set-typing": [id: TextEditorId, typing: boolean];
    /** Drops a preview and gives the text the focus back; before sizes are set and when a list of the toolbar goes away. */
    "text-editor/refocus": [];
    "text-editor/preview-color": [color: Color];
    "text-editor/set-color": [edit: TrackingDetails & { readonly color: Color }];
    /** Base sizes. */
    "text-editor/preview-font-size": [fontSize: number];
    "text-editor/set-font-size": [edit: TrackingDetails & { readonly fontSize: number }];
    /** Words of several sizes, each from its own. */
    "text-editor/step-font-size": [direction: 1 | -1, tracking?: TrackingDetails];
    /** The same family again takes it away. */
    "text-editor/set-font-family": [edit: { readonly font: FontFamily }];
    /** What is missing stays. */
    "text-editor/set-font-variant": [edit: TrackingDetails & Pick<TextAttributes, "fontWeight" | "fontStyle">];
    /** em */
    "text-editor/preview-letter-spacing": [letterSpacing: number];
    "text-editor/set-letter-spacing": [edit: { readonly letterSpacing: number }];
    "text-editor/toggle-bold": [tracking?: TrackingDetails];
    "text-editor/toggle-italic": [tracking?: TrackingDetails];
    "text-editor/toggle-strikethrough": [tracking?: TrackingDetails];
    "text-editor/toggle-underline": [tracking?: TrackingDetails];
    "text-editor/toggle-uppercase": [];
    "text-editor/set-list-type": [type: ListType];
    "text-editor/set-link": [link: { readonly href: string; readonly previousHref?: string }];
    "text-editor/remove-link": [tracking?: TrackingDetails];

    /** `keepsRoom`: it takes as much as when it was saved last. */
    "text-editor/save-text": [id: BlockId, body: RichTextHtml | undefined, keepsRoom: boolean];
    "speaker-notes/save": [slideId: SlideId, notes: RichTextHtml];
    /** After a save: what one editor stores in a row is one step of undo. `before`: the newest step before that save. */
    "text-editor/saved": [before: HistoryEntry | undefined];
    /** After an undo in an open text has been saved. */
    "text-editor/undone": [before: BeforeUndo];
    /** After a redo there. `before`: the steps that could be redone then. */
    "text-editor/redone": [before: readonly HistoryEntry[]];

    /** The text style takes over what the block has of its own. */
    "text-style/update-from-block": [style: TextStyleName, attributes: TextAttributes, block: Block, source: string];
    /** Takes away what the blocks have of their own. */
    "text-style/reset-blocks": [ids: readonly BlockId[], source: string];

    /** Opens the style editor, or changes the style edited. */
    "styles/edit": [styleId: StyleId, source: string, blockType?: BlockType];
    /** On the overview of all styles. */
    "styles/open-panel": [];
    /** To the selected slides when none are given; so does the next. */
    "styles/apply": [styleId: StyleId, slideIds?: readonly SlideId[]];
    /** Takes it into the document first. */
    "styles/apply-workspace-style": [styleId: StyleId, slideIds?: readonly SlideId[]];
    /** Behind the others, once the fonts are there. */
    "styles/restyle": [change: Restyling];
    /**
     * For slides that come into the document: its styles may have larger letters than when they were laid out. `former`:
     * these styles as they were then.
     */
    "styles/fit-arrivals": [slideIds: readonly SlideId[], former?: readonly StyleEntity[]];
    /** By a colleague. */
    "styles/others-restyled": [before: EntityMap, after: EntityMap, slideIds: readonly SlideId[]];
    "styles/create": [];
    "styles/duplicate": [styleId: StyleId];
    "styles/new-from": [styleId: StyleId];
    "styles/delete": [styleId: StyleId];
    /** To the workspace's library, and later changes to it there. */
    "styles/publish": [styleId: StyleId];
    "styles/update-workspace-style": [styleId: StyleId];
    "styles/duplicate-workspace-style": [styleId: StyleId];
    "styles/delete-workspace-style": [styleId: StyleId];
    "styles/select-slides": [slideIds: readonly SlideId[]];

    /** Keeps or drops the working copies and leaves the style editor. */
    "style-editor/save": [];
    "style-editor/cancel": [];
    "style-editor/set-overlay": [overlay: StyleEditorState["overlay"]];
    "style-editor/select-style": [style: StyleKey];
    "style-editor/deselect-style": [];
    /** A key of the theme itself; a blank name is refused. */
    "style-editor/set-property": {
      [Key in "name" | "backgroundColor" | "backgroundGradient"]: [
        key: Key,
        value: NonNullable<Theme[Key]>,
        source?: string,
      ];
    }["name" | "backgroundColor" | "backgroundGradient"];
    /** Families bring the nearest weight along. */
    "style-editor/set-style-attribute": [...change: StyleChange, source?: string];
    /** In the current style. */
    "style-editor/replace-theme-color": [edit: Recoloring & { readonly source: string }];
    "style-editor/replace-theme-font": [old: FontFamilyName, value: FontFamilyName];
    /** In all working copies. */
    "style-editor/replace-color-everywhere": [edit: Recoloring];
    "style-editor/replace-font-everywhere": [old: FontFamilyName, value: FontFamilyName];

    /** The popover of the title bar. */
    "outline/toggle": [];
    "outline/open": [outline: Outline];
    "outline/back": [];
    "outline/new": [];
    "outline/set-title": [title: string];
    "outline/duplicate": [outline: Outline];
    "outline/delete": [outlineId: Uuid];
    "outline/restore": [outline: Outline];
    /** The engine's JSON, 100 ms after a change. */
    "outline/save-editor-state": [outlineId: Uuid, state: unknown];
    /** One of the two built-in documents whose style the presentation can take. */
    "outline/choose-style": [documentId: DocumentId];
    "outline/create-presentation": [slides: readonly ResolvedSlide[]];
  }

  interface Effects {
    "styles/await-fonts": { readonly families: readonly FontFamily[]; readonly event: AppEvent };
    /** In that editor, if it is still there. */
    "text-editor/run": { readonly id: TextEditorId; readonly command: Command };
    /** Unless the person has gone on to a field or a popover. */
    "text-editor/focus": TextEditorId;
    "text-editor/tell-typing": { readonly place: readonly [DocumentId, SlideId]; readonly typing: boolean };
  }

  interface Subs {
    /** Those of the selected blocks that hold text, without their places. */
    "text-editor/selected-texts": [[], readonly BlockWithText[]];
    /** How the selected text is drawn, one entry for each way; the selected blocks' while nobody writes. */
    "text-editor/formats": [[], readonly (TextAttributes & { readonly href?: string })[]];
    /** The editor that has the focus, or had it last. */
    "text-editor/active-id": [[], TextEditorId | undefined];
    "text-editor/selection": [[id: TextEditorId], TextSelection | undefined];
    /** Only these: the rest changes with every key. */
    "text-editor/selection-bounds": [[id: TextEditorId], Edges | undefined];
    /** The editor that is mounted in a block. */
    "text-editor/current": [[], TextEditorId | undefined];
    "text-editor/focus": [
      [],
      { readonly id: TextEditorId; readonly index: number; readonly length: number } | undefined,
    ];
    /** These describe the selection, or the selected blocks while nobody writes; undefined: values differ. */
    "text-editor/font-size": [[], number | undefined];
    "text-editor/color": [[], Color | undefined];
    "text-editor/bold": [[], boolean];
    "text-editor/italic": [[], boolean];
    "text-editor/underline": [[], boolean];
    "text-editor/strikethrough": [[], boolean];
    "text-editor/uppercase": [[], boolean];
    "text-editor/link": [[], string | undefined];
    "text-editor/list-types": [[], readonly ListType[]];

    /** The document's, oldest first. */
    "styles/all": [[], readonly StyleEntity[]];
    /** Published in the workspace. */
    "styles/workspace": [[], readonly StyleEntity[]];
    /** The current slide's. */
    "styles/current": [[], ThemeId | undefined];
    /** Slides drawn with it. */
    "styles/slides": [[styleId: StyleId], readonly SlideId[]];
    /** Changed since it was published; undefined: never published. */
    "styles/has-updates": [[styleId: StyleId], boolean | undefined];
    /** Which style the style editor opens on. */
    "styles/selected-block-type": [[], BlockType | undefined];

    /** Can be read before the style editor has been loaded. */
    "style-editor/open": [[], boolean];
    /** Absent: closed. */
    "style-editor/state": [[], StyleEditorState | undefined];
    /** A style was changed and not saved, in any of the open presentations. */
    "style-editor/unsaved": [[], boolean];

    "outline/list": [[], readonly Outline[]];
    "outline/current": [[], Outline | undefined];
    "outline/show-hint": [[], boolean];
    /** Made from the open outline. */
    "outline/slides": [[], readonly ResolvedSlide[]];
    "outline/style-document": [[], DocumentId];
  }

  interface Modals {
    "outline/presentation-modal": {};
  }

  interface Alerts {
    "outline/deleted": { outline: Outline };
  }

  interface Popovers {
    /** font-size, align, vertical-align, list-type, link */
    [menu: `text-toolbar/${string}`]: {};
    "style-switcher": {};
    [list: `style-editor/${string}`]: {};
    [menu: `edit-style/${StyleId}`]: {};
    [menu: `style-changed/${string}`]: {};
    [menu: `outline-card/${Uuid}`]: {};
  }
}

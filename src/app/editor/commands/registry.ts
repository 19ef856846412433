import type { ClientId } from "api/ids";
import type { Handle, InteractionMode } from "app/editor/canvas/interaction";
import type { Guide } from "app/editor/canvas/snapping";
import type { EntityActivity, RunningGesture, Selection } from "app/editor/db";
import type { OptionPanelId } from "app/editor/option-panels/core";
import type {
  Assignee,
  PresentSelections,
  SelectionAction,
  SelectionKind,
  SlideInfo,
  SlideSelectionState,
  TableEditState,
} from "app/editor/subs";
import type { TableMeasures } from "model/table/core";
import type {
  BlockId,
  BlockOf,
  CellStyle,
  DocumentId,
  EdgeRect,
  EditorId,
  EntityId,
  ResolvedBlock,
  ResolvedGroup,
  ResolvedSlide,
  SlideId,
  TextAttributes,
  TextStyleName,
} from "model/types";

declare module "store/registry" {
  interface Subs {
    // Canvas

    /** What the pointer does just now. */
    "canvas/mode": [[], InteractionMode];
    "canvas/gesture": [[], RunningGesture | undefined];
    "canvas/cursor": [[], string];
    /** Of the slide on the screen, px; the slide itself is 1920 × 1080. */
    "canvas/size": [[], { readonly width: number; readonly height: number }];
    /** The space around the canvas, in the window. */
    "editor/area-size": [
      [],
      { readonly width: number; readonly height: number; readonly top: number; readonly left: number },
    ];
    /** Changes with the document: the canvas starts anew. */
    "editor/canvas-key": [[], string];
    /** While slides are sorted or a modal is open. */
    "editor/canvas-drop-disabled": [[], boolean];
    /** To draw. */
    "canvas/guides": [[], readonly Guide[]];
    "canvas/selected-area": [[], EdgeRect | undefined];
    /** Side on which a block's rotater sits: the lowest on the screen. None for what can't turn. */
    "editor/rotater-placement": [[id: BlockId], Handle | undefined];
    /** Fractions. */
    "editor/push-down-preview": [[], { readonly resized: EdgeRect; readonly pushed: readonly EdgeRect[] } | undefined];
    "swap/target-state": [[id: EntityId], "swap-target" | "not-swap-target" | "no-swap"];
    /** Drawn on the way to their new places. */
    "swap/animated-ids": [[], ReadonlySet<EntityId>];
    /** The only thing selected, and another could change places with it. */
    "swap/handle-shown": [[id: EntityId], boolean];

    // Selection, with what gestures and previews show. Members of groups come as they lie on the slide: add no offset of the group.

    "editor/selection": [[], Selection];
    "editor/selection-kind": [[], SelectionKind];
    /** In the order of selection. */
    "editor/selected-blocks": [[], readonly ResolvedBlock[]];
    "editor/selected-groups": [[], readonly ResolvedGroup[]];
    /** Both. */
    "editor/selected-entities": [[], readonly (ResolvedBlock | ResolvedGroup)[]];
    /** Of what is selected alone, where it is of that type. Whoever draws for one type rests while others are dragged. */
    "editor/selected-alone":
      | [[type: "table"], BlockOf<"table"> | undefined]
      | [[type: "chart"], BlockOf<"chart"> | undefined]
      | [[type: "embed"], BlockOf<"embed"> | undefined]
      | [[type: "shape"], BlockOf<"shape"> | undefined];
    /** The shape selected on its own says that it can be written in. */
    "editor/invites-text": [[], boolean];
    /** Not where words lie on it already. */
    "editor/shows-text-hint": [[], boolean];
    /** With the members of selected groups. */
    "editor/selected-blocks-flat": [[], readonly ResolvedBlock[]];
    /** Of which a member is selected on its own. */
    "editor/entered-group": [[], ResolvedGroup | undefined];
    /** Undefined: not selected; "idle": selected and no more. */
    "editor/block-state": [[id: EntityId], EntityActivity | undefined];
    /** Words wait for the text editor, and so does their text, though it may have been left. */
    "editor/has-early-words": [[id: BlockId], boolean];
    /** The one whose state is "editing". */
    "editor/editing-block": [[], BlockId | undefined];
    /** A text on the slide is being typed; goes out as presence. */
    "editor/typing": [[], boolean];
    /** What can be done with the selection. */
    "editor/available-actions": [[], ReadonlySet<SelectionAction>];
    /** Undefined: can't be tidied. */
    "editor/tidy-state": [[], "untidy" | "previewed" | "tidy" | undefined];
    /** What all selected texts have in common; keys that differ are missing. */
    "editor/text-attributes": [[], TextAttributes & { readonly textStyle?: TextStyleName }];
    /** Nobody writes: text controls set whole blocks. */
    "editor/styling-whole-blocks": [[], boolean];
    /** Selected, with attributes that differ from their text style. */
    "editor/styled-blocks": [[], readonly ResolvedBlock[]];

    // Blocks

    /** With what gestures and previews show; views read its attributes. */
    "editor/block": [[id: EntityId], ResolvedBlock | ResolvedGroup | undefined];
    /** Some of the image lies outside its frame. */
    "editor/image-pannable": [[id: BlockId], boolean];
    "editor/hovered-image": [[], BlockId | undefined];
    /** Its link button shows. */
    "canvas/unselected-block-ready": [[], boolean];
    "editor/media-drop-target": [[], { readonly id: BlockId; readonly held: boolean } | undefined];
    "layers/highlighted": [[id: EntityId], boolean];
    "table/edit-state": [[id: BlockId], TableEditState];
    /** What the selected cells have in common. */
    "table/cell-style": [[id: BlockId], CellStyle];
    /** How the text of each selected cell is drawn. */
    "table/cell-formats": [[id: BlockId], readonly TextAttributes[]];
    "table/measures": [[id: BlockId], TableMeasures | undefined];

    // Documents and slides

    /** In order. */
    "document/slide-ids": [[], readonly SlideId[]];
    "editor/current-slide-id": [[], SlideId | undefined];
    /** With what gestures and previews show. New things take its theme. */
    "editor/current-slide": [[], ResolvedSlide | undefined];
    "editor/selected-slide-ids": [[], ReadonlySet<SlideId>];
    "slides/info": [[id: SlideId], SlideInfo];
    "slides/selection-state": [[id: SlideId], SlideSelectionState];
    "slides/scroll-target": [[], SlideId | undefined];
    /** On the current slide. */
    "slides/slide-numbers-shown": [[], boolean];
    "clip/studio-open": [[], boolean];
    "clip/studio-notice": [[], boolean];
    "slide/assignee": [[EditorId], Assignee | undefined];
    /** Nobody, oneself, then the others by name. `assignee` is there in any case. */
    "slide/assignee-options": [[assignee?: EditorId], readonly (Assignee | undefined)[]];

    // Other people on the slide

    "presence/slide-selections": [[documentId: DocumentId, slideId: SlideId], PresentSelections];
    /** Of the others, px of the canvas. */
    "presence/collaborator-viewports": [
      [],
      readonly {
        readonly clientId: ClientId;
        readonly color: string;
        readonly rect: readonly [x: number, y: number, width: number, height: number];
      }[],
    ];

    // Panels

    "option-panels/open-panel": [[], OptionPanelId | undefined];
    "design-panel/open-sections": [[], ReadonlySet<"size-and-position" | "more-text-options">];
    /** The slide's own bar shows. */
    "editor/slide-options-open": [[], boolean];
    /** Which bar stands next to the selection. */
    "inline-editor/kind": [[], "locked" | "block" | "group" | "table-cell" | undefined];
  }
}

// What views, the application menu and measures are given. The component catalogue shows such a schema as a table.

import { optional, schema, uuid } from "lib/schema";
import { between, color, flag, ids, number, text } from "model/specs/values";
import * as z from "zod/mini";

/**
 * Class names may come as a list with gaps: ["action", false] fits. Nothing is required, so a
 * button without any props fits too.
 */
const button = z.object(
  optional({ onClick: z.function(), className: z.union([text, flag, z.array(z.unknown())]), children: z.unknown() }),
);

/**
 * Of the block and the theme only these keys are tested. Their other fields pass unseen, as
 * z.object doesn't refuse unknown keys.
 */
const blockView = z.object({
  block: z.object({ id: text, type: text }),
  theme: z.object({ id: text }),
  width: number,
  height: number,
  scale: number,
  slideWidth: number,
  background: flag,
  ...optional({ documentId: uuid, slideId: uuid, slideIds: ids, backgroundImage: uuid, viewScale: number }),
  ...optional({ preview: flag, presenting: flag, hidden: flag, anchorIds: flag, progressiveOff: flag }),
});

/**
 * The fields are judged one by one: "auto" fits as a colour whether or not allowAuto is set.
 */
const colorPicker = z.object({
  id: text,
  onChange: z.function(),
  ...optional({ color: z.union([color, z.literal("auto")]), onPreview: z.function(), ranges: z.array(z.unknown()) }),
  ...optional({ allowTransparent: flag, allowAuto: flag, showEditStyles: flag, nested: flag }),
});

/**
 * All keys are required, so a state that lacks even one of the flags or help addresses is a
 * misfit.
 */
const menu = z.object({
  appName: text,
  platform: text,
  autoUpdating: flag,
  documentOpen: flag,
  editorDeletes: flag,
  onDashboard: flag,
  helpUrls: z.object({ centre: text, basics: text, whatsNew: text }),
});

/**
 * The sample rate is a share, not a percentage: 0.5 fits and 50 draws a warning.
 */
const measure = z.object(
  optional({ data: z.record(text, z.unknown()), contextFn: z.function(), sampleRate: between(0, 1) }),
);

/**
 * The figures aren't compared with each other; a total that differs from the sum of its parts
 * still fits. The unsupported things are counted by name in a map, with their total beside it.
 */
const importStatistics = z.object({
  format: z.literal("pptx"),
  fileName: text,
  fileSize: number,
  importId: uuid,
  slideCount: number,
  styleCount: number,
  entityCount: number,
  imageCount: number,
  embedCount: number,
  shapeCount: number,
  textCount: number,
  totalCount: number,
  unsupported: z.record(text, number),
  unsupportedCount: number,
  duration: number,
  ...optional({ readDuration: number, storeDuration: number }),
});

/**
 * Tells only that a function was given, and nothing of its arguments or result.
 */
const callback = z.function();
/**
 * A plain number or a text, such as 640 or "100%".
 */
const length = z.union([number, text]);

/**
 * An empty list of slides is a misfit. Whether slideId and index point to a slide in the list
 * isn't tested, as each field is judged alone.
 */
const player = z.object({
  documentId: uuid,
  slides: z.array(z.object({ id: text })).check(z.minLength(1)),
  slideId: text,
  index: number,
  elapsed: number,
  paused: flag,
  playbackRate: number,
  controlsVisible: flag,
  fullscreen: flag,
  chromeMode: z.enum(["default", "mobile", "none"]),
  onSlideChange: callback,
  onPausedChange: callback,
  onPlaybackRateChange: callback,
  onControlsVisibleChange: callback,
  onFullscreenChange: callback,
  onHighlightChange: callback,
  onEscape: callback,
  ...optional({ width: length, height: length, title: text, logoUrl: text, logoVariant: text, showLogo: flag }),
  ...optional({ controlsLocked: flag, fullscreenDisabled: flag, narrativeBanner: flag, swipeDisabled: flag }),
  ...optional({ shareLinkFn: callback, onOpenSpeakerView: callback, onTimeUpdate: callback }),
});

/**
 * The keys are the names that checkProps accepts. Each description has to complete its sentence
 * "Not valid as …:", hence the article, as in "Not valid as a button's props:".
 */
export const propsSchemas = {
  player: schema(player, "the player's props"),
  button: schema(button, "a button's props"),
  blockView: schema(blockView, "a block view's props"),
  colorPicker: schema(colorPicker, "a colour picker's props"),
  menu: schema(menu, "the menu's state"),
  measure: schema(measure, "a measure's options"),
  importStatistics: schema(importStatistics, "the figures of an import"),
};

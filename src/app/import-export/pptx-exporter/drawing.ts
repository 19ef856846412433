// What all elements of a slide share: place, colour, outline, shadow and link.
import type { ExportContext } from "app/import-export/pptx-exporter/context";
import { type Content, declare, el, NAMESPACES, val, wrap } from "app/import-export/pptx-exporter/xml";
import { type Gradient, toHex } from "lib/color";
import { isFlippedX, isFlippedY, minX, minY, REFERENCE_WIDTH, rectHeight, rectToUnits, rectWidth } from "lib/geometry";
import { clamp } from "lib/number";
import { readLink } from "model/links";
import { defaultShadow, shadows } from "model/presets";
import type { BlockLink, Color, EdgeRect, Placed, Shadow } from "model/types";

export const EMU_PER_INCH = 914_400;
/**
 * An inch has 72 points: 914400 / 72 = 12700.
 */
export const EMU_PER_POINT = 12_700;
/** 10 by 5.625 inches. */
export const SLIDE_SIZE = { cx: 9_144_000, cy: 5_143_500 };
/** Shares are given in these parts of a whole. */
export const WHOLE = 100_000;
/** Programs refuse a file for one length that doesn't fit into 32 bits. */
const LONGEST = 2 ** 30;
/**
 * 1584 points come to 20116800 EMU; outline() cuts wider lines down to this.
 */
const WIDEST_LINE = 1584 * EMU_PER_POINT;

/** From px of the 1920 px slide. */
export const emu = (pixels: number) => clamp((pixels * SLIDE_SIZE.cx) / REFERENCE_WIDTH, -LONGEST, LONGEST);
/**
 * The slide's 1920 px are 720 points, so 8 px give 3 points. The result isn't rounded, and it has
 * the limits of emu().
 */
export const pixelsToPoints = (pixels: number) => emu(pixels) / EMU_PER_POINT;

/** In 60000ths of a degree, from 0 to below a full turn. */
export function angle(degrees: number): number {
  const turn = 360 * 60_000;
  // The remainder keeps the sign in JavaScript, so a turn is added before the second one: -90
  // becomes -5400000, then 16200000. The second remainder also brings a value that was rounded up
  // to a full turn back to 0.
  return (Math.round((degrees % 360) * 60_000) + turn) % turn;
}

export function pixelSize(frame: EdgeRect) {
  const rect = rectToUnits(frame);
  return { width: rectWidth(rect), height: rectHeight(rect) };
}

/**
 * The offset is the smaller edge even when the frame is mirrored: one that starts at 400 px with a
 * width of -400 gets x = 0. The element names can be changed because a group gives the same
 * numbers a second time, under other names.
 */
function offsetAndExtent(frame: EdgeRect, [offset, extent]: readonly [string, string] = ["a:off", "a:ext"]): Content {
  const rect = rectToUnits(frame);
  return [
    el(offset, { x: emu(minX(rect)), y: emu(minY(rect)) }),
    el(extent, { cx: emu(rectWidth(rect)), cy: emu(rectHeight(rect)) }),
  ];
}

/**
 * Zero rotation and absent flips become undefined, which leaves their attributes out. The
 * mirroring is told by the flips alone, as the offset is that of the unmirrored rectangle.
 */
export function transform({ frame, rotation }: Placed): string {
  const turns = { rot: angle(rotation ?? 0) || undefined };
  const flips = { flipH: isFlippedX(frame) || undefined, flipV: isFlippedY(frame) || undefined };
  return el("a:xfrm", { ...turns, ...flips }, offsetAndExtent(frame));
}

/**
 * The colour's own alpha and the opacity multiply: 0.5 at an opacity of 0.8 gives 0.4, written as
 * 40000. Opaque colours get no alpha element.
 */
export function colorValue(color: Color, opacity = 1): string {
  const alpha = clamp((color.a ?? 1) * opacity, 0, 1);
  // Transparency is written apart from the digits, so they are taken from the colour made opaque.
  // A colour that can't be turned into digits becomes black.
  const digits = (toHex({ ...color, a: 1 }) ?? "#000000").slice(1).toUpperCase();
  return el("a:srgbClr", { val: digits }, alpha < 1 && val("a:alpha", alpha * WHOLE));
}

export const NO_FILL = el("a:noFill");

/**
 * Unlike fill(), this writes a fully transparent colour too, with an alpha of 0.
 */
export function solidFill(color: Color, opacity?: number): string {
  return wrap("a:solidFill", colorValue(color, opacity));
}

/** A colour that can't be seen is no fill, which lets clicks through in other programs. */
export function fill(color: Color, gradient?: Gradient, opacity?: number): string {
  // Only the colour's own alpha counts here: a visible colour with an opacity of 0 remains a solid
  // fill. With a gradient the colour isn't used at all.
  if (!gradient) return color.a === 0 ? NO_FILL : solidFill(color, opacity);
  const stop = (pos: number, at: Color) => el("a:gs", { pos }, colorValue(at, opacity));
  // Angle 0 points up in the model but to the right in the file, hence the 90 degrees less: 45
  // becomes -45, which angle() writes as 18900000. A missing or unreadable angle counts as 0, and
  // a gradient without an end colour ends in its start colour.
  return el(
    "a:gradFill",
    { rotWithShape: true },
    wrap("a:gsLst", stop(0, gradient.start), stop(WHOLE, gradient.stop ?? gradient.start)),
    el("a:lin", { ang: angle((Number(gradient.angle) || 0) - 90), scaled: false }),
  );
}

export const NO_OUTLINE = wrap("a:ln", NO_FILL);

/**
 * The width is in points, not px. Another name makes the same line serve as one side of a table
 * cell, such as a:lnL.
 */
export function outline(points: number, paint: Content, name = "a:ln"): string {
  return el(name, { w: clamp(points * EMU_PER_POINT, 0, WIDEST_LINE) }, paint);
}

export function shadowEffect(shadow: Shadow | undefined, kind: keyof typeof shadows = "box"): Content {
  if (!shadow?.enabled) return undefined;
  // An unknown preset falls back to the default one of the same kind.
  const { blur, offsetY } = shadows[kind][shadow.preset] ?? shadows[kind][defaultShadow.preset];
  return el(
    "a:outerShdw",
    { blurRad: emu(blur), dist: emu(offsetY), dir: angle(90), algn: "t", rotWithShape: false },
    colorValue({ r: 0, g: 0, b: 0, a: shadow.opacity ?? defaultShadow.opacity }),
  );
}

/**
 * Without a single effect there is no list element at all, so callers can pass shadows that may be
 * undefined.
 */
export function effects(...list: readonly Content[]): Content {
  return list.some(Boolean) && wrap("a:effectLst", list);
}

export function presetGeometry(prst: string, adjustments: Readonly<Record<string, number>> = {}): string {
  // Guides take whole numbers only; a value that isn't a number becomes 0.
  const guides = Object.entries(adjustments).map(([name, value]) =>
    el("a:gd", { name, fmla: `val ${Math.round(value) || 0}` }),
  );
  return el("a:prstGeom", { prst }, wrap("a:avLst", guides));
}

/** Nothing for an address that the gate refuses, or a slide that is gone. */
export function clickAction(target: string | BlockLink | undefined, context: ExportContext, more?: Content): Content {
  const link = readLink(target);
  if (!link) return undefined;
  if (link.kind !== "slide") return el("a:hlinkClick", { "r:id": context.part.linkTo(link.href) }, more);
  // The path is looked up before a relationship is made, so a link to a deleted slide leaves none
  // behind.
  const path = context.slidePaths.get(link.slideId);
  const action = "ppaction://hlinksldjump";
  return path && el("a:hlinkClick", { "r:id": context.part.refer("slide", path), action }, more);
}

/**
 * The link has to be a child of this element for the whole shape to be clickable. Ids must differ
 * within a slide.
 */
export function identity(name: string, { shapeId }: Pick<ExportContext, "shapeId">, link?: Content): string {
  return el("p:cNvPr", { id: shapeId, name: `${name} ${shapeId}` }, link);
}

/** The members say where they lie on the slide. */
export function groupShape(frame: EdgeRect, shapeId: number, members: Content): string {
  // The group's own rectangle and that of its members' coordinates are the same, so members are
  // neither moved nor scaled and keep their places on the slide.
  const place = wrap("a:xfrm", offsetAndExtent(frame), offsetAndExtent(frame, ["a:chOff", "a:chExt"]));
  return wrap(
    "p:grpSp",
    wrap("p:nvGrpSpPr", identity("Group", { shapeId }), el("p:cNvGrpSpPr"), el("p:nvPr")),
    wrap("p:grpSpPr", place),
    members,
  );
}

/** What holds a table or a chart. */
export function graphicFrame(
  kind: "Table" | "Chart",
  frame: EdgeRect,
  context: ExportContext,
  content: string,
): string {
  const uri = kind === "Table" ? NAMESPACES.table : NAMESPACES.c;
  // The place stands in p:xfrm here, not in a:xfrm, and carries no rotation or flips.
  return wrap(
    "p:graphicFrame",
    wrap("p:nvGraphicFramePr", identity(kind, context), el("p:cNvGraphicFramePr"), el("p:nvPr")),
    wrap("p:xfrm", offsetAndExtent(frame)),
    wrap("a:graphic", el("a:graphicData", { uri }, content)),
  );
}

export const SLIDE_NAMESPACES = declare("a", "r", "p");

/** The content of a slide, a layout, a master or a page of notes. */
export function slideContent(shapes: Content, background?: string): string {
  // The root of the tree takes id 1, so the shapes passed in must have other ids.
  const root = wrap("p:nvGrpSpPr", el("p:cNvPr", { id: 1, name: "" }), el("p:cNvGrpSpPr"), el("p:nvPr"));
  return wrap(
    "p:cSld",
    background && wrap("p:bg", wrap("p:bgPr", background, el("a:effectLst"))),
    wrap("p:spTree", root, el("p:grpSpPr"), shapes),
  );
}

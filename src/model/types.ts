import type { Color, Gradient } from "lib/color";
import type { CanvasRect, EdgeRect, Edges, ReferenceRect } from "lib/geometry";
import type { Uuid } from "lib/id";
import type { Left } from "lib/own-before";
import type { RecordingPreset } from "model/presets";

export type { CanvasRect, Color, EdgeRect, Edges, Gradient, ReferenceRect, Uuid };

// Ids

/** A Uuid that names its object type in its first four digits (keyspace objects, font families). */
export type TypedUuid = Uuid;

/** Also the id of the document entity. */
export type DocumentId = Uuid;

export type SlideId = Uuid;

export type BlockId = Uuid;

export type GroupId = Uuid;

export type ClipId = Uuid;

export type StyleId = Uuid;

export type FontId = TypedUuid;

export type EntityId = Uuid;

/** A person in one workspace. */
export type EditorId = Uuid;

/** A person across workspaces. */
export type UserId = Uuid;

export type WorkspaceId = Uuid;

/** Id of the folder's Dirent. */
export type FolderId = TypedUuid;

/** A style of the document, or a built-in theme. */
export type ThemeId = StyleId | BuiltInThemeId;

export type BuiltInThemeId = "light" | "dark" | "ocean" | "forest" | "sunset" | "mono";

// Frames, colours, texts

/** Percent 0..100 of the hidden part that lies left of and above the frame, in the unmirrored image. */
export interface FocalPoint {
  readonly x: number;
  readonly y: number;
}

declare const richText: unique symbol;

/** Stored rich text. Elements p, br, ul, ol, li, span, a (b, strong, i, em, u, s are read, never written); style only with color, font-family, font-size and letter-spacing in em, font-style, font-weight, text-transform, text-decoration; ul data-checked "true" or "false"; ol start; href http, https, mailto, tel or "#slide-<id>". Empty text: absent, "" or "<p></p>". Made by the editor's writer and the sanitiser only. */
export type RichTextHtml = string & { readonly [richText]: true };

/** ShapeBlock.preset */
export type ShapePresetId =
  | "rounded-rectangle"
  | "rectangle-outline"
  | "rounded-rectangle-outline"
  | "ellipse-outline"
  | "triangle-outline"
  | "basic-polygon-outline"
  | "star-outline"
  | "button-rectangle"
  | "button-pill"
  | "wide-shape-1-outline"
  | "wide-shape-2-outline"
  | "wide-shape-3-outline"
  | "wide-shape-4-outline";

// Fonts

/** Name under which the page knows a family and under which texts store it: "Lato" (google), "font-Nimbus Sans L" (user), "font-<FontId>" (custom). */
export type FontFamilyName = string;

export interface FontFamily {
  readonly id: FontId;
  /** The name people see; not what texts store. */
  readonly fontFamily: string;
  /** Web catalogue, uploaded to a workspace, shipped with the application. */
  readonly type: "google" | "custom" | "user";
  /** custom: sorted by weight. */
  readonly variants: readonly FontVariant[];
  /** ms */
  readonly createdAt?: number;
  readonly updatedAt?: number;
}

export interface FontVariant {
  /** "Regular" */
  readonly name: string;
  readonly style: "normal" | "italic";
  /** 100..900 */
  readonly weight: number;
  readonly files: readonly FontFile[];
  /** Family name of this face in the page, in place of the family's own. */
  readonly familyOverride?: FontFamilyName;
  /** Made by the browser, no file behind it; never stored. */
  readonly synthetic?: boolean;
}

export interface FontFile {
  readonly url: string;
  /** "woff2", "woff" ... */
  readonly format: string;
  /** Locally installed face, tried in place of the URL. */
  readonly local?: string;
}

// Themes, text styles, palettes

/** Largest first; sizes 3n, 2n, 1.5n, n, 0.7n of the theme's baseSize. */
export type TextStyleName = "headline-big" | "headline-medium" | "headline-small" | "paragraph" | "small-text";

export type ThemeStyleName = TextStyleName | "shape" | "table" | "chart";

/** What a theme says of one kind of text. Blocks override it with TextAttributes, where the colour is textColor. */
export interface TextStyle {
  readonly fontFamily?: FontFamilyName;
  /** Base sizes. */
  readonly fontSize?: number;
  /** 100..900 */
  readonly fontWeight?: number;
  readonly fontStyle?: "normal" | "italic";
  readonly color?: Color;
  /** em, 0 */
  readonly letterSpacing?: number;
  /** Factor, 1.2 */
  readonly lineHeight?: number;
  /** em above each paragraph but the first, 0 */
  readonly paragraphSpacing?: number;
  readonly textTransform?: "uppercase" | "none";
  readonly textDecoration?: "underline" | "line-through" | "none";
}

export interface BulletStyle extends Omit<TextStyle, "color"> {
  /** "currentColor": the colour of the text around it. */
  readonly color?: Color | "currentColor";
}

export interface ShapeStyle {
  /** Fill. */
  readonly color?: Color;
  /** Border and line. */
  readonly strokeColor?: Color;
  readonly textColor?: Color;
}

export interface TableStyle {
  readonly fontFamily?: FontFamilyName;
  /** Base sizes, n */
  readonly fontSize?: number;
  /** Text. */
  readonly color?: Color;
  readonly backgroundColor?: Color;
  readonly headerBackgroundColor?: Color;
  readonly headerTextColor?: Color;
  readonly alternateRowBackgroundColor?: Color;
  readonly alternateRowTextColor?: Color;
  readonly borderColor?: Color;
}

export interface ChartStyle {
  readonly fontFamily?: FontFamilyName;
  /** Base sizes, 0.8n */
  readonly fontSize?: number;
  /** From which the single-hue palette is made. */
  readonly color?: Color;
  /** Labels. */
  readonly textColor?: Color;
  readonly axisColor?: Color;
  /** Lines of the chart. */
  readonly strokeColor?: Color;
  /** "varied" (made from color) when absent. */
  readonly palette?: ChartPaletteId;
}

export interface ThemeStyles extends Readonly<Partial<Record<TextStyleName, TextStyle>>> {
  readonly shape?: ShapeStyle;
  readonly table?: TableStyle;
  readonly chart?: ChartStyle;
}

/** A presentation style as stored: holds only what it sets itself; readers take ResolvedTheme. */
export interface Theme {
  readonly id: ThemeId;
  readonly name: string;
  readonly backgroundColor?: Color;
  /** Wins over backgroundColor. */
  readonly backgroundGradient?: Gradient;
  readonly textColor?: Color;
  readonly fontFamily?: FontFamilyName;
  /** Headlines, links, bullets, fills. */
  readonly primaryColor?: Color;
  /** n, base sizes, 1 */
  readonly baseSize?: number;
  /** em */
  readonly paragraphSpacing?: number;
  readonly link?: TextStyle;
  readonly bullet?: BulletStyle;
  readonly styles?: ThemeStyles;
  /** Uploaded families that the theme names; only in themes that travel without their document (templates, catalogue). */
  readonly fonts?: readonly FontFamily[];
}

/** A theme with every gap filled by expandTheme. What slides are drawn with. */
export interface ResolvedTheme extends Theme {
  readonly backgroundColor: Color;
  readonly textColor: Color;
  readonly fontFamily: FontFamilyName;
  readonly primaryColor: Color;
  readonly baseSize: number;
  readonly link: TextStyle;
  readonly bullet: BulletStyle;
  readonly styles: Readonly<Record<TextStyleName, Required<TextStyle>>> & {
    readonly shape: Required<ShapeStyle>;
    readonly table: Required<TableStyle>;
    readonly chart: Required<ChartStyle>;
  };
}

/** The seven fixed palettes; "varied" and "tints" are made from one colour. */
export type ChartPaletteId =
  | "varied"
  | "tints"
  | "diverging"
  | "saturated"
  | "colorblind-friendly"
  | "morning-dawn"
  | "blue-ocean"
  | "woody-greens"
  | "sunburst";

export interface ChartPalette {
  readonly id: ChartPaletteId;
  readonly name: string;
  readonly colors: readonly Color[];
}

// What blocks share

export type BlockType = "text" | "image" | "shape" | "video" | "sticker" | "clip" | "table" | "chart" | "embed";

/** Where a click leads; exactly one key. slideId is text on the wire, not a UUID value. */
export type BlockLink =
  | { readonly slideId: SlideId; readonly url?: undefined; readonly email?: undefined }
  | { readonly url: string; readonly slideId?: undefined; readonly email?: undefined }
  | { readonly email: string; readonly slideId?: undefined; readonly url?: undefined };

/** Offset and blur per preset and block type stand in one constants table. */
export type ShadowPreset = "small" | "medium" | "large";

export interface Shadow {
  /** Off keeps preset and opacity for the next time. */
  readonly enabled: boolean;
  readonly preset: ShadowPreset;
  /** 0..1, 0.2 */
  readonly opacity: number;
}

/** Where something lies by itself, with what little room changes of a table. */
export interface OwnPlace extends Pick<TableBlock, "frame" | "fontSize" | "sizes"> {
  readonly rows?: number;
}

/**
 * What something had before longer words needed its room, for whoever makes them shorter. Each part counts only as long as
 * the thing has what was given to it then.
 */
export interface OwnRoom {
  readonly letters?: Left<Pick<TextAttributes, "fontSize" | "lineHeight">>;
  readonly place?: Left<OwnPlace, EdgeRect>;
  /** Of a text that others push. */
  readonly rest?: Left<EdgeRect>;
}

/** What blocks and groups have in common. */
export interface Placed {
  /** Of a group's member: measured from the group's top-left corner, in fractions of the slide. */
  readonly frame: EdgeRect;
  /** Degrees clockwise about the frame's centre, 0..360, 0 */
  readonly rotation?: number;
  /** May not be moved, sized, turned or grouped. */
  readonly lock?: { readonly type: "position" };
  /** Of a group's member: on the slide. */
  readonly ownRoom?: OwnRoom;
}

/** A colour, or several, that another style has replaced, for whoever goes back to the one before. */
export interface FormerColor {
  readonly theme: ThemeId;
  /** What it was seen on there, where that was one colour. */
  readonly ground?: Color;
  /** The attribute. Of "body" its colours alone, one after the other. */
  readonly name: string;
  readonly own?: unknown;
  /** What stands there in its place. */
  readonly given?: unknown;
}

export interface BlockBase extends Placed {
  readonly id: BlockId;
  readonly kind: "block";
  /** 0..1, 1 */
  readonly opacity?: number;
  /** Width and height change together; false */
  readonly lockProportions?: boolean;
  readonly link?: BlockLink;
  readonly shadow?: Shadow;
  /** "none": the player's focus effect leaves the block out. */
  readonly focus?: { readonly type: "none" };
  /** ms; an image counts as a fresh upload for 120 s. */
  readonly createdAt?: number;
  /** Library assets or template blocks it was made from, for analytics and duplicate search. */
  readonly sourceIds?: ReadonlySet<Uuid>;
  readonly formerColors?: readonly FormerColor[];
}

/** Overrides of the text style; absent: the theme's value. */
export interface TextAttributes {
  readonly fontFamily?: FontFamilyName;
  /** Base sizes (pixels / 40). */
  readonly fontSize?: number;
  /** 100..900 */
  readonly fontWeight?: number;
  readonly fontStyle?: "normal" | "italic";
  /** em */
  readonly letterSpacing?: number;
  /** Factor. */
  readonly lineHeight?: number;
  /** em */
  readonly paragraphSpacing?: number;
  readonly textTransform?: "uppercase" | "none";
  readonly textDecoration?: "underline" | "line-through" | "none";
  readonly textColor?: Color;
  /** left; center in shapes; no justify in tables. */
  readonly textAlign?: TextAlign;
  /** top; center in shapes */
  readonly verticalAlign?: VerticalAlign;
}

export type TextAlign = "left" | "center" | "right" | "justify";

export type VerticalAlign = "top" | "center" | "bottom";

/** Look of images, videos and clips. */
export interface MediaAttributes {
  /** Fraction 0..1 of the largest possible rounding, 0; 1 = ellipse */
  readonly borderRadius?: number;
  /** px, 0 */
  readonly blur?: number;
  readonly filter?: MediaFilter;
  /** Absent: no overlay. */
  readonly overlayColor?: Color;
  /** 0..1, 0.3 */
  readonly overlayOpacity?: number;
}

/** Amounts of the CSS filter functions, 1 = unchanged (grayscale, sepia, invert: 0), hueRotate in degrees. A filter preset is one such map; the chosen preset is found by equality. */
export interface MediaFilter {
  readonly brightness?: number;
  readonly contrast?: number;
  readonly saturate?: number;
  readonly grayscale?: number;
  readonly sepia?: number;
  readonly invert?: number;
  readonly hueRotate?: number;
}

// Blocks

export type Block =
  TextBlock | ImageBlock | ShapeBlock | VideoBlock | StickerBlock | ClipBlock | TableBlock | ChartBlock | EmbedBlock;

export type BlockOf<Type extends BlockType> = Extract<Block, { readonly type: Type }>;

export interface TextBlock extends BlockBase, TextAttributes {
  readonly type: "text";
  readonly body?: RichTextHtml;
  readonly textStyle: TextStyleName;
  /** Width follows the content, lines do not wrap; false */
  readonly autoResize?: boolean;
  /** pre-wrap; autoResize draws "pre" whatever stands here */
  readonly whiteSpace?: "normal" | "pre-wrap" | "pre";
}

export interface ImageBlock extends BlockBase, MediaAttributes {
  readonly type: "image";
  /** Stored asset URL with its metadata query, or a data URL of an SVG; "" = placeholder */
  readonly url: string;
  /** Width / height of the whole image. */
  readonly imageRatio?: number;
  /** 50/50 */
  readonly focalPoint?: FocalPoint;
  /** How much larger than needed to cover the frame, at least 1; 1 */
  readonly scale?: number;
  /** Recolours a vector image. */
  readonly fillColor?: Color;
  /** Asked of the image CDN; false */
  readonly removeBackground?: boolean;
  readonly sourceAssetId?: Uuid;
  /** Where it was found. */
  readonly sourceMeta?: {
    readonly mediaSource: MediaSource;
    readonly id?: string;
    readonly author?: string;
    readonly authorUrl?: string;
  };
}

export type ShapeKind =
  | "rectangle"
  | "ellipse"
  | "triangle"
  | "star"
  | "basic-polygon"
  | "button-shape"
  | "wide-shape-1"
  | "wide-shape-2"
  | "wide-shape-3"
  | "wide-shape-4"
  | "custom-shape";

/** From corner to corner of the frame, stroke = borderWidth. */
export type DiagonalLineKind =
  "plain-line" | "arrow-line" | "double-arrow-line" | "curved-line" | "angled-line" | "comment-line";

/** Along the middle of the frame, stroke = the frame's height; new lines are "marker-line". */
export type BarLineKind = "plain-line2" | "arrow-line2" | "double-arrow-line2" | "marker-line";

export type LineKind = DiagonalLineKind | BarLineKind;

export type LineMarker = "none" | "arrow" | "arrow-alt" | "circle" | "bar" | "dot";

export interface ShapeBlock extends BlockBase, TextAttributes {
  readonly type: "shape";
  readonly shapeType: ShapeKind | LineKind;
  /** Absent: the theme's shape colour; a = 0: no fill */
  readonly fillColor?: Color;
  /** Wins over fillColor. */
  readonly fillGradient?: Gradient;
  /** Border is drawn; false. Lines need none. */
  readonly border?: boolean;
  /** px, 1; kept while the border is off */
  readonly borderWidth?: number;
  /** Also the line's colour; absent: the theme's. */
  readonly borderColor?: Color;
  /** Clipped to its own outline even without a border; false */
  readonly clipToOutline?: boolean;
  /** Rectangles; fraction 0..1 of the shorter side, 0 */
  readonly cornerRadius?: number;
  /** Text inside; has no text style, only its own attributes over the theme's shape style. */
  readonly body?: RichTextHtml;
  /** Shrink text to fit: the font scale 0.05..1 last computed; absent = off */
  readonly textFit?: number;
  /** Entry of the shape picker it came from. */
  readonly preset?: ShapePresetId;
  /** Arrow lines; triangle */
  readonly arrowHead?: "triangle" | "open";
  /** marker-line; none */
  readonly markerStart?: LineMarker;
  /** marker-line; none */
  readonly markerEnd?: LineMarker;
  /** marker-line; none = solid */
  readonly strokeStyle?: "none" | "dashed" | "dotted";
  /** custom-shape: SVG path data in viewBox. */
  readonly path?: string;
  /** x, y, width, height; 0 0 100 100 */
  readonly viewBox?: readonly [number, number, number, number];
  readonly pathOptions?: { readonly scaleWithHeight?: boolean; readonly scaleWithWidth?: boolean };
}

export type LineBlock = ShapeBlock & { readonly shapeType: LineKind };

export interface VideoBlock extends BlockBase, MediaAttributes {
  readonly type: "video";
  /** The playable source and, if any, a poster. */
  readonly sources: readonly VideoSource[];
  /** Width / height. */
  readonly aspectRatio?: number;
  /** Seconds. */
  readonly duration?: number;
  readonly autoplay?: boolean;
  readonly loop?: boolean;
  readonly muted?: boolean;
  /** No controls while autoplaying; false */
  readonly chromeless?: boolean;
}

export type VideoSource =
  | { readonly type: "mux"; readonly playbackId: string; readonly assetId?: string }
  | { readonly type: "jwplayer"; readonly mediaId: string }
  | { readonly type: "poster-image"; readonly posterUrl: string };

export interface StickerBlock extends BlockBase {
  readonly type: "sticker";
  /** Key in the sticker catalogue; text on the wire. */
  readonly stickerCategory: string;
  /** File name with extension. */
  readonly stickerName: string;
}

/** Shows the clip of its slide; the clip itself stands in SlideEntity.clips. */
export interface ClipBlock extends BlockBase, MediaAttributes {
  readonly type: "clip";
  /** camera */
  readonly videoKey?: ClipVideoKey;
  /** Absent: the frame at which the slide's part starts. */
  readonly posterFrame?: ClipPoster;
  /** Last applied. */
  readonly preset?: RecordingPreset;
}

/** time in ms of the recording. */
export type ClipPoster =
  { readonly type: "frame"; readonly time: number } | { readonly type: "image"; readonly url: string };

/** Counted from 0. */
export type CellAddress = readonly [row: number, column: number];

/** "row,column"; an address vector on the wire. */
export type CellKey = `${number},${number}`;

export interface TableBlock extends BlockBase, TextAttributes {
  readonly type: "table";
  /** Column widths and row heights as fractions, without borders; absent: laid out by the frame alone */
  readonly sizes?: { readonly columns: readonly number[]; readonly rows: readonly number[] };
  /** Rows of cells, 1 to 25 each way, all rows equally long; "" = empty. null only in a table cut for the clipboard. */
  readonly cells: readonly (readonly (RichTextHtml | "" | null)[])[];
  readonly cellStyles?: Readonly<Record<CellKey, CellStyle>>;
  /** em of the cell's font size, 0.5 */
  readonly padding?: number;
  /** Absent = off, as for header and alternateRows; new tables are stored with all three on. Off keeps the border's room. */
  readonly borders?: boolean;
  /** px, 2 */
  readonly borderWidth?: number;
  readonly borderColor?: Color;
  readonly background?: Color;
  readonly header?: boolean;
  /** top */
  readonly headerPosition?: "top" | "left" | "both" | "bottom";
  readonly headerBackground?: Color;
  readonly headerTextColor?: Color;
  readonly headerFontWeight?: number;
  readonly headerFontStyle?: "normal" | "italic";
  readonly alternateRows?: boolean;
  readonly alternateBackground?: Color;
  readonly alternateTextColor?: Color;
}

export interface CellStyle {
  /** Base sizes, absolute. */
  readonly fontSize?: number;
  readonly background?: Color;
  readonly textColor?: Color;
  readonly fontWeight?: number;
  /** Not fontStyle. */
  readonly cellFontStyle?: "normal" | "italic";
  readonly textAlign?: Exclude<TextAlign, "justify">;
  readonly verticalAlign?: VerticalAlign;
}

export type ChartType =
  "bar" | "horizontal-bar" | "stack-bar" | "stack-horizontal-bar" | "line" | "area" | "stack-area" | "pie";

export interface ValueFormat {
  /** number */
  readonly kind?: "number" | "currency" | "percentage" | "none";
  /** Fraction digits, 0 */
  readonly decimals?: number;
  /** with-thousand-sep */
  readonly style?: "with-thousand-sep" | "without-thousand-sep" | "short-form";
  /** Shown in. */
  readonly locale?: string;
  /** Typed in; locale */
  readonly sourceLocale?: string;
  /** ISO 4217 */
  readonly currencyCode?: string;
  /** Percentages only, 1 */
  readonly multiplier?: number;
}

export type ChartLabelKind = "value-labels" | "category-labels" | "scale-labels";

/** Fonts per label kind, under keys such as "value-labels/font-size"; absent: the theme's chart style. */
export type ChartLabelFonts = {
  readonly [Key in `${ChartLabelKind}/font-family`]?: FontFamilyName;
} /** Base sizes. */ & { readonly [Key in `${ChartLabelKind}/font-size`]?: number } & {
  readonly [Key in `${ChartLabelKind}/font-color`]?: Color;
} /** 400 */ & { readonly [Key in `${ChartLabelKind}/font-weight`]?: number } & {
  readonly [Key in `${ChartLabelKind}/font-style`]?: "normal" | "italic";
};

/** Defaults here are those of an absent key Lengths in px. */
export interface ChartBlock extends BlockBase, ChartLabelFonts {
  readonly type: "chart";
  readonly chartType: ChartType;
  /** One row per category: its label, then one value per series, as typed. No header row. */
  readonly data: readonly (readonly string[])[];
  /** One per value column. */
  readonly seriesNames?: readonly string[];
  /** One per data column, the category column included; [1] governs scale and labels. */
  readonly formats?: readonly ValueFormat[];
  /** Cycled over the series; absent: the theme's. */
  readonly colors?: readonly Color[];
  /** One per row, handed back to tooltips. */
  readonly categoryMeta?: readonly unknown[];
  /** Behind the plot; none */
  readonly background?: Color;
  /** top, right, bottom, left; room for the labels outside the plot */
  readonly margin?: readonly [number, number, number, number];
  /** Static markup of the last snapshot: other people's SVG, sanitise before use. */
  readonly svgString?: string;

  /** Curves; true */
  readonly smooth?: boolean;
  readonly showDots?: boolean;
  /** 5 */
  readonly dotRadius?: number;
  /** 4 */
  readonly lineWidth?: number;
  /** 80 */
  readonly barWidth?: number;
  /** px here, at most half the bar width; 0 */
  readonly cornerRadius?: number;
  /** 0..1, 0.75 */
  readonly areaOpacity?: number;
  /** 0..1 */
  readonly gradientEndOpacity?: number;

  /** Plain pie; false */
  readonly doughnut?: boolean;
  /** 0..1 */
  readonly holeSize?: number;
  /** 0..1, 0.15 */
  readonly padAngle?: number;
  /** 0..1, 0.2 */
  readonly pieCornerRadius?: number;
  /** Percentages as shares of the total; true */
  readonly piePercentages?: boolean;
  /** callout */
  readonly labelPositioning?: "callout" | "radial";

  /** true */
  readonly showValueLabels?: boolean;
  /** true */
  readonly showCategoryLabels?: boolean;
  /** false */
  readonly showLegend?: boolean;
  /** auto */
  readonly categoryLabelMode?: "auto" | "rotate" | "hide";

  /** Ends and number of steps of the value scale; automatic */
  readonly scaleMin?: number;
  readonly scaleMax?: number;
  /** 2..15 */
  readonly scaleSteps?: number;
  /** left */
  readonly scalePosition?: "left" | "right";
  /** true */
  readonly showScaleLabels?: boolean;
  /** false */
  readonly showScaleAxis?: boolean;
  /** false */
  readonly showScaleTicks?: boolean;
  /** Guide lines; true */
  readonly showGrid?: boolean;
  /** true */
  readonly dashedGrid?: boolean;
  /** true */
  readonly showCategoryAxis?: boolean;
  /** false */
  readonly showCategoryTicks?: boolean;
  /** Absent: the theme's axisColor. */
  readonly scaleAxisColor?: Color;
  readonly categoryAxisColor?: Color;

  /** The seven label options: off when absent or "none". */
  readonly lineLabelPlacement?: "above-below" | "none";
  readonly labelStroke?: "background" | "none";
  readonly labelStacking?: "stack" | "none";
  readonly labelOverflow?: "hide" | "none";
  readonly labelPosition?: "center" | "none";
  readonly labelSegmentStroke?: "segment" | "none";
  /** auto wins over "value-labels/font-color". */
  readonly labelColor?: "auto" | "none";
}

export interface EmbedBlock extends BlockBase {
  readonly type: "embed";
  /** http or https; "" = placeholder with an address field */
  readonly url: string;
  readonly title?: string;
  readonly iconUrl?: string;
  /** The page said so when it was inserted; a frame would stay empty without telling anybody. */
  readonly forbidsFraming?: boolean;
  readonly thumbnails?: readonly EmbedThumbnail[];
  /** Width / height. */
  readonly aspectRatio?: number;
  /** Scale of the page inside the frame, 1 */
  readonly zoom?: number;
  /** Provider logo of a template's placeholder. */
  readonly placeholder?: { readonly img: string };
}

export interface EmbedThumbnail {
  readonly href: string;
  readonly type?: string;
  readonly rel?: readonly string[];
  readonly media?: { readonly width?: number; readonly height?: number; readonly aspectRatio?: number };
}

/** Where picked media come from. */
export type MediaSource = "library-images" | "library-videos" | "unsplash" | "giphy" | "icons8" | "brandfetch";

// The other entities

/** Members are blocks; groups do not nest. */
export interface GroupEntity extends Placed {
  readonly id: GroupId;
  readonly kind: "group";
  /** Lowest first. */
  readonly children: readonly BlockId[];
}

export type SlideStatus = "none" | "todo" | "in-progress" | "done";

/** A slide as a document stores it. Views, player, suggestions and exporters take ResolvedSlide. */
export interface SlideEntity {
  readonly id: SlideId;
  readonly kind: "slide";
  /** Blocks and groups, lowest first. */
  readonly children: readonly (BlockId | GroupId)[];
  /** Absent: the default theme. */
  readonly theme?: ThemeId;
  /** Own background; never both colour and gradient; absent: the theme's */
  readonly backgroundColor?: Color;
  readonly backgroundGradient?: Gradient;
  /** One of the slide's own top-level image, video or sticker blocks, drawn full-bleed under everything. */
  readonly backgroundImage?: BlockId;
  /** false */
  readonly showSlideNumber?: boolean;
  /** "hidden" = skipped when presenting and not numbered */
  readonly visibility?: "hidden";
  /** none */
  readonly status?: SlideStatus;
  readonly assignee?: EditorId;
  /** Speaker notes. */
  readonly notes?: RichTextHtml;
  /** The clip chosen for the slide: the first entry; the other saved clips of a slide are the clip entities whose segments name it */
  readonly clips?: readonly ClipId[];
  readonly layout?: LayoutAnnotation;
}

/** Marks a slide for the layouts catalogue. */
export interface LayoutAnnotation {
  readonly name: string;
  readonly group?: string;
}

/** The root; its id is the document id. The title stands in the Dirent and in the document's meta, not here. */
export interface DocumentEntity {
  readonly id: DocumentId;
  readonly kind: "document";
  readonly slides: readonly SlideId[];
  /** Agrees with the Dirent's documentType "template"; false */
  readonly template?: boolean;
  /** The template it was made from. */
  readonly templateId?: DocumentId;
  /** Colours offered beside the theme's. */
  readonly customColors?: readonly Color[];
}

/** A presentation style of the document. All entities of this kind are offered, oldest first. */
export interface StyleEntity extends Theme {
  readonly id: StyleId;
  readonly kind: "style";
  /** ms */
  readonly createdAt?: number;
  /** Its published twin in the workspace library. */
  readonly workspaceStyleId?: StyleId;
}

/** An uploaded family that this document uses, so that readers outside the workspace see it. */
export interface FontEntity extends FontFamily {
  readonly kind: "font";
}

export type ClipVideoKey = "camera";

/** A saved recording over one or more slides. */
export interface ClipEntity {
  readonly id: ClipId;
  readonly kind: "clip";
  /** In the order shown; the last entry repeats the last slide and marks the end: its time is the length. */
  readonly segments: readonly ClipSegment[];
  readonly camera: ClipVideo;
  /** ms */
  readonly createdAt: number;
  /** Who recorded it. */
  readonly editorId: EditorId;
}

/** time: ms from the start of the recording at which the slide appeared. */
export interface ClipSegment {
  readonly slideId: SlideId;
  readonly time: number;
}

/** duration in ms. */
export interface ClipVideo {
  readonly mediaKind: "mux";
  readonly playbackId: string;
  readonly assetId: string;
  readonly uploadId: string;
  readonly duration: number;
}

export type Entity = DocumentEntity | SlideEntity | GroupEntity | Block | ClipEntity | StyleEntity | FontEntity;

export type EntityKind = Entity["kind"];

export type EntityOf<Kind extends EntityKind> = Extract<Entity, { readonly kind: Kind }>;

export type EntityMap = Readonly<Record<EntityId, Entity>>;

// The resolved form: the one tree that everybody reads

/** A clip block knows the clip of its slide. */
export interface ResolvedClipBlock extends ClipBlock {
  readonly clip?: ClipEntity;
}

export type ResolvedBlock = Exclude<Block, ClipBlock> | ResolvedClipBlock;

/** Members keep their group-relative frames. */
export interface ResolvedGroup extends Omit<GroupEntity, "children"> {
  readonly children: readonly ResolvedBlock[];
}

/** Made by resolveSlide; also what excerpts, templates, the layouts catalogue and the clipboard hold. */
export interface ResolvedSlide extends Omit<SlideEntity, "children" | "theme"> {
  /** Lowest first. */
  readonly children: readonly (ResolvedBlock | ResolvedGroup)[];
  readonly theme: ResolvedTheme;
  /** From 0, among the slides that are counted; -1 for any other. */
  readonly index: number;
  readonly clip?: ClipEntity;
}

export interface ResolvedDocument extends Omit<DocumentEntity, "slides"> {
  readonly slides: readonly ResolvedSlide[];
}

// The store and its changes

export interface DocumentValue {
  readonly entities: EntityMap;
  /** Highest version applied, 0; readers accept up to 2 */
  readonly schemaVersion?: number;
  /** ms of the last transaction that touched the entity. */
  readonly entityStamps?: Readonly<Record<EntityId, number>>;
}

type KeyOf<Value> = Value extends unknown ? Extract<keyof Value, string> : never;

export type AttributeName = KeyOf<Entity>;

/** Lists of ids: "set" only while their entity is new, list ops ever after. */
export type ListAttribute = "slides" | "children" | "clips";

export type OpKind = Op["op"];

/** Stores the value; undefined removes the attribute, and the entity with its last one. */
export interface SetOp {
  readonly op: "set";
  readonly entity: EntityId;
  readonly attribute: AttributeName;
  readonly value?: unknown;
  /** Filled in by validateTransaction; undo needs it. */
  readonly oldValue?: unknown;
}

export interface ListOp {
  readonly op: "insert-after" | "insert-before" | "delete-after" | "delete-before";
  readonly entity: EntityId;
  readonly attribute: ListAttribute;
  readonly value: EntityId;
  /** Neighbours of the position, nearest first, up to five; the first one present counts. Absent: the list's end (after) or start (before). */
  readonly anchors?: readonly EntityId[];
}

export type Op = SetOp | ListOp;

/** Key order counts: the first key names the action. Undo exchanges added with removed. */
export interface TransactionMeta {
  readonly slidesAdded?: true;
  readonly slidesRemoved?: true;
  readonly blocksAdded?: true;
  readonly blocksRemoved?: true;
  readonly stylesAdded?: true;
  readonly stylesRemoved?: true;
  /** Set on the inverse that undo applies. */
  readonly undo?: true;
  /** The backend's own, after changes to a group that were made at the same time. */
  readonly mended?: true;
  /** First transaction of a new document. */
  readonly initial?: true;
  /** These four skip the entity check. */
  readonly textFormatted?: true;
  readonly textStyleUpdated?: true;
  readonly textStyleReset?: true;
  readonly uncheckedEdit?: true;
  /** Ids joined by blanks. */
  readonly deletedSlideIds?: string;
  /** The slide of a change that arrived when another one was shown, such as the end of an upload. */
  readonly onSlide?: SlideId;
  /** Filled in by the builder. */
  readonly appVersion?: string;
  readonly clientId?: string;
  /** Details for analytics, and further action names. */
  readonly [detail: string]: string | number | boolean | undefined;
}

export interface Transaction {
  readonly documentId: DocumentId;
  readonly ops: readonly Op[];
  readonly meta: TransactionMeta;
  /** Written: 2; more than 2 is refused */
  readonly schemaVersion: number;
  /** ms */
  readonly createdAt: number;
}

/** A transaction as the backend gives it back. */
export interface AcceptedTransaction extends Transaction {
  /** Place in the document's history. */
  readonly seqId: number;
  readonly editorId: EditorId;
}

/** The clock and new ids, for functions that get everything through their arguments. */
export interface Sources {
  readonly now: () => number;
  readonly newId: () => Uuid;
  readonly clientId: Uuid;
  readonly appVersion: string;
}

/** What makeTransaction and withTransaction take. */
export interface TransactionInput {
  /** Full new values of new or changed entities: an attribute missing here is removed. */
  readonly putEntities?: readonly Entity[];
  /** List ops, mostly. */
  readonly ops?: readonly (Op | Omit<SetOp, "op">)[];
  /** Entities to remove for good; slides and blocks only leave their list. */
  readonly delete?: readonly EntityId[];
  readonly meta?: TransactionMeta;
}

/** The answer in place of a transaction without ops. */
export type NoChange = undefined;

// Annotations of built-in templates (data beside the documents)

/** What people know of a template's slide; a missing key reads as empty. */
export interface TemplateAnnotation {
  readonly decorative?: ReadonlySet<BlockId>;
  readonly headers?: ReadonlySet<BlockId>;
  readonly footer?: ReadonlySet<BlockId>;
  readonly slideType?: ReadonlySet<string>;
  readonly groups?: ReadonlySet<Grouping>;
}

/** Items that repeat as a unit, each a set of block ids. */
export type Grouping = ReadonlySet<ReadonlySet<BlockId>>;

export interface TemplateAnnotationTable {
  readonly slides?: Readonly<Record<SlideId, ReadonlySet<TemplateAnnotation>>>;
}

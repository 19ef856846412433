/*
 * Holds three ready-made groups and the small builders for their repeated parts. The frames of
 * children are measured from the corner of their group, in the same unit as the group's own frame
 * and not as shares of it: the rectangle of the second group ends at 0.2311, which is the group's
 * width, 0.4721 - 0.241. The ids are fixed, so two insertions of one preset would clash unless
 * they are replaced.
 */
import { entry } from "lib/config";
import type { EdgeRect, ResolvedGroup, RichTextHtml, ShapeBlock, TextBlock } from "model/types";

export type PresetName = "shapes" | "shape-and-text-block" | "image-and-text-block";

/**
 * Takes both horizontal edges first and then both vertical ones, not two corners.
 */
const frame = (xStart: number, xEnd: number, yStart: number, yEnd: number): EdgeRect => ({
  xStart,
  xEnd,
  yStart,
  yEnd,
});

/**
 * The literal types are needed where this is spread into a block; as plain strings, kind and type
 * would not match ShapeBlock.
 */
const rectangle = { kind: "block", type: "shape", shapeType: "rectangle", arrowHead: "triangle" } as const;

/**
 * Whether it looks square is up to the frame, whose sides are shares of different lengths. On a
 * slide of 16 to 9, 0.1146 of the width equals 0.2037 of the height, as 0.1146 * 16 and 0.2037 * 9
 * are both about 1.83.
 */
function redSquare(id: string, frame: EdgeRect): ShapeBlock {
  return { ...rectangle, id, frame, fillColor: { r: 250, g: 45, b: 45, a: 1 } };
}

function caption(id: string, frame: EdgeRect): TextBlock {
  // The cast only satisfies the type; the markup is not checked here.
  const body = "<p>ostreltastic</p>" as RichTextHtml;
  return {
    id,
    kind: "block",
    type: "text",
    frame,
    textStyle: "headline-medium",
    autoResize: true,
    whiteSpace: "pre-wrap",
    body,
  };
}

/** Groups ready to insert; they need new ids. */
export const presets: Readonly<Record<PresetName, ResolvedGroup>> = {
  shapes: {
    id: "f6291bbc-4cac-4d1c-96a3-6ff912e3beef",
    kind: "group",
    frame: frame(0.1, 0.5, 0.1, 0.5),
    children: [
      redSquare("bcc33f2f-ae36-47d1-a12c-261c04a5dd48", frame(0, 0.11458333333333326, 0, 0.20370370370370375)),
      redSquare(
        "d519439e-34be-4066-97d3-87f0f687b1d3",
        frame(0.11949966169592119, 0.23408299502925434, 0, 0.20370370370370375),
      ),
      redSquare(
        "1cb71584-40cb-42bf-aae2-ff53ce0bf4af",
        frame(0.23899932339184227, 0.35358265672517547, 0, 0.2037037037037038),
      ),
    ],
  },
  "shape-and-text-block": {
    id: "98785041-827e-4054-8d56-d73d5dfd523a",
    kind: "group",
    frame: frame(0.241, 0.47209999999999985, 0.23640000000000003, 0.7247536817730251),
    children: [
      {
        ...rectangle,
        id: "500232a6-5f92-4005-89a7-09ac130c216f",
        frame: frame(0, 0.23109999999999986, 0, 0.3999999999999999),
        preset: "rounded-rectangle-outline",
        cornerRadius: 0.25,
        border: true,
        borderWidth: 4,
        fillColor: { r: 0, g: 0, b: 0, a: 0 },
      },
      caption(
        "6f912446-a342-4976-8997-ad0733674a46",
        frame(0.0164101455788212, 0.21439191641215452, 0.39946479288413617, 0.488353681773025),
      ),
    ],
  },
  "image-and-text-block": {
    id: "b675fe22-3f2c-4f4d-a0a5-5d2ef6b6dc80",
    kind: "group",
    frame: frame(0.24097877048289296, 0.4720635610481634, 0.23635254721892027, 0.7247536817730251),
    children: [
      {
        id: "2ec728e6-0d2c-45fc-8c02-eca9236c2c29",
        kind: "block",
        type: "image",
        frame: frame(0, 0.23108479056527043, 0, 0.3999999999999999),
        // The configuration may come later than this module.
        get url() {
          // Looked up at each reading. A copy made by spreading holds the address as it was at
          // that moment. No slash is added, so the configured value has to end with one.
          return `${entry("resources-url")}images/icons/icon-512x512.png`;
        },
        imageRatio: 1,
        scale: 1,
        focalPoint: { x: 29.932337419235306, y: 50 },
        createdAt: 1656080739166,
      },
      caption(
        "3a714915-6b34-4da8-9ccc-1ba29af878f7",
        frame(0.016431375095928236, 0.21441314592926158, 0.39951224566521604, 0.48840113455410483),
      ),
    ],
  },
};

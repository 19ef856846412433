import { type DrawnSlide, Slide, type SlideOptions } from "components/slides/slide/slide";
import { classes } from "headless/attributes";
import { REFERENCE_WIDTH } from "lib/geometry";
import { slideHeight } from "model/slide-size";
import { memo } from "react";
import type { Children, Ref, Style, View } from "views";

/** Scales what is laid out for 1920 px to a width; "--inv-scale" undoes it for what keeps its size. */
export const CanvasPrecisionWrapper: View<{
  width: number;
  children: Children;
  /** Laid out at a fifth of the width. */
  thumbnail?: boolean;
  blockScaling?: boolean;
}> = ({ width, children, thumbnail, blockScaling }) => {
  const drawn = thumbnail ? width / 5 : width;
  const scale = drawn / REFERENCE_WIDTH;
  return (
    <div
      className={classes("canvas-precision-wrapper", (thumbnail || blockScaling) && "block-scaling")}
      style={
        {
          "--inv-scale": 1 / scale,
          width: drawn,
          height: slideHeight(drawn),
          overflow: "hidden",
          outline: "none",
        } as Style
      }
    >
      <div
        className="scaled-canvas"
        style={{ width: REFERENCE_WIDTH, transformOrigin: "left top", transform: `scale(${scale})` }}
      >
        {children}
      </div>
    </div>
  );
};

type BoxProps = Pick<SlideOptions, "width" | "className" | "style" | "absolute" | "preview">;

/** The room of a slide at its width, with what is laid out for 1920 px in it. Empty, it holds the place. */
export const ScaledBox: View<BoxProps & { ref?: Ref<HTMLDivElement>; children?: Children }> = (props) => {
  const { width, className, style, absolute, preview, ref, children } = props;
  return (
    <div
      ref={ref}
      className={classes("slide-preview", className)}
      style={{ width, height: slideHeight(width), position: absolute ? "absolute" : undefined, ...style }}
    >
      {children && (
        <CanvasPrecisionWrapper width={width} blockScaling={preview}>
          {children}
        </CanvasPrecisionWrapper>
      )}
    </div>
  );
};

/** The options of the box, and those of the full-size slide inside it. */
export function splitOptions<Options extends SlideOptions>({ width, className, style, absolute, ...rest }: Options) {
  return [
    { width, className, style, absolute, preview: rest.preview },
    { ...rest, width: REFERENCE_WIDTH },
  ] as const;
}

/** Another width changes a transform and draws nothing anew. */
const FullSizeSlide = memo(Slide);

/** The picture of a slide everywhere but on the canvas: laid out at 1920 px and scaled to the width. */
export const SlidePreview: View<SlideOptions & { slide: DrawnSlide }> = (props) => {
  const [box, slide] = splitOptions(props);
  return (
    <ScaledBox {...box}>
      <FullSizeSlide {...slide} />
    </ScaledBox>
  );
};

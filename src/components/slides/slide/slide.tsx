import { t } from "app/services/l10n";
import { slideFonts } from "app/slides/fonts/core";
import { accentlessIn, numberInk } from "app/text/styles/accents";
import { DrawBoundary } from "components/slides/block/boundary";
import {
  BlockFallback,
  type DrawnBlock,
  type DrawnGroup,
  type DrawOptions,
  StackedChildren,
} from "components/slides/block/views";
import { useSlideFonts } from "components/slides/font-picker/use-slide-fonts";
import { ThemeStyle, useScopeClass } from "components/slides/theme/views";
import { classes } from "headless/attributes";
import { backgroundsToCss, toCss } from "lib/color";
import { REFERENCE_WIDTH } from "lib/geometry";
import { isVectorImage } from "lib/media";
import { BASE_FONT_SIZE } from "model/slide-size";
import { slideBackground } from "model/theme/core";
import type { ResolvedSlide } from "model/types";
import { useMemo } from "react";
import type { Children, ClassName, Style, View } from "views";
import "components/kit/display/emoji.css";
import "./styles.css";

/** Any ResolvedSlide will do; the player, the studio and the developer panel add marks to its blocks. */
export interface DrawnSlide extends Omit<ResolvedSlide, "children"> {
  readonly children: readonly (DrawnBlock | DrawnGroup)[];
}

export interface SlideOptions extends DrawOptions {
  /** px */
  readonly width: number;
  readonly className?: ClassName;
  readonly style?: Style;
  /** Drawn above the background and below the blocks. */
  readonly backgroundLayer?: () => Children;
  /** Shows that drawing is switched off. */
  readonly renderingDisabled?: boolean;
  /** The caller puts the ThemeStyle into the page itself. */
  readonly skipThemeCss?: boolean;
  /** Nothing on it reacts to the pointer. */
  readonly disableClick?: boolean;
  readonly absolute?: boolean;
  /** For developers: outlines every block. */
  readonly layerInspector?: boolean;
}

type Props = SlideOptions & { readonly slide: DrawnSlide };

/** A photo or video lies over the whole slide and hides its colour. A drawing often lets it show. */
function isCovered({ children, backgroundImage }: DrawnSlide): boolean {
  const cover = children.find(({ id }) => id === backgroundImage);
  if (cover?.kind !== "block" || (cover.opacity ?? 1) < 1) return false;
  return cover.type === "video" || (cover.type === "image" && !isVectorImage(cover.url));
}

/**
 * Nothing where the background can be seen through: that lies on paper, in the dark too. Below any other, paper would show
 * as a line where the slide ends between two pixels. A layer without a plain colour costs the browser a frame more.
 */
function groundColor(slide: DrawnSlide): string | undefined {
  const { color, gradient } = slideBackground(slide);
  const isSeeThrough = [color, gradient?.start, gradient?.stop].some((one) => one && one.a < 1);
  return isSeeThrough ? undefined : toCss(color ?? gradient?.start);
}

const baseFontSize = (width: number) => (width * BASE_FONT_SIZE) / REFERENCE_WIDTH;

const SlideContent: View<Props> = (props) => {
  const {
    slide,
    width,
    className,
    style,
    backgroundLayer,
    skipThemeCss,
    disableClick,
    absolute,
    layerInspector,
    ...options
  } = props;
  const scopeClass = useScopeClass(slide.theme, options.documentId);
  useSlideFonts(useMemo(() => slideFonts(slide), [slide]));
  const accentless = useMemo(() => accentlessIn(slide), [slide]);
  return (
    <div
      id={options.anchorIds ? `slide-${slide.id}` : undefined}
      className={classes(
        "slide",
        className,
        scopeClass,
        "theme-background",
        isCovered(slide) && "covered",
        disableClick && "disable-click",
        layerInspector && "use-layer-inspector",
      )}
      data-slide-index={slide.index}
      inert={disableClick}
      style={{
        width,
        position: absolute ? "absolute" : "relative",
        fontSize: baseFontSize(width),
        backgroundColor: groundColor(slide),
        ...backgroundsToCss(slide.backgroundColor, slide.backgroundGradient),
        ...style,
      }}
    >
      {!skipThemeCss && <ThemeStyle theme={slide.theme} scopeClass={scopeClass} />}
      {backgroundLayer?.()}
      <StackedChildren
        {...options}
        entities={slide.children}
        slideId={slide.id}
        slideWidth={width}
        theme={slide.theme}
        backgroundImage={slide.backgroundImage}
        slideBackground={slideBackground(slide)}
        accentless={accentless}
      />
      {slide.showSlideNumber && (
        <div className="slide-number" style={{ color: toCss(numberInk(slide)) }}>
          {/* A layout or a template's slide gets its number only in a presentation, a skipped one once it is shown. */}
          <div>{slide.index >= 0 ? slide.index + 1 : "##"}</div>
        </div>
      )}
    </div>
  );
};

/** The slide at its width. Text breaks as at 1920 px only there: other widths take SlidePreview. */
export const Slide: View<Props> = (props) => {
  const { slide, width, renderingDisabled, onError } = props;
  if (renderingDisabled) {
    return (
      <div className="slide" style={{ width }}>
        <div style={{ position: "absolute", margin: "20px" }}>{t("slide/rendering-disabled")}</div>
      </div>
    );
  }
  const fallback = (
    <div className="slide" style={{ width, fontSize: baseFontSize(width) }}>
      <BlockFallback>{t("slide/fallback")}</BlockFallback>
    </div>
  );
  return (
    <DrawBoundary subject={slide} fallback={fallback} onError={onError}>
      <SlideContent {...props} />
    </DrawBoundary>
  );
};

/*
 * Draws the design panel's body for the slide itself: style, background, recording and slide
 * number, then two tools that depend on flags. What it shows is read from the settled slide, while
 * the fill and the slide number are written to the target slides. No state is kept here: the
 * controls dispatch events, and the results come back through the subscriptions.
 */
import { t } from "app/editor/design-panel/texts";
import { BackgroundFillEditor } from "components/editor/block-options/fill-editor";
import { RecordButton } from "components/editor/block-options/recording";
import {
  BackgroundImagePreview,
  backgroundImageOf,
  editBackgroundImage,
  useSlideFill,
} from "components/editor/design-panel/background";
import { LayersList } from "components/editor/design-panel/layers";
import { CheckboxRow, LabelledRow, Row, Section } from "components/editor/inspector/views";
import { lazyView } from "components/frame/page/pieces";
import { Button } from "components/kit/controls/button/views";
import { SvgIcon } from "components/kit/icon/views";
import { StylePreview, StylesPopover } from "components/text/styles/views";
import type { ResolvedSlide } from "model/types";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

/** Only who makes the slide layouts needs it. */
const KeyLayoutTool = lazyView(
  () => import("components/editor/design-panel/key-layout-tool").then((module) => module.KeyLayoutTool),
  () => null,
);

/**
 * Goes with both adding and deleting the image, so the two events name the same origin.
 */
const CLICK = { source: "design-panel", via: "click" } as const;

const BackgroundImageRows: View<{ slide: ResolvedSlide }> = ({ slide }) => {
  // The block that is found decides between the rows for editing and the button for adding, not
  // the id on the slide. An id whose block is gone therefore offers adding again.
  const image = backgroundImageOf(slide);
  if (image) {
    return (
      <>
        <LabelledRow label={t("panel/background-image")} alignRight>
          <BackgroundImagePreview block={image} />
        </LabelledRow>
        <Row className="flex">
          <Button className="small" onClick={() => editBackgroundImage(image.id)}>
            {t("panel/edit")}
          </Button>
          <Button className="small" onClick={() => dispatch(["editor/delete-background-image", CLICK])}>
            {t("panel/remove")}
          </Button>
        </Row>
      </>
    );
  }
  // The visible text is just the word for adding, so the aria-label says what is added.
  return (
    <LabelledRow label={t("panel/background-image")} alignRight>
      <Button
        className="small has-icon"
        aria-label={t("panel/add-background-image")}
        onClick={() => dispatch(["media-picker/open", "add-background", CLICK])}
      >
        <SvgIcon name="plus-small" size="small" />
        {t("panel/add")}
      </Button>
    </LabelledRow>
  );
};

const BackgroundSection: View<{ slide: ResolvedSlide }> = ({ slide }) => {
  // Value, preview and change are spread into the editor as they are. The reset button calls the
  // same onChange without a fill, which means the style's background. Its arrow function is
  // needed: handed over directly, onChange would take the click event for a fill. The button shows
  // only while the slide has a colour or gradient; an image alone doesn't bring it up.
  const fill = useSlideFill(slide);
  return (
    <Section>
      <BackgroundFillEditor name="slide-background" {...fill} />
      {(slide.backgroundColor || slide.backgroundGradient) && (
        <Button className="full" testId="inspector-reset-background-btn" onClick={() => fill.onChange()}>
          {t("panel/reset-background")}
        </Button>
      )}
      <BackgroundImageRows slide={slide} />
    </Section>
  );
};

export const SlidePanel: View = () => {
  const slide = useSub("editor/settled-slide");
  // The slide number is set on these slides, while the checkbox shows the settled slide's own
  // setting. A slide without the setting counts as unchecked.
  const targets = useSub("design-panel/target-slides");
  const annotates = useSub("feature-flags/enabled", "key-layouts-annotator");
  // Stands below the subscriptions because hooks must run in the same order on every draw, with or
  // without a slide.
  if (!slide) return null;
  return (
    <>
      <Section title={t("panel/presentation-style")}>
        <StylesPopover
          name="design-panel/styles"
          offset={6}
          trigger={
            <Button className="select full style-select" testId="inspector-presentation-styles">
              <StylePreview style={slide.theme} />
              <span className="select-label">{slide.theme.name}</span>
              <SvgIcon name="arrow-down-small" />
            </Button>
          }
        />
      </Section>
      <BackgroundSection slide={slide} />
      <Section title={t("panel/recording")}>
        <RecordButton />
      </Section>
      <Section>
        <CheckboxRow
          label={t("panel/slide-number")}
          checked={slide.showSlideNumber ?? false}
          onChange={(shown) => dispatch(["slides/set-number-shown", shown, targets])}
        />
      </Section>
      {annotates && <KeyLayoutTool slide={slide} />}
      <LayersList />
    </>
  );
};

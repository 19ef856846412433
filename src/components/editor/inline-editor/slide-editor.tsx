/*
 * Draws the bar for the slide itself, with its style, background colour and background image. The
 * slide comes from the store, and the image found on it decides between a menu for that image and
 * a button to add one. Colour changes go through useSlideFill, the image actions mostly through
 * events. The bar uses the same container as the selection's, but its target is "slide" and it
 * takes no holding handlers.
 */
import { t } from "app/editor/design-panel/texts";
import {
  BackgroundImagePreview,
  backgroundImageOf,
  editBackgroundImage,
  useSlideFill,
} from "components/editor/design-panel/background";
import { InlineEditorContainer } from "components/editor/inline-editor/container";
import { ColorButton } from "components/editor/inline-editor/pieces";
import { inlineEditorPosition } from "components/editor/inline-editor/positioning";
import { ToolbarButton } from "components/kit/controls/toolbar/views";
import { SvgIcon } from "components/kit/icon/views";
import { Item, NamedPopover } from "components/kit/overlays/popover/views";
import { StylePreview, StylesPopover } from "components/text/styles/views";
import type { ResolvedBlock, ResolvedSlide } from "model/types";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

/**
 * `source` also goes to the container, so the design panel's button reports the same origin as
 * these events.
 */
const CLICK = { source: "slide-inline-editor", via: "click" } as const;

/**
 * The picker hands over a bare colour, while the slide's fill handlers take an object, so both
 * callbacks wrap it. Preview and change stay apart, so a colour can be shown before it is chosen.
 */
const SlideBackgroundButton: View<{ slide: ResolvedSlide }> = ({ slide }) => {
  const { value, onPreview, onChange } = useSlideFill(slide);
  return (
    <ColorButton
      id="slide-background-inline"
      label={t("panel/background")}
      testId="inline-editor-background-options-btn"
      offsetX={-7}
      offsetY={12}
      {...value}
      onPreview={(color) => onPreview({ color })}
      onChange={(color) => onChange({ color })}
    />
  );
};

/**
 * Only editing passes the image's id. The other three events name no image, so their handlers work
 * from the slide's state.
 */
const BackgroundImageMenu: View<{ image: ResolvedBlock }> = ({ image }) => {
  // Each row is action, icon and click handler. The action also makes the key, the test id and the
  // text id: "detach" becomes `panel/detach`. `as const` keeps the actions as literals, so the
  // text ids can be checked by type.
  const items = [
    ["edit", "options-settings", () => editBackgroundImage(image.id)],
    ["replace", "replace", () => dispatch(["media-picker/open", "replace-background", CLICK])],
    ["detach", "bg-image-detach", () => dispatch(["editor/unset-background-image", CLICK])],
    ["remove", "bg-image-remove", () => dispatch(["editor/delete-background-image", CLICK])],
  ] as const;
  return (
    <NamedPopover
      name="background-image"
      offsetY={12}
      closeOnClick
      trigger={
        <ToolbarButton testId="inline-editor-background-image">
          {t("panel/image")}
          <BackgroundImagePreview block={image} testId="inline-editor-background-image-preview" />
        </ToolbarButton>
      }
      content={items.map(([action, icon, onClick]) => (
        <Item
          key={action}
          className={[action === "remove" && "background-image action-delete"]}
          testId={`inline-editor-background-image-${action}`}
          icon={<SvgIcon name={icon} />}
          title={t(`panel/${action}`)}
          onClick={onClick}
        />
      ))}
    />
  );
};

/**
 * Has the same test id as the menu's button, as only one of the two is drawn at a time. It looks
 * selected while the media picker is open, whatever opened the picker.
 */
const AddBackgroundImageButton: View = () => (
  <ToolbarButton
    testId="inline-editor-background-image"
    className={[useSub("modal/open", "media-picker") && "selected"]}
    onClick={() => dispatch(["media-picker/open", "add-background", CLICK])}
  >
    {t("panel/image")}
    <SvgIcon name="bg-image-empty" />
  </ToolbarButton>
);

/** The bar under the slide. It steps back while the layout ideas are open. */
export const SlideEditor: View = () => {
  const slide = useSub("editor/settled-slide");
  // Read before the early return below, since hooks must run in the same order on each render.
  const hidden = useSub("popover/open-name") === "suggestions";
  // No bar until the store has a slide to show.
  if (!slide) return null;
  const image = backgroundImageOf(slide);
  // Hiding is done by class name, not by leaving the bar out, so it stays mounted and keeps its
  // measured size and the state of its controls. The key on the background button does the
  // opposite for another slide: it starts afresh, so nothing from the last slide's picker is
  // carried over.
  return (
    <InlineEditorContainer
      position={(viewport) => inlineEditorPosition("slide", viewport)}
      label={t("panel/slide-bar")}
      source={CLICK.source}
      className={hidden ? "slide-editor hidden" : "slide-editor"}
      testId="slide-inline-editor"
    >
      <StylesPopover
        trigger={
          <ToolbarButton testId="inline-editor-presentation-styles">
            {t("panel/style")}
            <StylePreview style={slide.theme} />
          </ToolbarButton>
        }
      />
      <SlideBackgroundButton key={slide.id} slide={slide} />
      {image ? <BackgroundImageMenu image={image} /> : <AddBackgroundImageButton />}
    </InlineEditorContainer>
  );
};

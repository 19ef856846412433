/*
 * Text fields for a block's link and for the address of an embed, plus a zoom slider for embeds.
 * Both fields share one frame, which holds the typing as a draft, commits it on blur and keeps a
 * refused text in view with advice. What counts as valid is up to the `onCommit` each section
 * passes in: it either writes the edit and returns true, or returns false and writes nothing.
 */
import type { SelectionContext } from "app/editor/design-panel/core";
import { t } from "app/editor/design-panel/texts";
import { editsOf, valuesOf } from "components/editor/block-options/selection";
import { useSlideLinkLabel } from "components/editor/block-options/slide-link-label";
import { SliderRow } from "components/editor/block-options/sliders";
import { Section } from "components/editor/inspector/views";
import { IconButton } from "components/kit/controls/button/views";
import { useDraft } from "components/kit/controls/input/draft";
import { SvgIcon } from "components/kit/icon/views";
import { linkText, readLink, toBlockLink } from "model/links";
import { limits } from "model/presets";
import type { BlockLink, SlideId } from "model/types";
import { useId, useState } from "react";
import { readSub } from "store/subs";
import type { View } from "views";

interface LinkInputProps {
  /**
   * An empty text reaches this as well, when a link is removed, and returning false for it would
   * show the advice.
   */
  readonly value: string;
  /** Of a changed text only, trimmed; false: it leads nowhere. */
  readonly onCommit: (text: string) => boolean;
  readonly placeholder: string;
  /** What to type in place of a refused text. */
  readonly advice: string;
}

const LinkSectionFrame: View<LinkInputProps> = ({ value, onCommit, placeholder, advice }) => {
  const { draft, hold, settle, discard } = useDraft<string>();
  const [refused, setRefused] = useState<string>();
  const adviceId = useId();
  // What is being typed comes first, then a text that was refused, then the stored value. A
  // refused text therefore stays in the field to be corrected.
  const text = draft ?? refused ?? value;
  // A text that equals the stored value once trimmed counts as accepted without an edit, which
  // also clears an earlier refusal. A refused text is kept as typed, spaces included.
  const commit = (typed: string) => setRefused(typed.trim() === value || onCommit(typed.trim()) ? undefined : typed);
  return (
    <Section title={t("panel/link")}>
      <div className="field panel-link-input-wrapper">
        <SvgIcon name="link" />
        <input
          className="input small panel-link-input"
          data-test-id="image-panel-input"
          aria-label={t("panel/link")}
          aria-invalid={refused !== undefined}
          aria-describedby={refused === undefined ? undefined : adviceId}
          autoComplete="off"
          spellCheck={false}
          placeholder={placeholder}
          value={text}
          onChange={({ target: { value: typed } }) => hold(typed, () => commit(typed))}
          onBlur={settle}
          onKeyDown={(event) => {
            // While an input method is composing, Enter and Escape belong to it and must not
            // commit or discard.
            if (event.nativeEvent.isComposing || (event.key !== "Enter" && event.key !== "Escape")) return;
            // Enter and Escape both end in the blur below, which settles the draft. Escape has to
            // discard first, or the blur would commit what it was meant to drop.
            if (event.key === "Escape") {
              discard();
              setRefused(undefined);
            }
            event.preventDefault();
            event.currentTarget.blur();
          }}
        />
        {text.trim() !== "" && (
          <IconButton
            name="close-small"
            className="small panel-link-input-clean"
            iconClassName="panel-link-input-clean-icon"
            aria-label={t("panel/clear-link")}
            onMouseDown={(event) => event.preventDefault()}
            onClick={() => {
              // The pending draft goes first, so that it cannot be committed later over the
              // cleared link. Preventing the default on mouse down keeps the focus in the field;
              // otherwise its blur would commit the typed text before this click arrives.
              discard();
              commit("");
            }}
          />
        )}
      </div>
      {refused !== undefined && (
        <p id={adviceId} role="alert" className="field-hint error">
          {advice}
        </p>
      )}
    </Section>
  );
};

function typedLink(text: string): BlockLink | undefined {
  // "12", "#12" and "# 12" all count as slide numbers, while "12a" is read as an ordinary link.
  const number = /^#?\s*(\d+)$/.exec(text)?.[1];
  if (number === undefined) return toBlockLink(text);
  // Matches the number in the slide's info, not its place in the list. If no slide has it, the
  // result is undefined and the text is refused; it is not tried as an address instead.
  const slideId = readSub("document/slide-ids").find((id) => readSub("slides/info", id).number === Number(number));
  return slideId === undefined ? undefined : { slideId };
}

const BlockLinkInput: View<SelectionContext & { value: string }> = ({ value, ...context }) => (
  <LinkSectionFrame
    value={value}
    placeholder={t("panel/link-placeholder")}
    advice={t("panel/link-refused")}
    onCommit={(text) => {
      // Only a non-empty text can be refused. An empty one always goes on to the edit.
      const link = typedLink(text);
      if (text && !link) return false;
      editsOf(context).set({ link }, "input");
      return true;
    }}
  />
);

/**
 * A component of its own, so that the label hook runs only for a link to a slide and `LinkSection`
 * need not call it conditionally.
 */
const SlideLinkInput: View<SelectionContext & { slideId: SlideId }> = ({ slideId, ...context }) => (
  <BlockLinkInput {...context} value={useSlideLinkLabel(slideId)} />
);

export const LinkSection: View<SelectionContext> = (context) => {
  const { link } = valuesOf(context).first;
  // The first block decides which input is shown. As the two are different components, React
  // mounts a new one when the kind of link changes, and draft and refusal start afresh.
  if (link?.slideId) return <SlideLinkInput {...context} slideId={link.slideId} />;
  return <BlockLinkInput {...context} value={linkText(link)} />;
};

export const EmbedAddressSection: View<SelectionContext> = (context) => (
  <LinkSectionFrame
    value={valuesOf(context).first.url ?? ""}
    placeholder={t("panel/embed-placeholder")}
    advice={t("panel/embed-refused")}
    onCommit={(text) => {
      // Only links of the kind "url" are accepted here, so a text read as any other kind is
      // refused. An empty text is accepted and stores an empty address, not undefined.
      const link = readLink(text);
      if (text && link?.kind !== "url") return false;
      editsOf(context).set({ url: link?.href ?? "" }, "input");
      return true;
    }}
  />
);

export const EmbedZoomSection: View<SelectionContext> = (context) => {
  const zoom = valuesOf(context).common("zoom");
  // The limits and the stored zoom are factors, whereas the slider works in percent: a zoom of 1.5
  // is shown as 150, and moving to 80 stores 0.8. A missing common zoom is passed on as it is, not
  // multiplied into NaN.
  const { min, max, step } = limits.embedZoom;
  return (
    <Section title={t("panel/zoom")}>
      <SliderRow
        name={t("panel/zoom")}
        min={min * 100}
        max={max * 100}
        step={step * 100}
        value={zoom && zoom * 100}
        format={(percent) => `${Math.round(percent)} %`}
        {...editsOf(context).number((percent) => ({ zoom: percent / 100 }))}
      />
    </Section>
  );
};

/*
 * Edits the colours and fonts of a style as a whole: picking a new value replaces the old one
 * wherever it is used. One shared layout serves both a single style and the overview of all
 * styles; the two differ in the lists they pass and the events they dispatch. The colour row keeps
 * a snapshot while its picker is open, so that a series of picks counts as one replacement of the
 * original colour. Background and bullet colour are set directly, without that snapshot.
 */
import type { Recoloring, StyleEditorState, Used } from "app/text/styles/core";
import { t as styleText } from "app/text/styles/texts";
import { BackgroundFillEditor } from "components/editor/block-options/fill-editor";
import {
  ColorPicker,
  type ColorSource,
  LabelledColorPicker,
  type PickedColor,
} from "components/editor/color-picker/views";
import { Row, Section, SectionTitle } from "components/editor/inspector/views";
import { usePickerOptions } from "components/editor/theme-panel/pickers";
import { t } from "components/editor/theme-panel/texts";
import { SvgIcon } from "components/kit/icon/views";
import { Tooltip } from "components/kit/overlays/popover/views";
import { FontPicker } from "components/slides/font-picker/views";
import { type SlideBackground, slideBackground } from "model/theme/core";
import type { Color, FontFamilyName, ResolvedTheme } from "model/types";
import { useState } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

const Title: View<{ subject: "colors" | "fonts" }> = ({ subject }) => (
  <SectionTitle title={t(`panel/${subject}`)}>
    <Tooltip label={t(`panel/${subject}-info`)} placement="top" maxWidth={240}>
      <SvgIcon name="info" className="grey" aria-label={t(`panel/${subject}-info`)} />
    </Tooltip>
  </SectionTitle>
);

interface PaletteProps {
  /** Start of the pickers' names. */
  readonly name: string;
  /**
   * The styles that the listed colours were taken from; the colour row sends them along as the
   * starting point of a replacement.
   */
  readonly styles: StyleEditorState["styles"];
  /**
   * A colour comes with the places that use it, which become the picker's title. With no places
   * there is no title.
   */
  readonly colors: readonly Used<Color>[];
  readonly fonts: readonly Used<FontFamilyName>[];
  /**
   * Runs for previews and final choices alike; source is handed on from the picker.
   */
  readonly onColor: (edit: Recoloring, source: ColorSource) => void;
  readonly onFont: (old: FontFamilyName, value: FontFamilyName) => void;
}

/** While a picker is open the row keeps the colours that it had, also where two of them have become one. */
const ColorRow: View<Omit<PaletteProps, "fonts" | "onFont">> = ({ name, styles, colors, onColor }) => {
  // The picker options are part of the snapshot too, so the colours on offer stay put during a
  // series of picks.
  const now = { styles, colors, options: usePickerOptions() };
  const openName = useSub("popover/open-name");
  // Unset until the first pick. It then holds what the row showed at that moment, with the
  // picker's id and the colour last chosen in it.
  const [held, hold] = useState<typeof now & { readonly id: string; readonly chosen: Color }>();
  // Drops the snapshot once another picker or none is open. Setting state during render makes
  // React render again at once, and the condition is then false, so this does not loop. The prefix
  // must match the name under which the picker opens its popover.
  if (held && openName !== `color-picker:${held.id}`) hold(undefined);
  const shown = held ?? now;
  return (
    <Row className="theme-colors">
      {[...shown.colors.entries()].map(([index, { value: old, places }]) => {
        // The position serves as identity, because the value changes with each pick. The snapshot
        // keeps the positions steady.
        const id = `color-${name}-${index}`;
        // Spreading shown keeps the first snapshot through later picks. Going from red to blue to
        // green sends red to blue, then red to green, both with the same since. Starting from the
        // current styles, the second pick would also recolour places that were blue before.
        function choose(value: Color, source: ColorSource): void {
          hold({ ...shown, id, chosen: value });
          onColor({ old, value, since: shown.styles }, source);
        }
        return (
          <ColorPicker
            key={index}
            id={id}
            title={places.join(", ") || undefined}
            color={held?.id === id ? held.chosen : old}
            {...shown.options}
            onPreview={choose}
            onChange={choose}
          />
        );
      })}
    </Row>
  );
};

const Palettes: View<PaletteProps> = ({ fonts, onFont, ...row }) => {
  // The prefix keeps the picker names of the single style and the overview apart, and the snapshot
  // depends on those names.
  const { name } = row;
  return (
    <>
      <Section>
        <Title subject="colors" />
        <ColorRow {...row} />
      </Section>
      <Section className="theme-fonts">
        <Title subject="fonts" />
        {[...fonts.entries()].map(([index, { value, places }]) => (
          <Row key={index}>
            <Tooltip label={places.join(", ")} placement="left" maxWidth={240}>
              <div className="theme-fonts-item">
                <FontPicker
                  name={`font-picker/${name}-${index}`}
                  className="big"
                  placement="right"
                  value={value}
                  onChange={(family) => onFont(value, family)}
                />
              </div>
            </Tooltip>
          </Row>
        ))}
      </Section>
    </>
  );
};

/**
 * A gradient takes precedence; the colour is sent when there is none. Each call sets one of the
 * two properties.
 */
function setBackground({ color, gradient }: SlideBackground, source: ColorSource): void {
  if (gradient) dispatch(["style-editor/set-property", "backgroundGradient", gradient, source]);
  else dispatch(["style-editor/set-property", "backgroundColor", color, source]);
}

/**
 * The picker says "auto" where the style stores "currentColor". The value passed to the picker
 * below is mapped the other way, and both mappings must agree.
 */
function setBulletColor(color: PickedColor, source: ColorSource): void {
  dispatch(["style-editor/set-style-attribute", "bullet", "color", color === "auto" ? "currentColor" : color, source]);
}

/**
 * Passes source on with a colour change, which the overview's handler leaves out.
 */
export const ThemePalettes: View<{ state: StyleEditorState; theme: ResolvedTheme }> = ({ state, theme }) => (
  <>
    <Palettes
      name="palette"
      styles={state.styles}
      colors={state.colors}
      fonts={state.fonts}
      onColor={(edit, source) => dispatch(["style-editor/replace-theme-color", { ...edit, source }])}
      onFont={(old, value) => dispatch(["style-editor/replace-theme-font", old, value])}
    />
    <Section>
      <BackgroundFillEditor
        name="style-background"
        value={slideBackground({ theme })}
        {...usePickerOptions()}
        onPreview={setBackground}
        onChange={setBackground}
      />
      <LabelledColorPicker<PickedColor>
        id="bullet-color"
        label={styleText("place/bullet")}
        allowAuto
        color={theme.bullet.color === "currentColor" ? "auto" : theme.bullet.color}
        {...usePickerOptions()}
        onPreview={setBulletColor}
        onChange={setBulletColor}
      />
    </Section>
  </>
);

/** The colours and fonts of all styles at once. */
export const OverviewPalettes: View<{ state: StyleEditorState }> = ({ state }) => (
  <Palettes
    name="palette-all"
    styles={state.styles}
    colors={state.allColors.map((value) => ({ value, places: [] }))}
    fonts={state.allFonts.map((value) => ({ value, places: [] }))}
    onColor={(edit) => dispatch(["style-editor/replace-color-everywhere", edit])}
    onFont={(old, value) => dispatch(["style-editor/replace-font-everywhere", old, value])}
  />
);

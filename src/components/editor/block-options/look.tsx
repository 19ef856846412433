/*
 * Shows and edits the opacity and shadow of the selected blocks. Each control reduces the blocks
 * in the context to one value with commonValue and sends changes back through the handlers of
 * editsOf, so nothing is kept here between renders. The shadow controls can also be rendered
 * without their titled section.
 */
import type { SelectionContext } from "app/editor/design-panel/core";
import { t } from "app/editor/design-panel/texts";
import { commonValue } from "app/editor/operations/attributes";
import { editsOf } from "components/editor/block-options/selection";
import { PercentRow } from "components/editor/block-options/sliders";
import { RadioGroup, Section } from "components/editor/inspector/views";
import { defaultShadow } from "model/presets";
import type { ResolvedBlock, ShadowPreset } from "model/types";
import type { View } from "views";

/**
 * A block with no opacity of its own counts as 1, so it agrees with a block explicitly set to 1.
 */
export const OpacitySection: View<SelectionContext> = (context) => (
  <Section title={t("panel/opacity")}>
    <PercentRow
      name={t("panel/opacity")}
      className="opacity-slider-row"
      fieldClassName="opacity-inspector-input"
      value={commonValue(context.blocks, ({ opacity = 1 }) => opacity)}
      {...editsOf(context).number((opacity) => ({ opacity }))}
    />
  </Section>
);

type ShadowChoice = ShadowPreset | "none";
const SHADOWS: readonly ShadowChoice[] = ["none", "small", "medium", "large"];

/**
 * The enabled flag decides, not the preset: { enabled: false, preset: "small" } still reads as
 * "none".
 */
export const shadowOf = ({ shadow }: ResolvedBlock): ShadowChoice => (shadow?.enabled ? shadow.preset : "none");

/**
 * The opacity row appears as soon as one selected block has an enabled shadow. Blocks with no
 * shadow object then count with the opacity of defaultShadow. The slider gets its id only in the
 * design panel, so options shown from another source do not repeat it.
 */
export const ShadowOptions: View<SelectionContext> = (context) => {
  const { blocks } = context;
  const edits = editsOf(context);
  return (
    <>
      <RadioGroup
        className="shadow-options"
        aria-label={t("panel/shadow")}
        options={SHADOWS}
        value={commonValue(blocks, shadowOf)}
        onChange={(preset) => edits.set({ shadow: preset === "none" ? { enabled: false } : { enabled: true, preset } })}
        name={(preset) => t(`panel/shadow-${preset}`)}
        item={(preset) => <i className={`shadow-preview ${preset}`} />}
        itemClassName="shadow-options-select-button"
        testIdPrefix="inline-editor-shadow-btn"
      />
      {blocks.some(({ shadow }) => shadow?.enabled) && (
        <PercentRow
          id={context.source === "design-panel" ? "shadow-opacity-slider" : undefined}
          name={t("panel/shadow-opacity")}
          value={commonValue(blocks, ({ shadow = defaultShadow }) => shadow.opacity)}
          {...edits.number((opacity) => ({ shadow: { opacity } }))}
        />
      )}
    </>
  );
};

export const ShadowSection: View<SelectionContext> = (context) => (
  <Section title={t("panel/shadow")}>
    <ShadowOptions {...context} />
  </Section>
);

/*
 * Lets a person choose how the values of a chart are written. FormatControl names the present kind
 * on a button and opens Fields in a popover. Fields reads the format from the chart and keeps no
 * copy: each choice goes out through onChange as changed attributes, and shows when the chart
 * comes back with them. The kind decides which rows there are.
 */
import { withFormat, withKind, withLocale } from "app/data/chart/series";
import { t } from "app/data/chart/texts";
import { LabelledRow } from "components/editor/inspector/views";
import { Button } from "components/kit/controls/button/views";
import { Select } from "components/kit/controls/list/views";
import { SvgIcon } from "components/kit/icon/views";
import { NamedPopover } from "components/kit/overlays/popover/views";
import type { ChartAttributes } from "model/chart/core";
import { valueFormat, valueFormatter } from "model/chart/format";
import type { ChartBlock, ValueFormat } from "model/types";
import type { View } from "views";

/**
 * With "none", the rows for decimals, style and locale are left out, as there is nothing for them
 * to shape.
 */
const KINDS = ["number", "currency", "percentage", "none"] as const;
const STYLES = ["with-thousand-sep", "without-thousand-sep", "short-form"] as const;
/**
 * The sample 0.1234 in the labels has as many decimals as the largest option, so that each option
 * can show a different figure.
 */
const DECIMALS = [0, 1, 2, 3, 4];
const CURRENCIES = "USD EUR GBP JPY CHF CAD AUD CNY INR BRL MXN SEK NOK DKK PLN KRW".split(" ");
/**
 * "en-US" has to stay in this list, since it is what the field shows for a chart whose locale
 * isn't here.
 */
const LOCALES = "en-US en-GB en-IN de-DE de-CH fr-FR es-ES it-IT nl-NL pt-BR sv-SE pl-PL ja-JP zh-CN".split(" ");

/**
 * The standard display puts the language first, as in "English (United Kingdom)" instead of
 * "British English". The names are in English whichever locale is chosen.
 */
const languages = new Intl.DisplayNames("en", { type: "language", languageDisplay: "standard" });

/**
 * One Option type binds the list, the selected entry and the handler together, so a caller gets
 * back exactly what it offered. The name serves twice, for the text of the label and for the name
 * of the select.
 */
function Field<Option>(props: {
  name: "kind" | "decimals" | "style" | "currency" | "multiplier" | "locale";
  testId?: string;
  options: readonly Option[];
  selected: Option;
  label?: (option: Option) => string;
  onChange: (option: Option) => void;
}) {
  const { name, testId, ...select } = props;
  return (
    <LabelledRow label={t(`workbench/${name}`)}>
      <Select
        {...select}
        name={`chart-data/${name}`}
        nested
        align="right"
        maxHeight={240}
        triggerClassName="small"
        triggerTestId={testId}
      />
    </LabelledRow>
  );
}

/**
 * The handler gets just the attributes that change, not a whole chart.
 */
interface FormatProps {
  readonly chart: ChartBlock;
  readonly onChange: (changes: Partial<ChartAttributes>) => void;
}

const Fields: View<FormatProps> = ({ chart, onChange }) => {
  // These defaults stand in for what the format leaves out. A missing style has none, so no style
  // is then shown as selected.
  const {
    kind = "number",
    decimals = 0,
    style,
    multiplier = 1,
    currencyCode = "USD",
    locale = "en-US",
  } = valueFormat(chart.formats);
  // For changes within the present kind. Kind and locale have their own functions, withKind and
  // withLocale.
  const set = (changes: ValueFormat) => onChange(withFormat(chart, changes));
  // Samples are written as plain numbers in the chosen locale, without the currency or percentage
  // of the chart, so that a label shows nothing but the setting it stands for.
  const example = (format: ValueFormat, value: number) => valueFormatter({ kind: "number", locale, ...format })(value);
  // The labels of the multiplier tell what to type for one and the same value: 0.5 / 1 is 0.5, and
  // 0.5 / 0.01 is 50.
  return (
    <div className="value-format">
      <Field
        name="kind"
        testId="column-type-btn"
        options={KINDS}
        selected={kind}
        label={(one) => t(`workbench/kind-${one}`)}
        onChange={(one) => onChange(withKind(chart, one))}
      />
      {kind === "currency" && (
        <Field
          name="currency"
          options={CURRENCIES}
          selected={currencyCode}
          onChange={(code) => set({ currencyCode: code })}
        />
      )}
      {kind === "percentage" && (
        <Field
          name="multiplier"
          options={[1, 0.01]}
          selected={multiplier}
          label={(factor) => t("workbench/multiplier-example", { typed: 0.5 / factor })}
          onChange={(factor) => set({ multiplier: factor })}
        />
      )}
      {kind !== "none" && (
        <>
          <Field
            name="decimals"
            testId="num-decimals-btn"
            options={DECIMALS}
            selected={decimals}
            label={(count) => example({ decimals: count }, 0.1234)}
            onChange={(count) => set({ decimals: count })}
          />
          <Field
            name="style"
            testId="format-type-btn"
            options={STYLES}
            selected={style}
            label={(one) => example({ style: one }, 1000)}
            onChange={(one) => set({ style: one })}
          />
          <Field
            name="locale"
            testId="locale-btn"
            options={LOCALES}
            selected={LOCALES.find((one) => one === locale) ?? "en-US"}
            label={(code) => languages.of(code) ?? code}
            onChange={(code) => onChange(withLocale(chart, code))}
          />
        </>
      )}
    </div>
  );
};

/** How the values of a chart are written. */
export const FormatControl: View<FormatProps> = (props) => (
  <NamedPopover
    name="chart-data/format"
    align="right"
    width={300}
    content={<Fields {...props} />}
    trigger={
      <Button className="full select" testId="data-workbench--format">
        {t("workbench/format", { column_type: t(`workbench/kind-${valueFormat(props.chart.formats).kind ?? "none"}`) })}
        <SvgIcon name="arrow-down-small" />
      </Button>
    }
  />
);

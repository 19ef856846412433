/*
 * Holds the controls of the brand generator: a web address to look up, then font, colours and logo
 * once a brand and a look exist. Only the typed address is kept here; brand, look and progress
 * live in "template-generator/state". Each control dispatches an event and shows the result when
 * the store changes. On mount the earlier results are cleared and the person's own domain is
 * searched.
 */
import { isPublicEmailDomain } from "api/rules/workspace";
import type { GeneratorBrand, GeneratorLook } from "app/templates/generator/core";
import { ColorPicker } from "components/editor/color-picker/picker";
import { ColorSwatch } from "components/editor/color-picker/swatch";
import { IconButton } from "components/kit/controls/button/views";
import { FileInputButton } from "components/kit/controls/file-input/views";
import { Spinner } from "components/kit/display/spinner/views";
import { SvgIcon } from "components/kit/icon/views";
import { Tooltip } from "components/kit/overlays/popover/views";
import { FontPicker } from "components/slides/font-picker/views";
import { t } from "components/templates/generator/texts";
import { toHex } from "lib/color";
import { isEqual } from "lib/equal";
import { acceptedMimeTypes } from "lib/media";
import { domain } from "lib/text/email";
import { useEffect, useRef, useState } from "react";
import { dispatch } from "store/events";
import { readSub } from "store/subs";
import { useSub } from "store/views";
import type { View } from "views";

const EXAMPLES = ["harbour.example", "nightschool.example", "kiln.example", "fernway.example", "vesper.example"];
const HINT_DELAY_MS = 300;

/**
 * Takes only the fields that change, so that each control can leave the others' choices alone.
 */
const change = (look: Partial<GeneratorLook>) => dispatch(["template-generator/change", look]);

/**
 * The part of the person's email that may name their company. An address at a public mail provider
 * says nothing about a brand, so it gives an empty string. The user is read once, without
 * subscribing, so a later change doesn't overwrite what was typed.
 */
function ownDomain(): string {
  const own = domain(readSub("user/current")?.email ?? "");
  return isPublicEmailDomain(own) ? "" : own;
}

const Colors: View<{ brand: GeneratorBrand; look: GeneratorLook }> = ({ brand, look }) => {
  // True when the look's colour matches none of the brand's. The picker's swatch then shows that
  // colour as selected; otherwise it is left without a colour.
  const isOwn = !brand.colors.some(({ color }) => isEqual(color, look.color));
  const other = t("generator/other-color");
  // toReversed returns a copy, which leaves the store's array as it is. The key joins type and
  // colour, since two types may share one colour. A swatch whose colour has no hex form is
  // labelled with its type.
  return (
    <div className="template-generator-colors">
      {brand.colors.toReversed().map(({ type, color }) => (
        <ColorSwatch
          key={type + toHex(color)}
          color={color}
          className={[isEqual(color, look.color) && "selected"]}
          aria-label={t("generator/color", { color: toHex(color) ?? type })}
          aria-pressed={isEqual(color, look.color)}
          onClick={() => change({ color })}
        />
      ))}
      <ColorPicker
        id="template-generator"
        title={other}
        color={look.color}
        ranges={[]}
        showEditStyles={false}
        trigger={
          <ColorSwatch color={isOwn ? look.color : undefined} className={[isOwn && "selected"]} aria-label={other} />
        }
        // A slide's background has nothing behind it.
        onChange={(color) => change({ color: { ...color, a: 1 } })}
      />
    </div>
  );
};

export const GeneratorControls: View = () => {
  const { searching, uploading, brand, look } = useSub("template-generator/state");
  // The function itself is passed, so React calls it for the first render only.
  const [text, setText] = useState(ownDomain);
  const input = useRef<HTMLInputElement>(null);
  // Clearing comes first, so that it can't wipe what the search finds. The search is dispatched
  // for an empty domain as well.
  useEffect(() => {
    dispatch(["template-generator/update", { miss: undefined, brand: undefined, look: undefined }]);
    dispatch(["template-generator/search", ownDomain(), { source: "initial" }]);
  }, []);
  // The field is disabled during a search and loses the focus, so it gets it back when the search
  // ends. `void` keeps the effect from returning `true`, which React would take for a cleanup
  // function.
  useEffect(() => void (searching || input.current?.focus()), [searching]);

  // Steps through the examples in a circle. Text that isn't among them has index -1, so the first
  // example is next; after the last, (4 + 1) % 5 is 0 again. The search gets `next` directly,
  // because `text` keeps its old value until the next render.
  function tryExample(): void {
    const next = EXAMPLES[(EXAMPLES.indexOf(text) + 1) % EXAMPLES.length] ?? "";
    setText(next);
    dispatch(["template-generator/search", next, { via: "click", source: "magic-button" }]);
  }

  // Font, colours and logo need both a brand and a look. Choosing a font that isn't custom sets
  // `family` to undefined, which clears the one left by an earlier custom font. An empty file
  // choice is ignored.
  return (
    <div className="template-generator-controls">
      <Tooltip label={t("generator/domain-hint")} delay={HINT_DELAY_MS}>
        <div className="field">
          {searching ? <Spinner /> : <SvgIcon name="search" size="small" />}
          <input
            ref={input}
            className="input"
            aria-label={t("generator/domain")}
            placeholder={t("generator/domain")}
            autoComplete="off"
            spellCheck={false}
            disabled={searching}
            value={text}
            onChange={(event) => setText(event.target.value)}
            onKeyDown={({ key }) =>
              key === "Enter" && dispatch(["template-generator/search", text, { via: "keyboard" }])
            }
          />
        </div>
      </Tooltip>
      {brand && look && (
        <>
          <FontPicker
            value={look.font}
            className="template-generator-font"
            onChange={(font, family) => change({ font, family: family.type === "custom" ? family : undefined })}
          />
          <Colors brand={brand} look={look} />
          <FileInputButton
            className="has-icon"
            accept={acceptedMimeTypes.image.join()}
            inputTestId="template-generator-logo"
            aria-busy={uploading}
            onFiles={([file]) => file && dispatch(["template-generator/upload-logo", file])}
          >
            <img className="template-generator-logo" src={look.logoUrl} alt="" />
            {t("generator/logo")}
          </FileInputButton>
        </>
      )}
      <Tooltip label={t("generator/example")}>
        <IconButton name="tidy-new" aria-label={t("generator/example")} onClick={tryExample} />
      </Tooltip>
    </div>
  );
};

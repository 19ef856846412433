/*
 * Offers default, uploaded and web fonts in a searchable select, with each name drawn in its own
 * typeface. The current value is looked up in the store, and a name not found there can become a
 * makeshift family, so that there is still something to show as selected. A choice goes to the
 * caller as a name and a family through `onChange`; the picker keeps no selection itself.
 */
import type { PopoverName } from "app/frame/popover/core";
import { t } from "app/services/l10n";
import { defaultFonts, resolveFontChoice, webFontCatalogue } from "app/slides/fonts/core";
import { Button } from "components/kit/controls/button/views";
import { SearchableSelect } from "components/kit/controls/list/views";
import { SvgIcon } from "components/kit/icon/views";
import { useSlideFonts } from "components/slides/font-picker/use-slide-fonts";
import { fontCssName } from "model/text-style";
import { fontFamilyCss } from "model/theme/core";
import type { FontFamily, FontFamilyName } from "model/types";
import { useMemo } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

export { useSlideFonts };

/**
 * Shared by the popover and its virtual list, which have to agree.
 */
const WIDTH = 246;

const FontItem: View<{ family: FontFamily }> = ({ family }) => {
  // A new array on each render does no harm: the hook compares the font descriptors joined as
  // text, not the list itself.
  useSlideFonts([family]);
  return (
    <div className="font-item truncate" style={{ fontFamily: fontFamilyCss(fontCssName(family)) }}>
      {family.fontFamily}
    </div>
  );
};

/** An imported text can name a font that isn't here: its name says what to upload. An uploaded one that is gone has none. */
function missingFamily(name: FontFamilyName): FontFamily | undefined {
  // "Lobster", for example, gives a family with that text as id and name and with no variants,
  // while "font-12" gives nothing.
  const fontFamily = String(name);
  return fontFamily && !fontFamily.startsWith("font-")
    ? { id: fontFamily, type: "google", fontFamily, variants: [] }
    : undefined;
}

const UploadButton: View = () => (
  <Button
    className="small full has-icon font-picker-upload"
    testId="inspector-upload-font-btn"
    title={t("font-picker/upload-hint")}
    onClick={() => {
      dispatch(["popover/close"]);
      dispatch(["modal/open", "font-upload"]);
    }}
  >
    <SvgIcon name="upload-small" />
    {t("font-picker/upload")}
  </Button>
);

/** The workspace's fonts and the web's, searchable, with the way to upload one. */
export const FontPicker: View<{
  value?: FontFamilyName;
  onChange: (name: FontFamilyName, family: FontFamily) => void;
  /** Of the popover. */
  name?: PopoverName;
  className?: string;
  testId?: string;
  placement?: "left" | "right";
}> = ({
  value = "",
  onChange,
  name = "font-picker/font-family",
  className,
  testId = "inspector-text-family-btn",
  placement,
}) => {
  const uploaded = useSub("fonts/workspace-families");
  // The makeshift family serves as `selected` alone. It isn't added to `items`, so the list offers
  // no row for it.
  const selected = useSub("fonts/family", value) ?? missingFamily(value);
  const guest = useSub("workspace/current")?.guest;
  // Defaults and uploads are sorted together by name; the web catalogue follows in its own order.
  // Only a change of the uploads builds the list anew.
  const items = useMemo(
    () => [
      ...[...defaultFonts, ...uploaded].sort((a, b) => a.fontFamily.localeCompare(b.fontFamily)),
      ...webFontCatalogue,
    ],
    [uploaded],
  );
  function choose(item: FontFamily): void {
    // The row's name is resolved against the current uploads, and the row's own family is the
    // fallback. The name passed on is taken from the result, so both arguments of `onChange`
    // describe the same family.
    const family = resolveFontChoice(item.fontFamily, uploaded) ?? item;
    onChange(fontCssName(family), family);
  }
  return (
    <SearchableSelect
      name={name}
      className="searchable-font-picker"
      width={WIDTH}
      align={placement}
      triggerClassName={className}
      triggerTestId={testId}
      label={(family) => <FontItem family={family} />}
      list={{
        items,
        selected,
        id: fontCssName,
        itemView: (family) => <FontItem family={family} />,
        // `includes` compares by identity, so `items` has to hold the catalogue's own objects:
        // copies would land in the workspace section.
        section: (family) => t(webFontCatalogue.includes(family) ? "font-picker/web" : "font-picker/workspace"),
        onClick: choose,
        search: {
          keys: ["fontFamily"],
          placeholder: t("font-picker/search"),
          className: "font-picker-search",
          inputClassName: "font-picker-search-input",
        },
        // Each row that is drawn fetches its font.
        virtual: { itemSize: 32, width: WIDTH, maxHeight: 320 },
        className: "font-list",
        itemsClassName: "font-list-items",
        empty: t("font-picker/none"),
        footer: !guest && <UploadButton />,
      }}
    />
  );
};

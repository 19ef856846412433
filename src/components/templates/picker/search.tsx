/*
 * Draws a search field with a clear button that is there only while the field has text. It keeps
 * no text itself: typing, Enter, Escape and the button go to the caller's callbacks, and the
 * caller passes the new value back in.
 */
import { IconButton } from "components/kit/controls/button/views";
import { SvgIcon } from "components/kit/icon/views";
import { t } from "components/templates/texts";
import type { KeyboardEvent } from "react";
import type { View } from "views";

interface SearchBarProps {
  readonly value: string;
  readonly onChange: (value: string) => void;
  readonly onSearch: () => void;
  readonly onClear: () => void;
}

/** Enter searches, Escape clears; in an empty field Escape is the dialog's. */
export const TemplateSearchBar: View<SearchBarProps> = ({ value, onChange, onSearch, onClear }) => {
  function keyDown(event: KeyboardEvent): void {
    // Enter searches with an empty value too. It then leaves at the next check, so its event still
    // reaches the elements around the field.
    if (event.key === "Enter") onSearch();
    if (event.key !== "Escape" || !value) return;
    event.preventDefault();
    event.stopPropagation();
    onClear();
  }
  return (
    <div className="field template-search-bar">
      <SvgIcon name="search" size="small" />
      <input
        className="input"
        data-test-id="template-search-bar-input"
        autoComplete="off"
        aria-label={t("picker/search")}
        placeholder={t("picker/search")}
        value={value}
        onChange={(event) => onChange(event.target.value)}
        onKeyDown={keyDown}
      />
      {value && (
        <IconButton name="app-bar-tab-close" className="small" aria-label={t("picker/clear")} onClick={onClear} />
      )}
    </div>
  );
};

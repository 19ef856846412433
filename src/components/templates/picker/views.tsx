/*
 * Puts the picker together as a modal with the title bar above a body for the current tab. The
 * body takes the workspace's and the gallery's templates from the store, narrows those of the
 * current tab to the query and hands them to the matching content view. Text, query and chosen
 * category are local state that outlasts a change of tab. One scrolling element is shared by both
 * tabs: it is put back to its top when the tab changes, and the cards get it as their root.
 */
import { endMeasures } from "app/services/performance";
import { type ListedTemplate, searchTemplates } from "app/templates/core";
import { SearchField } from "components/kit/controls/input/search";
import { useScrollState } from "components/kit/hooks/scroll-state";
import { useDebouncedCallback } from "components/kit/hooks/state";
import { Modal } from "components/kit/overlays/modal/views";
import { PickerTitleBar } from "components/templates/picker/bar";
import { CategoryFilters } from "components/templates/picker/categories";
import { GalleryContent, WorkspaceContent } from "components/templates/picker/content";
import { useGallery } from "components/templates/pieces";
import { t } from "components/templates/texts";
import { classes } from "headless/attributes";
import { type KeyboardEvent, useEffect, useState } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

const TYPING_REST_MS = 200;

/** The field follows the keys at once, the query when they rest. */
function useSearch(source: string, onCleared: () => void) {
  const enabled = useSub("feature-flags/enabled", "template-search");
  const [text, setText] = useState("");
  const [query, setQuery] = useState("");
  // Trimming comes first, so spaces alone give an empty query and no event, and " deck " is
  // searched and reported as "deck".
  const search = useDebouncedCallback((typed: string) => {
    setQuery(typed.trim());
    if (typed.trim()) dispatch(["analytics/track-event", "templates/searched", { query: typed.trim(), source }]);
  }, TYPING_REST_MS);
  function onChange(typed: string): void {
    setText(typed);
    search(typed);
  }
  function onClear(): void {
    // A search still waiting would otherwise run after the reset: clearing "plan" within 200 ms of
    // the last key would bring its results back under an empty field.
    search.cancel();
    setText("");
    setQuery("");
    onCleared();
  }
  // While the flag is off the query is reported as empty, so text typed before can't narrow the
  // list when there is no field to clear it in.
  return {
    enabled,
    query: enabled ? query : "",
    bar: {
      value: text,
      onChange,
      onClear,
      // Enter runs the waiting search at once instead of letting the rest of the delay pass.
      onKeyDown: ({ key }: KeyboardEvent) => void (key === "Enter" && search.flush()),
    },
  };
}

const Picker: View = () => {
  const tab = useSub("template-picker/tab");
  const isOwn = tab === "workspace";
  const own = useSub("templates/workspace");
  // Before the gallery has loaded, the list is empty and the categories stay undefined. The code
  // below relies on that difference to tell "not there yet" from "none".
  const { templates: listed = [], categories } = useGallery().data ?? {};
  const { scrolled, onScroll, ref, scrollToTop } = useScrollState();
  const [categoryKey, setCategoryKey] = useState<string>();
  const { enabled, query, bar } = useSearch(isOwn ? "library" : "gallery", scrollToTop);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each tab starts at its top
  useEffect(() => void ref.current?.scrollTo({ top: 0 }), [tab, ref]);
  useEffect(() => {
    // The workspace tab ends the measurement without waiting for the gallery; on the gallery tab
    // it ends once the categories have arrived.
    if (isOwn || categories) endMeasures("template-gallery-shown");
  }, [isOwn, categories]);

  // Gives the search the names of a template's categories: with the keys "a" and "c" among
  // categories a, b and c, it returns the names of a and c. Without loaded categories or keys the
  // result is an empty list.
  const categoryNames = ({ categoryKeys }: ListedTemplate) =>
    categories?.flatMap((category) => (categoryKeys?.includes(category.categoryKey) ? category.name : [])) ?? [];
  // The category isn't applied here. It goes only to GalleryContent, which is why a search covers
  // the whole gallery.
  const templates = searchTemplates(isOwn ? own : listed, query, categoryNames);
  const content = { templates, searching: query !== "", root: ref };

  // The search must be cleared along with the choice, because GalleryContent ignores the category
  // as long as there is a query. Clearing also scrolls to the top.
  function selectCategory(key?: string): void {
    setCategoryKey(key);
    bar.onClear();
    dispatch(["analytics/track-event", "templates/category-selected", { category: key ?? "all", source: "filters" }]);
  }

  // The order counts: a query comes before the tab, and the tab before the category, which stays
  // set while the workspace's templates are shown.
  function headline(): string {
    if (query) return t("picker/results");
    if (isOwn) return t("picker/of-workspace");
    return categories?.find((category) => category.categoryKey === categoryKey)?.name ?? t("picker/headline");
  }

  return (
    <div className="template-picker-body">
      {(!isOwn || own.length > 0) && (
        <div className={classes("template-picker-header", scrolled && "scrolled")}>
          <div className="template-search-header">
            <h1 className="truncate">{headline()}</h1>
            <span className="secondary" role="status">
              {query && t("template/templates", { count: templates.length })}
            </span>
            {enabled && (
              <SearchField
                {...bar}
                className="template-search-bar"
                data-test-id="template-search-bar-input"
                label={t("picker/search")}
              />
            )}
          </div>
          {/* A search goes through all categories, so none is marked meanwhile. */}
          {!isOwn && categories && (
            <CategoryFilters categories={categories} selectedKey={query ? "" : categoryKey} onSelect={selectCategory} />
          )}
        </div>
      )}
      <div ref={ref} className="template-picker-content" data-test-id="template-picker-content" onScroll={onScroll}>
        {isOwn ? <WorkspaceContent {...content} /> : <GalleryContent {...content} categoryKey={categoryKey} />}
      </div>
    </div>
  );
};

/** The modal "template-picker", which the route of that name opens. */
export const TemplatePicker: View = () => (
  <Modal
    id="template-picker"
    className="template-picker-modal"
    dim="medium"
    styled={false}
    autoFocus
    onClose={(reason) => dispatch(["template-picker/back", { via: reason === "escape" ? "keyboard" : "click" }])}
  >
    <PickerTitleBar />
    <Picker />
  </Modal>
);

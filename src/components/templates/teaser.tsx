/*
 * Offers a blank presentation, up to four templates and a button to all of them. The templates
 * come from the workspace or the gallery, by the tab that the template picker also uses, so a
 * choice made here holds when the full page opens. Opening that page sets a module-level flag,
 * which outlives this view and lets the button take the focus again when it is next mounted.
 */
import "app/templates/fx";
import { Button } from "components/kit/controls/button/views";
import { Link } from "components/kit/controls/link/views";
import { Select } from "components/kit/controls/list/select";
import { SvgIcon } from "components/kit/icon/views";
import { TemplateCard } from "components/templates/card";
import { loadGallery, useGallery } from "components/templates/pieces";
import { t } from "components/templates/texts";
import { focusedElement } from "headless/focus/elements";
import type { DocumentId } from "model/types";
import { dispatch } from "store/events";
import { getState } from "store/state";
import { useSub } from "store/views";
import type { View } from "views";
import "./teaser.css";

/**
 * The row of placeholders has as many, so the grid keeps its shape when the cards arrive.
 */
const SHOWN = 4;
const SOURCES = ["workspace", "gallery"] as const;
const fromTeaser = { via: "click", source: "templates-teaser" } as const;

type Source = (typeof SOURCES)[number];

const sourceLabel = (source: Source) => t(source === "gallery" ? "template/gallery" : "teaser/workspace");

function start(templateId: DocumentId, via: "click" | "keyboard"): void {
  // No folder picker shows here, so an earlier choice in one must not count.
  dispatch(["folder-picker/select", "home"]);
  // `via` comes after the spread and so replaces the "click" in `fromTeaser`, as when a template
  // is used by keyboard.
  dispatch(["document/create-from-template", { templateId, origin: "gallery", tracking: { ...fromTeaser, via } }]);
}

/** The gallery is a page of its own, and whoever comes back from it finds the button made anew. */
let hasSeenAll = false;

/**
 * Serves as a ref callback. As the same function is passed at each render, React has no cause to
 * detach and attach it again in between.
 */
function takeFocusBack(button: HTMLElement | null): void {
  // React passes null when the button goes away. Returning before the flag is reset matters, since
  // that happens just after `seeAll` has set it.
  if (!button) return;
  const isBack = hasSeenAll && getState().templates?.before === undefined;
  // The focus is taken only if nothing else holds it by now, and without scrolling the page.
  if (isBack && !focusedElement(button.ownerDocument)) button.focus({ preventScroll: true });
  // The flag is good for one return; later mounts leave the focus alone.
  hasSeenAll = false;
}

function seeAll(source: Source): void {
  // Set ahead of the events, because they can take this view off the page.
  hasSeenAll = true;
  // The tab is chosen before the page opens, so that it starts with the source shown here.
  dispatch(["template-picker/show-tab", source]);
  dispatch(["templates/new-presentation", undefined, fromTeaser]);
}

const SourceSelector: View<{ source: Source }> = ({ source }) => (
  <div className="templates-teaser-source">
    <span className="secondary">{t("teaser/from")}</span>
    <Select
      name="templates/teaser-source"
      align="right"
      options={SOURCES}
      selected={source}
      label={sourceLabel}
      triggerTestId="templates-teaser-source"
      onChange={(chosen) => dispatch(["template-picker/show-tab", chosen])}
    />
  </div>
);

/** A blank presentation, a few templates, and the way to all of them. */
export const TemplatesTeaser: View = () => {
  const gallery = useGallery();
  const own = useSub("templates/workspace");
  const chosen = useSub("template-picker/tab");
  // Without workspace templates the selector is hidden, and a stored choice of "workspace" must
  // not leave the grid empty.
  const source = own.length > 0 ? chosen : "gallery";
  const templates = source === "gallery" ? gallery.data?.templates : own;
  // Templates that are there stay visible after a failed request. `own` is a list even when empty,
  // so only the gallery can get here.
  const failed = !templates && gallery.state === "error";
  // Cards, failure and placeholders exclude each other. An empty list counts as loaded and leaves
  // just the two buttons.
  return (
    <section className="templates-teaser" data-test-id="templates-teaser" aria-label={t("teaser/title")}>
      <div className="templates-teaser-header">
        <div className="truncate">
          <h2>{t("teaser/title")}</h2> <span className="secondary">{t(`teaser/of-${source}`)}</span>
        </div>
        {own.length > 0 && <SourceSelector source={source} />}
      </div>
      <div className="templates-teaser-grid">
        <Button
          className="templates-teaser-button"
          testId="teaser-blank-presentation"
          onClick={() => dispatch(["dashboard/create-presentation", undefined, fromTeaser])}
        >
          <SvgIcon name="plus" className="action" />
          {t("teaser/blank")}
        </Button>
        {templates?.slice(0, SHOWN).map((template) => (
          <TemplateCard
            key={template.id}
            template={template}
            hideSlideCount
            onOpen={() => dispatch(["template-details/open", template.id, fromTeaser])}
            onUse={(via) => start(template.id, via)}
          />
        ))}
        {failed && (
          <p className="templates-teaser-failure secondary" role="status">
            {t("template/gallery-failed")}. <Link onClick={loadGallery}>{t("common/try-again")}</Link>
          </p>
        )}
        {!templates && !failed && [1, 2, 3, 4].map((key) => <div key={key} className="template-card placeholder" />)}
        <Button
          ref={takeFocusBack}
          className="templates-teaser-button"
          testId="teaser-see-all"
          onClick={() => seeAll(source)}
        >
          <SvgIcon name="templates" className="action" />
          <span>
            {t("teaser/see-all")} <SvgIcon name="command-seq-arrow" size="small" />
          </span>
        </Button>
      </div>
    </section>
  );
};

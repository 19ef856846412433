/*
 * Draws the body of the picker, with one content view for each tab. Each first settles whether its
 * list is there, then whether a search is on, and ends in a grid of cards, a notice or an empty
 * state. The templates arrive already narrowed to the query, so nothing is filtered here. Cards is
 * shared by both tabs and turns what happens on a card into store events.
 */
import type { ListedTemplate } from "app/templates/core";
import { Link } from "components/kit/controls/link/views";
import { Callout } from "components/kit/display/callout/views";
import { Hero } from "components/kit/display/hero/views";
import { LoadingView } from "components/kit/display/spinner/views";
import { SvgIcon } from "components/kit/icon/views";
import { ResponsiveGrid } from "components/kit/layout/grid/views";
import { TemplateCard } from "components/templates/card";
import { GalleryFailure } from "components/templates/pieces";
import { t } from "components/templates/texts";
import { entry } from "lib/config";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { RefObject, View } from "views";

const source = "template-picker";
/**
 * How many gallery templates stand in when a search finds nothing.
 */
const FALLBACK_COUNT = 8;
/** The picker's width less its padding. */
const COLUMNS = [429, 877, 1277, 1677, 2277, Infinity].map((below, index) => [index + 1, below - 72] as const);

export interface ContentProps {
  /** Narrowed to the query. */
  readonly templates: readonly ListedTemplate[];
  readonly searching: boolean;
  /**
   * The element that scrolls the cards. They get it as their lazyRoot.
   */
  readonly root: RefObject;
}

/**
 * Each card has both an address and an onOpen event; the event also carries how and from where the
 * details were opened, which the address doesn't.
 */
const Cards: View<ContentProps> = ({ templates, searching, root }) => {
  const workspaceId = useSub("workspace/current-id") ?? "";
  const urlFor = useSub("router/url-for");
  return (
    <ResponsiveGrid className="templates-grid" testId="ostrel-templates-grid-category-templates" breakpoints={COLUMNS}>
      {templates.map((template) => {
        const { id: templateId, name: templateName } = template;
        // The part of the event that is the same however the template is used; onUse adds the way
        // it was triggered as tracking.
        const use = { templateId, origin: "gallery", fromSearch: searching } as const;
        return (
          <TemplateCard
            key={templateId}
            template={template}
            showCreator
            // The workspace's own are counted only once they have been loaded.
            hideSlideCount={template.entry !== undefined}
            lazyRoot={root}
            href={urlFor({ name: "template-details", params: { workspaceId, templateId } })}
            onOpen={() => dispatch(["template-details/open", templateId, { via: "click", source }])}
            onUse={(via) => dispatch(["document/create-from-template", { ...use, tracking: { via, source } }])}
            onPreviewed={() => dispatch(["analytics/track-event", "template/previewed", { templateId, templateName }])}
          />
        );
      })}
    </ResponsiveGrid>
  );
};

/**
 * Switches the tab without the analytics event that a click on the tab itself sends.
 */
const showGallery = () => dispatch(["template-picker/show-tab", "gallery"]);

const GeneratorLink: View = () => (
  <div className="templates-footer">
    <Link route={{ name: "generate", params: { workspaceId: useSub("workspace/current-id") ?? "" } }}>
      {t("picker/generate")}
      <SvgIcon name="arrow-next" size="small" />
    </Link>
  </div>
);

/**
 * For a workspace that has no templates at all. A search without results is caught earlier, in
 * WorkspaceContent.
 */
const NoTemplates: View = () => (
  <Hero
    testId="template-picker-ws-templates-empty-container"
    illustration={<SvgIcon name="library" />}
    title={t("picker/empty")}
    description={
      <>
        {t("picker/empty-text")}{" "}
        <Link testId="template-picker-ws-templates-empty-container-link" onClick={showGallery}>
          {t("picker/empty-link")}
        </Link>
        .
      </>
    }
  />
);

export const WorkspaceContent: View<ContentProps> = (props) => {
  // Only "loading" holds the list back. With any other status an empty list is taken as really
  // empty.
  const isListed = useSub("dashboard/list-status", "workspace") !== "loading";
  if (!isListed) return <LoadingView />;
  // This has to come before the general case, which would claim that the workspace has no
  // templates. The action only changes the tab; the query lives in the picker around both tabs, so
  // the gallery opens with the same search applied.
  if (props.templates.length === 0 && props.searching) {
    return (
      <Hero
        testId="template-picker--no-library-search-results"
        illustration={<SvgIcon name="search" />}
        title={t("picker/none-of-workspace")}
        description={t("picker/none-of-workspace-text")}
        action={{ label: t("picker/search-gallery"), onClick: showGallery }}
      />
    );
  }
  return (
    <>
      {props.templates.length > 0 ? <Cards {...props} /> : <NoTemplates />}
      <GeneratorLink />
    </>
  );
};

const Footer: View = () => (
  <div className="templates-footer secondary">
    {t("picker/footer")}
    <a
      href={entry("learn_the_basics_uri")}
      target="_blank"
      rel="noreferrer noopener"
      onClick={() => dispatch(["analytics/track-event", "templates/footer-clicked", { source }])}
    >
      {t("picker/footer-link")}
      <SvgIcon name="arrow-next" size="small" />
    </a>
  </div>
);

/**
 * The category is taken out of the props here, so that the rest can be handed to Cards as it is.
 */
export const GalleryContent: View<ContentProps & { categoryKey?: string }> = ({ categoryKey, ...props }) => {
  const { state, data } = useSub("templates/gallery");
  const groups = useSub("templates/categories", categoryKey);
  // The state matters only while there is no data. Once templates are there, an error from a later
  // load doesn't take them off the screen.
  if (!data) return state === "error" ? <GalleryFailure /> : <LoadingView />;
  // Results of a search form one flat grid: the groups and the chosen category play no part until
  // the query is empty again.
  if (props.searching && props.templates.length > 0) return <Cards {...props} />;
  if (props.searching) {
    return (
      <>
        <div className="template-picker-notice" data-test-id="template-picker--no-gallery-search-results">
          <Callout icon="info-filled">
            <b>{t("picker/nothing-found")}</b> {t("picker/nothing-found-text")}
          </Callout>
        </div>
        <Cards {...props} templates={data.templates.slice(0, FALLBACK_COUNT)} />
      </>
    );
  }
  // Each group puts its own templates in place of those from the props. The description appears
  // only when a single category is chosen; with all of them shown, the sections follow each other
  // without text. Without groups only the footer is drawn.
  return (
    <div data-test-id="ostrel-categorized-templates">
      {groups?.map(({ category, templates }) => (
        <section key={category.categoryKey} aria-label={category.name}>
          {categoryKey !== undefined && (
            <p className="template-picker-notice secondary" data-test-id="ostrel-templates-header">
              {category.description}
            </p>
          )}
          <Cards {...props} templates={templates} />
        </section>
      ))}
      <Footer />
    </div>
  );
};

/*
 * Turns the state of a media search into what the picker shows below its field: tiles, or a notice
 * with a way onwards. Being offline is dealt with first, then an empty library, and only then does
 * the source choose between icon sections, logos and the column grid. The views keep no state of
 * their own: their buttons dispatch events, and the changed search comes back through the props.
 * The picker's scrolling uses the same function to ask for further pages as the buttons here do.
 */
import { t } from "app/media/picker/texts";
import { iconCategories, isLibrary, type MediaSearch, type Question, sourceLabel } from "app/media/search/core";
import { Button } from "components/kit/controls/button/views";
import { Link } from "components/kit/controls/link/views";
import type { IconName } from "components/kit/icon/types";
import { SvgIcon } from "components/kit/icon/views";
import { EmblemGrid, type Picking, ResultGrid } from "components/media/picker/tiles";
import { entry } from "lib/config";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { Children, View } from "views";

type Props = Picking & { readonly search: MediaSearch };

/**
 * Limit for each category while all are shown side by side: of 20 icons found in one, 14 appear
 * until "more" opens it.
 */
const OVERVIEW_ICONS = 14;

/**
 * Passes the question's own offset and category on, so retrying a failed further page asks for
 * that page and not for the first.
 */
export function ask({ query, source, offset, category }: Question): void {
  dispatch(["media-search/search", query, source, { offset, category }]);
}

const Notice: View<{ icon: IconName; title: string; text: string; children?: Children }> = (props) => (
  <div className="media-popover-notice" role="status">
    <SvgIcon name={props.icon} />
    <b>{props.title}</b>
    <p>{props.text}</p>
    {props.children}
  </div>
);

const Failed: View<{ question: Question }> = ({ question }) => (
  <Notice icon="warning" title={t("media/failed")} text={t("media/failed-text")}>
    <Button className="small" onClick={() => ask(question)}>
      {t("common/try-again")}
    </Button>
  </Notice>
);

/**
 * In a library the way onwards is the library itself; elsewhere it is the next source. Opening the
 * library from here is tracked, unlike from the notice for an empty library.
 */
const NothingFound: View<{ search: MediaSearch }> = ({ search: { query, nextSource, source } }) => (
  <Notice icon="search" title={t("media/nothing", { query: query.trim() })} text={t("media/nothing-text")}>
    {isLibrary(source) ? (
      <LibraryButton source={source} tracked />
    ) : (
      <Button
        className="small media-popover-fallback-call-to-action"
        onClick={() => dispatch(["media-search/select-source", nextSource])}
      >
        {t("media/next-source", { next_up: sourceLabel(nextSource) })}
      </Button>
    )}
  </Notice>
);

const LibraryButton: View<{ source: string; tracked?: boolean }> = ({ source, tracked }) => {
  const workspaceId = useSub("workspace/current-id");
  if (!workspaceId) return null;
  const libraryFolderKey = source === "library-videos" ? "videos" : "images";
  function open(): void {
    if (tracked) dispatch(["analytics/track-event", "media-picker/library-opened", { tab: libraryFolderKey }]);
    dispatch(["modal/close", "media-picker"]);
    // Tested again because TypeScript doesn't carry the narrowing of the early return above into a
    // function declaration.
    if (workspaceId) dispatch(["router/navigate", { name: "library", params: { workspaceId, libraryFolderKey } }]);
  }
  return (
    <Button className="small media-popover-fallback-call-to-action" onClick={open}>
      {t("media/open-library")}
    </Button>
  );
};

const Icons: View<Props> = ({ search, ...picking }) => {
  const { results = [], query, source, category } = search;
  // The parameter hides the outer category, so calling it without one leads back to the overview.
  // Offset 0 starts a new list rather than continuing the present one.
  const show = (category?: string) => ask({ source, query, category, offset: 0 });
  return iconCategories.map(({ id, label }) => {
    const items = results.filter((item) => item.category === id);
    // An opened category keeps its section even without items, so its breadcrumb still leads back.
    // In the overview, categories without items drop out.
    if (category ? id !== category : items.length === 0) return null;
    return (
      <section key={id} aria-label={label}>
        {category ? (
          <div className="picker-heading media-popover-breadcrumb">
            <Button className="transparent small media-popover-separator-button" onClick={() => show()}>
              {t("media/all-icons")}
            </Button>
            <SvgIcon name="arrow-right-small" className="grey" size="small" />
            {label}
          </div>
        ) : (
          <div className="picker-heading">
            {label}
            <Button className="transparent small quiet-action media-popover-more-button" onClick={() => show(id)}>
              {t("media/more")}
            </Button>
          </div>
        )}
        <EmblemGrid
          items={category ? items : items.slice(0, OVERVIEW_ICONS)}
          className="media-popover-icon-row"
          testId={`media-popover-icon-row-${id}`}
          {...picking}
        />
      </section>
    );
  });
};

const Logos: View<Props> = ({ search: { query, results, examples = [], loading, failed }, ...picking }) => {
  // Compared by identity: when the results are the very array of examples, they would otherwise
  // appear twice, here and under the examples' heading. A blank query counts as no search.
  const found = query.trim() && results !== examples ? results : undefined;
  // An empty array is truthy, so a search without hits says that the brand is missing; the
  // invitation is for when nothing has been searched.
  const hint = found ? "media/brand-missing" : "media/brand-invitation";
  // While loading, the hint is made invisible but keeps its space, so the examples below don't
  // jump. After a failure it is left out, as CategoryResults already shows that notice above.
  return (
    <>
      {found?.length ? (
        <EmblemGrid items={found} className="media-popover-logos" {...picking} />
      ) : (
        !failed && (
          <div style={{ visibility: loading ? "hidden" : undefined }}>
            <Notice icon="target-outline" title={t(hint)} text={t(`${hint}-text`)} />
          </div>
        )
      )}
      {examples.length > 0 && <div className="picker-heading">{t("media/brand-examples")}</div>}
      <EmblemGrid items={examples} className="media-popover-logos" {...picking} />
      <p className="media-popover-note">
        {t("media/brand-note")}{" "}
        <Link className="link" href={new URL("brand-logos", entry("help_center_uri")).href} target="_blank">
          {t("media/brand-help")}
        </Link>
      </p>
    </>
  );
};

/** What the search found, or why there is nothing. */
export const CategoryResults: View<Props> = (props) => {
  const { search, ...picking } = props;
  const { source, results, examples, loading, failed } = search;
  // Decided before anything else, so earlier results are not shown while offline.
  if (useSub("app/offline")) {
    const text = t(entry("desktop-app") ? "media/offline-desktop-text" : "media/offline-text");
    return <Notice icon="offline" title={t("media/offline")} text={text} />;
  }
  // Looks at the examples, not the results: a query without hits must reach NothingFound instead.
  // Examples that are still undefined don't count as empty.
  if ((source === "library-images" || source === "library-videos") && examples?.length === 0) {
    return (
      <Notice icon="library" title={t(`media/empty-${source}`)} text={t("media/empty-library-text")}>
        <LibraryButton source={source} />
      </Notice>
    );
  }
  // The failed question is itself what the state holds, so the retry button can ask it again
  // unchanged.
  const failure = failed && <Failed question={failed} />;
  if (source === "brandfetch") {
    return (
      <>
        {failure}
        <Logos {...props} />
      </>
    );
  }
  // Tiles found earlier stay above a failure. The notice for no hits waits until results exist and
  // loading is over, so it doesn't flash up during a search.
  return (
    <>
      {source === "icons8" ? <Icons {...props} /> : <ResultGrid items={results ?? []} {...picking} />}
      {failure || (results?.length === 0 && !loading && <NothingFound search={search} />)}
    </>
  );
};

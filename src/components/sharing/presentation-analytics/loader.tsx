/*
 * Provides the loading, failure and paging behaviour that the analytics pages share. AsyncLoader
 * turns a promise into a spinner, an error with a retry, or the rendered answer. usePages starts
 * from a page that is already loaded and appends further ones, handing back a footer that the
 * caller places under its table.
 */
import type { ViewsPage } from "api/endpoints";
import { Button } from "components/kit/controls/button/views";
import { Callout } from "components/kit/display/callout/views";
import { LoadingView } from "components/kit/display/spinner/views";
import { useAnswer } from "components/kit/hooks/answer";
import { t } from "components/sharing/presentation-analytics/texts";
import { useState } from "react";
import type { Children, View } from "views";

export const LoadError: View<{ onRetry: () => void }> = ({ onRetry }) => (
  <Callout variant="warning" icon="warning">
    <div className="presentation-analytics-v2--error" role="alert">
      <div>
        <p className="presentation-analytics-v2--error-headline">{t("analytics/failed")}</p>
        <p>{t("analytics/failed-text")}</p>
      </div>
      <Button className="small" onClick={onRetry}>
        {t("common/try-again")}
      </Button>
    </div>
  </Callout>
);

/** Another function loads anew. */
export function AsyncLoader<Answer>(props: { load: () => Promise<Answer>; children: (answer: Answer) => Children }) {
  const { load, children } = props;
  // An undefined answer stands for still loading, so load has to resolve to something else or the
  // spinner would stay.
  const { answer, failed, retry } = useAnswer(load);
  if (failed) return <LoadError onRetry={retry} />;
  return answer === undefined ? <LoadingView /> : children(answer);
}

/** The entries of a list's pages so far, and the footer that fetches the next. */
export function usePages<Entry>(first: ViewsPage<Entry>, loadMore: (cursor: string) => Promise<ViewsPage<Entry>>) {
  // first just seeds the state: a different first given to a mounted list does not replace its
  // entries. total is dropped because paging needs only the entries and the cursor.
  const [{ entries, cursor }, setList] = useState<Omit<ViewsPage<Entry>, "total">>(first);
  const [status, setStatus] = useState<"loading" | "failed">();
  async function next(after: string): Promise<void> {
    setStatus("loading");
    try {
      const page = await loadMore(after);
      // Entries and cursor change together, so the footer's next request continues from the list
      // on show. With 20 entries and a page of 10 the list grows to 30; a page without a cursor
      // removes the footer.
      setList({ entries: [...entries, ...page.entries], cursor: page.cursor });
      setStatus(undefined);
    } catch {
      // Entries and cursor stay as they were, so the retry asks for the same page again.
      setStatus("failed");
    }
  }
  const footer = cursor !== undefined && (
    <div className="presentation-analytics-v2--table--footer">
      {status === "failed" ? (
        <LoadError onRetry={() => next(cursor)} />
      ) : (
        <Button aria-busy={status === "loading"} onClick={() => next(cursor)}>
          {t("analytics/load-more")}
        </Button>
      )}
    </div>
  );
  return { entries, footer };
}

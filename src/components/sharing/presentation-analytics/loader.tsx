import type { ViewsPage } from "api/endpoints";
import { Button } from "components/kit/controls/button/views";
import { Callout } from "components/kit/display/callout/views";
import { LoadingView } from "components/kit/display/spinner/views";
import { t } from "components/sharing/presentation-analytics/texts";
import { useEffect, useState } from "react";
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

interface LoaderProps<Answer> {
  /** Another function loads anew, and an answer to the one before is dropped. */
  readonly load: () => Promise<Answer>;
  readonly children: (answer: Answer) => Children;
}

export function AsyncLoader<Answer>({ load, children }: LoaderProps<Answer>) {
  const [outcome, setOutcome] = useState<{ readonly of: typeof load; readonly answer?: Answer }>();
  const isDue = outcome?.of !== load;
  useEffect(() => {
    if (!isDue) return;
    let isWanted = true;
    load().then(
      (answer) => isWanted && setOutcome({ of: load, answer }),
      () => isWanted && setOutcome({ of: load }),
    );
    return () => {
      isWanted = false;
    };
  }, [load, isDue]);
  if (isDue) return <LoadingView />;
  return outcome.answer === undefined ? <LoadError onRetry={() => setOutcome(undefined)} /> : children(outcome.answer);
}

/** The entries of a list's pages so far, and the footer that fetches the next. */
export function usePages<Entry>(first: ViewsPage<Entry>, loadMore: (cursor: string) => Promise<ViewsPage<Entry>>) {
  const [{ entries, cursor }, setList] = useState<Omit<ViewsPage<Entry>, "total">>(first);
  const [status, setStatus] = useState<"loading" | "failed">();
  async function next(after: string): Promise<void> {
    setStatus("loading");
    try {
      const page = await loadMore(after);
      setList({ entries: [...entries, ...page.entries], cursor: page.cursor });
      setStatus(undefined);
    } catch {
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

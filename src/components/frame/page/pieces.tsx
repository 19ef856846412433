import { t } from "app/services/l10n";
import { ErrorPageLayout } from "components/frame/error-page/views";
import { LoadingView } from "components/kit/display/spinner/views";
import { entry } from "lib/config";
import { logger } from "lib/logging";
import { useEffect, useState } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { Children, View } from "views";

const log = logger("components/frame/page/pieces");

/** Shows its content once it is ready, and keeps it while the application is busy again. */
export const ReadyGate: View<{ ready?: boolean; content: Children; fallback?: Children }> = ({
  ready = true,
  content,
  fallback,
}) => {
  const appReady = useSub("app/ready");
  const [wasReady, setWasReady] = useState(false);
  if (ready && appReady && !wasReady) setWasReady(true);
  return ready && (appReady || wasReady) ? content : (fallback ?? <LoadingView />);
};

export function useWindowTitle(title: string | undefined): void {
  useEffect(() => {
    dispatch(["window/set-title", title || entry("app_name")]);
    return () => dispatch(["window/set-title", entry("app_name")]);
  }, [title]);
}

// Browsers remember a script that failed to load until the page is loaded anew.
const Waiting: View<{ failed: boolean }> = ({ failed }) =>
  failed ? (
    <ErrorPageLayout
      content={{ headline: t("error-page/not-loaded"), description: t("error-page/not-loaded-text") }}
      action={{ label: t("frame/reload"), handler: () => dispatch(["error-page/reload"]) }}
    />
  ) : (
    <LoadingView />
  );

/** In a popover or panel that is there at once, and gets its content when that has come. */
export const EmptyMeanwhile: View<{ failed: boolean }> = ({ failed }) =>
  failed ? <p className="panel-section">{t("error-page/not-loaded-text")}</p> : null;

/** A view whose script is fetched when it first shows. A failed fetch costs this view, not the application. */
export function lazyView<Props extends {}>(
  load: () => Promise<View<Props>>,
  Meanwhile: View<NoInfer<Props> & { failed: boolean }> = Waiting,
): View<Props> {
  let known: View<Props> | undefined;
  return (props) => {
    const [{ Loaded, failed }, setState] = useState({ Loaded: known, failed: false });
    useEffect(() => {
      if (Loaded) return;
      load().then(
        (view) => {
          known = view;
          setState({ Loaded: view, failed: false });
        },
        (error) => {
          log.warn("A part of the application didn't load", error);
          setState({ Loaded: undefined, failed: true });
        },
      );
    }, [Loaded]);
    return Loaded ? <Loaded {...props} /> : <Meanwhile {...props} failed={failed} />;
  };
}

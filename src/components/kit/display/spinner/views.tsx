import { t } from "app/services/l10n";
import { attributes } from "headless/attributes";
import type { Attributes, View } from "views";
import "./styles.css";

/** Class words: white, ml. */
export const Spinner: View<Attributes> = (props) => (
  <span role="progressbar" aria-label={t("kit/loading")} {...attributes(props, "spinner")} />
);

/** In the middle of what is still loading. */
export const LoadingView: View = () => (
  <div className="loading-view">
    <Spinner />
  </div>
);

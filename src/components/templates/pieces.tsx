/*
 * Holds what several template views share: the row of tab buttons, the loading of the gallery and
 * the message for when that fails. Loading is one event, dispatched by useGallery on its own and
 * by the failure's retry button; the outcome comes back through the store.
 */
import { Button } from "components/kit/controls/button/views";
import { LoadFailure } from "components/kit/display/hero/views";
import type { IconName } from "components/kit/icon/types";
import { SvgIcon } from "components/kit/icon/views";
import { t } from "components/templates/texts";
import { useEffect } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { Children, View } from "views";
import "./styles.css";

interface TemplateTab {
  readonly id: string;
  readonly label: Children;
  readonly icon: IconName;
  /**
   * Decided by the caller; TemplateTabs doesn't check that exactly one tab is active.
   */
  readonly active: boolean;
  readonly testId?: string;
  readonly onClick: () => void;
}

export const TemplateTabs: View<{ tabs: readonly TemplateTab[] }> = ({ tabs }) => (
  <div className="template-tabs">
    {tabs.map(({ id, label, icon, active, testId, onClick }) => (
      <Button
        key={id}
        className={["transparent has-icon template-tab", active && "active"]}
        testId={testId}
        aria-pressed={active}
        onClick={onClick}
      >
        <SvgIcon name={icon} />
        <span className="template-tab-label truncate">{label}</span>
      </Button>
    ))}
  </div>
);

/**
 * Callers don't wait for a result here. They read it from "templates/gallery".
 */
export const loadGallery = () => dispatch(["templates/load-gallery"]);

/** Asks for it, and again when the connection is back. */
export function useGallery() {
  // Any change counts, so it asks on the first draw, when the connection goes and when it returns.
  const offline = useSub("app/offline");
  // biome-ignore lint/correctness/useExhaustiveDependencies: a change of the connection is the reason to ask again
  useEffect(loadGallery, [offline]);
  return useSub("templates/gallery");
}

/**
 * The description is set after the spread props, so callers choose the title and the retry but not
 * this text.
 */
export const TemplateFailure: View<{ title: string; onRetry: () => void }> = (props) => (
  <LoadFailure {...props} description={t("template/gallery-failed-text")} />
);

export const GalleryFailure: View = () => (
  <TemplateFailure title={t("template/gallery-failed")} onRetry={loadGallery} />
);

/*
 * Puts the slide picker together and picks what it shows: an offline notice, the layouts, the
 * template overview or one template's slides. The choice follows from the connection, a feature
 * flag and the shared picker state, which the views below change to move from one to another. The
 * root element also handles the shortcut for an empty slide, so it works in each of these views.
 */
import "app/templates/slide-picker/fx";
import { ShortcutKeys } from "components/frame/shortcuts/views";
import { Tabs } from "components/kit/controls/tabs/views";
import { LabelBadge } from "components/kit/display/badge/views";
import { Hero } from "components/kit/display/hero/views";
import { addEmptySlide, change } from "components/templates/slide-picker/frame";
import { LayoutsView } from "components/templates/slide-picker/layouts";
import { TemplateOverview, TitleHeader } from "components/templates/slide-picker/overview";
import { TemplateSlides } from "components/templates/slide-picker/template-slides";
import { t } from "components/templates/texts";
import { type KeyboardEvent, useEffect, useRef } from "react";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

const OfflineState: View = () => {
  const box = useRef<HTMLDivElement>(null);
  // No `ContentFrame` is drawn here to take the focus, so the first button gets it once after
  // mounting. Keys then reach the handler on the picker's root.
  useEffect(() => box.current?.querySelector("button")?.focus(), []);
  return (
    <div ref={box}>
      <TitleHeader />
      <Hero
        title={t("slides/offline")}
        description={
          <>
            {t("slides/offline-text")}
            <span className="slide-picker-keys">
              {t("slides/offline-keys")} <ShortcutKeys keys="shift n" />
            </span>
          </>
        }
        action={{ label: t("slides/add-empty"), onClick: () => addEmptySlide("click") }}
      />
    </div>
  );
};

const HeaderTabs: View<{ tab: string }> = ({ tab }) => {
  const layouts = (
    <>
      {t("slides/layouts")} <LabelBadge />
    </>
  );
  // Changing the tab also ends keyboard navigation, so that the frame doesn't pull the focus from
  // the tab to the first card.
  return (
    <div className="slide-picker-tabs" data-test-id="slide-picker-header">
      <Tabs
        tabs={[
          { id: "templates", label: t("slides/templates") },
          { id: "layouts", label: layouts },
        ]}
        selectedTab={tab}
        onTabChange={(id) => change({ tab: id as "templates" | "layouts", focusedIndex: 0, keyboardNavigation: false })}
      />
    </div>
  );
};

const Content: View = () => {
  const { tab, templateId } = useSub("slide-picker/state");
  const withLayouts = useSub("feature-flags/enabled", "key-layouts");
  // The key mounts the view anew for each template, so no load failure carries over. With the flag
  // off, this shows even if the stored tab is "layouts".
  const templates = templateId ? (
    <TemplateSlides key={templateId} {...{ templateId, withLayouts }} />
  ) : (
    <TemplateOverview sectioned={withLayouts} />
  );
  return (
    <>
      {withLayouts && <HeaderTabs tab={tab} />}
      {withLayouts && tab === "layouts" ? <LayoutsView /> : templates}
    </>
  );
};

/** The editor's keys rest while the picker has the focus, but for the one that it tells of. */
function keyDown(event: KeyboardEvent): void {
  // With Shift held the key is reported as "N", or as "n" under Caps Lock, hence the lower case.
  // Any further modifier makes it another shortcut.
  if (!event.shiftKey || event.key.toLowerCase() !== "n" || event.ctrlKey || event.metaKey || event.altKey) return;
  event.preventDefault();
  // Handlers further up must not act on the same press as well.
  event.stopPropagation();
  addEmptySlide("keyboard");
}

/** What the popover "slide-picker" shows. */
export const SlidePicker: View = () => (
  // biome-ignore lint/a11y/noStaticElementInteractions: the keys come from what is inside
  <div className="slide-picker-content" data-test-id="slide-picker-content" onKeyDown={keyDown}>
    {useSub("app/offline") ? <OfflineState /> : <Content />}
  </div>
);

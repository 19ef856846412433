/*
 * Lays out the picker's title bar: back button, title and folder choice on the left, the tabs in
 * the middle, the import button on the right. The views keep no state of their own; they read the
 * tab and the picked folder from the store and answer clicks by dispatching events. One step needs
 * no click: an effect of the title bar picks another folder when the current choice resolves to
 * nothing.
 */
import { FolderPicker, useChoice } from "components/dashboard/folder-picker/views";
import { TitleBarLayout } from "components/frame/title-bar/pieces";
import { Button, IconButton } from "components/kit/controls/button/views";
import { LabelBadge } from "components/kit/display/badge/views";
import { SvgIcon } from "components/kit/icon/views";
import { Tooltip } from "components/kit/overlays/popover/views";
import { TemplateTabs } from "components/templates/pieces";
import { t } from "components/templates/texts";
import { entry } from "lib/config";
import { useEffect } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

/**
 * The tab has two names: showTab("workspace") shows "workspace" in the store but reports
 * "workspace-templates" to analytics, while "gallery" is the same in both.
 */
function showTab(tab: "workspace" | "gallery"): void {
  dispatch(["template-picker/show-tab", tab]);
  const name = tab === "workspace" ? "workspace-templates" : "gallery";
  dispatch(["analytics/track-event", "template-picker/tab-selected", { tab: name }]);
}

const Tabs: View = () => {
  // Any value other than "workspace" marks the gallery, so exactly one of the two tabs is drawn as
  // active.
  const isOwn = useSub("template-picker/tab") === "workspace";
  return (
    <TemplateTabs
      tabs={[
        {
          id: "workspace-tab",
          testId: "template-picker-workspace-tab",
          label: useSub("workspace/current")?.name,
          icon: isOwn ? "library-active" : "library",
          active: isOwn,
          onClick: () => showTab("workspace"),
        },
        {
          id: "gallery-tab",
          testId: "template-picker-gallery-tab",
          label: t("template/gallery"),
          icon: isOwn ? "templates" : "templates-filled",
          active: !isOwn,
          onClick: () => showTab("gallery"),
        },
      ]}
    />
  );
};

const ImportButton: View = () => (
  <Button
    className="transparent medium has-icon tmpl-picker-title-bar-import-btn"
    testId="new-presentation-import-btn"
    onClick={() => dispatch(["modal/open", "pptx-importer"])}
  >
    <SvgIcon name="ppt-file" className="action" />
    <span>{t("picker/import")}</span>
    {entry("beta_labels_allowed") && <LabelBadge />}
  </Button>
);

export const PickerTitleBar: View = () => {
  const picked = useSub("folder-picker/selection");
  const isGone = useChoice(picked) === undefined;
  // Opened by its address, it has no place yet. A folder that goes gives way to a place that nobody else sees.
  useEffect(() => {
    // With nothing picked yet this selects "home"; with a picked folder that can't be found it
    // selects "private-space". It waits for an effect because selecting changes the store that
    // this view is being drawn from, and it runs again only when one of its two values changes.
    if (isGone) dispatch(["folder-picker/select", picked ? "private-space" : "home"]);
  }, [isGone, picked]);
  return (
    <TitleBarLayout
      left={
        <>
          <Tooltip label={t("kit/back")} placement="bottom-start">
            <IconButton
              name="arrow-left"
              testId="template-picker-back-button"
              aria-label={t("kit/back")}
              onClick={() => dispatch(["template-picker/back", { via: "click" }])}
            />
          </Tooltip>
          <b id="template-picker-title" data-test-id="template-picker-headline">
            {t("picker/title")}
          </b>
          <FolderPicker
            name="folder-picker/template-picker"
            source="template-picker"
            label={t("picker/in")}
            small
            inline
          />
        </>
      }
      center={<Tabs />}
      right={<ImportButton />}
    />
  );
};

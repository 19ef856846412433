/*
 * Offers the buttons that fit the page shown, and the new-presentation button that the side bar
 * uses too. The route, the flag that moves this button to the side bar, the current place and
 * guest status decide what appears. Creating and uploading are described as data with a store
 * event, which one common button dispatches on click; inviting has a button of its own, as it
 * sends two events.
 */
import { spaceOfRoute } from "app/dashboard/places";
import { isAvailable } from "app/frame/available";
import { t } from "components/dashboard/texts";
import { Button } from "components/kit/controls/button/views";
import type { IconName } from "components/kit/icon/types";
import { SvgIcon } from "components/kit/icon/views";
import { Tooltip } from "components/kit/overlays/popover/views";
import { routeParam } from "lib/router";
import { dispatch } from "store/events";
import type { AppEvent } from "store/registry";
import { useSub } from "store/views";
import type { View } from "views";

interface ActionProps {
  readonly label: string;
  readonly icon: IconName;
  readonly event: AppEvent;
  readonly testId: string;
  readonly shortcut?: string;
  readonly className?: string;
}

/**
 * The label is already on the button, so the tooltip is of use just for the shortcut and is
 * disabled without one.
 */
const MainAction: View<ActionProps> = ({ label, icon, event, testId, shortcut, className }) => (
  <Tooltip label={label} shortcut={shortcut} disabled={!shortcut}>
    <Button className={["action has-icon", className]} testId={testId} onClick={() => dispatch(event)}>
      <SvgIcon name={icon} />
      {label}
    </Button>
  </Tooltip>
);

export const NewPresentationButton: View<{ source: "title-bar" | "sidebar"; className?: string }> = (props) => (
  <MainAction
    label={t("action/new-presentation")}
    icon="plus-small"
    shortcut="N"
    className={`new-presentation ${props.className ?? ""}`}
    testId={`${props.source === "sidebar" ? "sidebar" : "titlebar"}-create-presentation-btn`}
    event={["dashboard/create-presentation", undefined, { source: props.source, via: "click" }]}
  />
);

const AddMembersButton: View = () => {
  // One click sends two events in order: the tracking goes out before the navigation changes the
  // page.
  function invite(): void {
    dispatch(["analytics/track-event", "dashboard/add-members-clicked", { source: "dashboard" }]);
    dispatch(["router/navigate-to-route", "invite-members"]);
  }
  return (
    <Button
      className="has-icon add-members-button"
      testId="titlebar-add-members-btn"
      aria-label={t("action/add-people")}
      onClick={invite}
    >
      <SvgIcon name="add-members" />
      <span className="add-members-label">{t("action/add-people")}</span>
    </Button>
  );
};

/**
 * Templates come first because their button opens a modal and also depends on isAvailable. A
 * folder that is none of the four named here gets no button.
 */
const LibraryAction: View<{ folder: string }> = ({ folder }) => {
  if (folder === "templates") {
    const event: AppEvent = ["modal/open", "create-template", { via: "click" }];
    const button = { label: t("action/new-template"), icon: "plus-small", shortcut: "T", event } as const;
    return isAvailable("templates/create-template") && <MainAction {...button} testId="titlebar-create-tmpl-btn" />;
  }
  // Past this check `folder` is one of three literals, and the text key and test id are built from
  // it: "fonts" gives action/upload-fonts and titlebar-upload-fonts-btn.
  if (folder !== "fonts" && folder !== "images" && folder !== "videos") return null;
  const button = {
    label: t(`action/upload-${folder}`),
    icon: "upload",
    testId: `titlebar-upload-${folder}-btn`,
  } as const;
  if (folder === "fonts") return <MainAction {...button} event={["modal/open", "font-upload"]} />;
  // The event takes the singular: "images" becomes "image", and "videos", the one case left,
  // becomes "video".
  const kind = folder === "images" ? "image" : "video";
  return <MainAction {...button} event={["library/choose-upload-files", kind, "dashboard-action-button"]} />;
};

/** What the page shown offers: a new presentation where one may be added, inviting people, uploads. */
export const DashboardActions: View = () => {
  const route = useSub("page/shown-route");
  const inSidebar = useSub("feature-flags/enabled", "move-create-presentation-cta");
  const place = useSub("dashboard/current-place");
  const guest = useSub("workspace/current")?.guest;
  const libraryFolder = routeParam(route, "libraryFolderKey");
  if (route?.name === "workspace-editors" || route?.name === "workspace-settings") return null;
  // A library page ends here either way; with the flag on, the result is false and nothing is
  // drawn.
  if (libraryFolder) return !inSidebar && <LibraryAction folder={libraryFolder} />;
  // A route outside the spaces counts as the workspace, so inviting is offered there too, but not
  // on a "private" or "shared" one. Guests get the new-presentation button even without a current
  // place; others need one.
  return (
    <>
      {!guest && (spaceOfRoute(route) ?? "workspace") === "workspace" && <AddMembersButton />}
      {!inSidebar && (guest || place) && <NewPresentationButton source="title-bar" />}
    </>
  );
};

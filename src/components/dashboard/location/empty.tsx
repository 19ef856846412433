/*
 * Fills a dashboard list that has nothing to show. EmptyList draws a hero above decorative
 * outlines, FailedList offers a reload, and EmptyLocation chooses the words for an empty space or
 * folder. The choice depends on access, on who else is in the folder and on the window's size. A
 * view that offers an action also marks the page around it, through a shared ref.
 */
import type { FolderNode, SpaceKind } from "app/dashboard/core";
import { t } from "components/dashboard/texts";
import { Hero } from "components/kit/display/hero/views";
import { markAbove } from "headless/refs";
import type { ComponentProps } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

/** One filled blue button on a screen: the title bar's steps back behind that of an empty place. */
const ownAction = markAbove(".dashboard-main", "data-own-action");

/** Says what belongs here, above the outlines of three slides that wait for it. */
export const EmptyList: View<ComponentProps<typeof Hero>> = (hero) => (
  <div ref={hero.action && ownAction} className="dashboard-empty" data-test-id="dashboard-empty">
    <Hero {...hero} />
    <svg viewBox="0 0 992 180" aria-hidden="true">
      <rect x="1" y="1" width="313" height="177" rx="10" />
      <path d="M28 62V32h104v30zM28 80h150M28 96h118" />
      <rect x="339.5" y="1" width="313" height="177" rx="10" />
      <path d="M367 34h92M367 150v-40h30v40zM409 150V86h30v64zM451 150V70h30v80z" />
      <path d="M493 150v-52h30v52zM535 150V54h30v96zM577 150V78h30v72z" />
      <rect x="678" y="1" width="313" height="177" rx="10" />
      <circle cx="904" cy="58" r="26" />
      <path d="M679 112c60-46 110-40 160-12s100 18 151-12M679 150c80-30 190-34 311-14" />
    </svg>
  </div>
);

/**
 * Takes the marking ref unconditionally, as its action is always there; EmptyList sets it only
 * when it was given one.
 */
export const FailedList: View = () => (
  <Hero
    ref={ownAction}
    className="dashboard-empty"
    testId="dashboard-failed"
    title={t("list/failed")}
    description={t("list/failed-text")}
    action={{ label: t("common/try-again"), className: "action medium", onClick: () => dispatch(["dashboard/reload"]) }}
  />
);

/**
 * The order of the checks matters: view-only access wins over the rest, since someone who can't
 * add anything shouldn't be invited to.
 */
function useFolderText(folder: FolderNode | undefined, phone: boolean): string {
  // Without a folder the id is empty, but the hook still has to run. The user's own entry is
  // removed, so a folder with no other member counts as unshared.
  const others = useSub("shared-folder/members", folder?.id ?? "").filter(({ self }) => !self);
  if (folder?.access === "view") return t("empty/view-only-text");
  if (others.length === 0) return t(phone ? "empty/phone-text" : "empty/folder-text");
  // Members without a name appear by email. Three entries are joined as "A, B, and C", two as "A
  // and B".
  return t("empty/people-text", {
    people: new Intl.ListFormat("en").format(others.map(({ name, email }) => name ?? email)),
  });
}

/**
 * A missing space is treated as the workspace, which also serves the list of all presentations.
 */
export const EmptyLocation: View<{ space?: SpaceKind; folder?: FolderNode }> = ({ space = "workspace", folder }) => {
  const name = useSub("workspace/current")?.name ?? "";
  const phone = useSub("window/size-class") === "phone";
  const folderText = useFolderText(folder, phone);
  // On a phone only the private space swaps its text; the others keep the one named after the
  // space.
  const spaceText = phone && space === "private" ? "empty/phone-text" : (`empty/${space}-text` as const);
  // Without a current place the button is left out, and with it the mark on the page.
  const place = useSub("dashboard/current-place");
  const action = {
    label: t("action/new-presentation"),
    icon: "plus-small",
    className: "action medium new-presentation",
    onClick: () => dispatch(["dashboard/create-presentation", undefined, { source: "empty-state", via: "click" }]),
  } as const;
  return (
    <EmptyList
      title={t(`empty/${folder ? "folder" : space}`)}
      description={folder ? folderText : t(spaceText, { name })}
      action={place && action}
    />
  );
};

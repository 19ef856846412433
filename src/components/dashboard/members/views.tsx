/*
 * Puts together the page of a workspace's people: the invite form, the tabs for team and guests,
 * search, role filter and list. The route decides the tab, the store supplies the people, and
 * search and filter are local state; together they yield the entries that are drawn, or one of
 * several empty states. While the page is open it also watches for changed member records and has
 * the list fetched again. The page is built anew for each workspace, which the effects that run
 * once rely on.
 */
import { hasRight } from "api/rules/workspace";
import { matching, ROLES, type RoleFilter, teamList } from "app/dashboard/members/core";
import { FailedList } from "components/dashboard/location/empty";
import { InviteForm } from "components/dashboard/members/invitations";
import { PeopleList, type Viewer } from "components/dashboard/members/list";
import { MakeOwnerModal } from "components/dashboard/members/member-row";
import { t } from "components/dashboard/members/texts";
import { Button, IconButton } from "components/kit/controls/button/views";
import { SearchField } from "components/kit/controls/input/search";
import { Link } from "components/kit/controls/link/views";
import { Select } from "components/kit/controls/list/views";
import { Tabs } from "components/kit/controls/tabs/views";
import { CountBadge } from "components/kit/display/badge/views";
import { Callout } from "components/kit/display/callout/views";
import { Hero } from "components/kit/display/hero/views";
import { LoadingView } from "components/kit/display/spinner/views";
import { Popover } from "components/kit/overlays/popover/views";
import { Tcomp } from "components/services/l10n/views";
import { entry } from "lib/config";
import { routeParam } from "lib/router";
import { isValidEmail } from "lib/text/email";
import { useEffect, useMemo, useState } from "react";
import { dispatch } from "store/events";
import { readSub, watchSub } from "store/subs";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

const FILTERS: readonly RoleFilter[] = ["all", ...ROLES];

const RolesHint: View = () => {
  const link = (
    <Link href={entry("manage-workspace-roles-help-uri")} target="_blank">
      {t("members/help")}
    </Link>
  );
  // Guests are explained here along with the real roles, though the role filter doesn't offer
  // them.
  const content = (
    <div className="members-roles-hint">
      <div className="hint-title">{t("members/roles")}</div>
      {[...ROLES, "guest" as const].map((role) => (
        <p key={role}>
          <b>{t(`members/${role}`)}</b> {t(`members/about-${role}`)}
        </p>
      ))}
      <p>
        <Tcomp text={t("members/more-about")} components={{ link }} />
      </p>
    </div>
  );
  // It is interactive and stays open on a click, so that the help link inside can be reached.
  return (
    <Popover placement="right" theme="large" delay={50} interactive hideOnClick={false} content={content}>
      <IconButton name="info" aria-label={t("members/roles")} />
    </Popover>
  );
};

/** `onAllRoles`: a role is filtered for. */
const NobodyFound: View<{ email: string; invites: boolean; onAllRoles?: () => void }> = (props) => {
  const { email, invites, onAllRoles } = props;
  const { status, source } = useSub("workspace/invite-status") ?? {};
  // With both a role and a search text, the person may just be hidden by the filter, so showing
  // all roles is offered before any invitation.
  if (onAllRoles && email) {
    const action = { label: t("members/show-all"), className: "medium", onClick: onAllRoles };
    return <Hero description={t("members/nobody")} action={action} />;
  }
  // Inviting needs the right to do so and a complete address. Any other search, such as part of a
  // name, ends in the plain hint.
  if (!invites || !isValidEmail(email))
    return <Hero title={t("members/nobody")} description={t("members/nobody-hint")} />;
  // The button is busy only for an invitation begun here, not for one sent from the form.
  return (
    <Hero description={t("members/not-here")}>
      <Button
        className="action medium workspace-editors-empty-invite-btn"
        aria-busy={status === "loading" && source === "empty-state"}
        onClick={() => dispatch(["workspace/invite-editor", email, "empty-state"])}
      >
        {t("members/invite-address", { email })}
      </Button>
    </Hero>
  );
};

/** The list is fetched again whenever a member or guest changes; an accepted invitation goes with that. */
function useVisit(): void {
  // The empty dependency list makes this one visit: it is reported once, and the watcher lives
  // until the page goes.
  useEffect(() => {
    dispatch(["analytics/track-event", "workspace/members-viewed"]);
    const stop = watchSub("members/records", [], ({ editors }) => {
      // Whoever was just removed would be refused.
      const ownId = readSub("workspace/current-editor-id");
      // Fetching depends on the viewer still being among the recorded editors.
      if (editors.some(({ editorId }) => editorId === ownId)) dispatch(["workspace/fetch-editors"]);
    });
    // The watcher stops first, then the request states are cleared, so old failure signs don't
    // greet the next visit.
    return () => {
      stop();
      dispatch(["workspace/clear-requests"]);
    };
  }, []);
}

function useTab(workspaceId: string) {
  // Any tab value other than "guests", including none, means the team.
  const wanted = routeParam(useSub("page/shown-route"), "tab") === "guests" ? "guests" : "team";
  const { guests, fetched } = useSub("members/people");
  const recorded = useSub("members/records").guests;
  // Waiting for the fetch keeps a direct visit to the guests tab from being turned away while the
  // list is still empty. Recorded guests count too: with 0 listed and 1 recorded the tab stays,
  // with 0 and 0 it is left.
  const isGone = wanted === "guests" && fetched && guests.length + recorded.length === 0;
  useEffect(() => {
    // Replacing the route keeps the abandoned tab out of the history, where going back would only
    // trigger this again.
    if (isGone) dispatch(["router/navigate-replace", { name: "workspace-editors", params: { workspaceId } }]);
  }, [isGone, workspaceId]);
  return wanted;
}

const People: View<{ workspaceId: string; name: string; viewer: Viewer }> = (props) => {
  const { workspaceId, viewer } = props;
  const { editors, guests, fetched } = useSub("members/people");
  const invitations = useSub("workspace/invitations");
  const status = useSub("dashboard/list-status", "workspace");
  const [query, setQuery] = useState("");
  const [role, setRole] = useState<RoleFilter>("all");
  const tab = useTab(workspaceId);
  useVisit();

  const onTeam = tab === "team";
  const manages = hasRight(viewer.role, "manage-invitations");
  // The search applies to both tabs, but the role only to the team, and invitations are mixed in
  // only there.
  const entries = useMemo(
    () => (onTeam ? teamList(editors, invitations, { query, role }) : matching(query, guests)),
    [onTeam, editors, invitations, guests, query, role],
  );
  // The chosen role survives a switch to the guests, but mustn't count as a filter there, or an
  // empty guest list would offer to show all roles.
  const isFiltered = onTeam && role !== "all";
  // The counts are of all people in a tab, before search or filter. The team's count is of
  // editors, without pending invitations.
  const tabOf = (id: "team" | "guests", count: number) => ({
    id,
    label: (
      <span data-test-id={`${id}-tab`}>
        {t(`members/tab-${id}`)} <CountBadge grey cap={false} count={count} />
      </span>
    ),
  });
  // An empty list is explained by the search or filter first. Failing that, it means failed or
  // still loading, but only until the people have been fetched.
  return (
    <div className="members-page">
      <div className="members-heading">
        <h1 className="dashboard-title truncate">{t("members/title", props)}</h1>
        <RolesHint />
      </div>
      {manages && <InviteForm />}
      {useSub("members/offline") && <Callout icon="offline">{t("members/offline")}</Callout>}
      <div className="members-tabs">
        <Tabs
          tabs={[tabOf("team", editors.length), ...(guests.length > 0 ? [tabOf("guests", guests.length)] : [])]}
          selectedTab={tab}
          onTabChange={(tab) =>
            dispatch(["router/navigate", { name: "workspace-editors", params: { workspaceId, tab } }])
          }
        />
        {(editors.length > 1 || guests.length > 1 || query) && (
          <SearchField small label={t("members/search")} value={query} onChange={setQuery} />
        )}
        {onTeam && (editors.length > 1 || isFiltered) && (
          <Select
            name="workspace/role-filter"
            align="right"
            triggerClassName="small"
            triggerTestId="role-filter"
            options={FILTERS}
            selected={role}
            label={(option) => t(`members/filter-${option}`)}
            onChange={setRole}
          />
        )}
      </div>
      {entries.length > 0 && <PeopleList entries={entries} viewer={viewer} />}
      {entries.length === 0 &&
        (query || isFiltered ? (
          <NobodyFound
            email={query.trim()}
            invites={onTeam && manages}
            onAllRoles={isFiltered ? () => setRole("all") : undefined}
          />
        ) : (
          !fetched && (status === "failed" ? <FailedList /> : <LoadingView />)
        ))}
      <MakeOwnerModal />
    </div>
  );
};

export const MembersPage: View = () => {
  const { workspaceId, editorId, role, name = "" } = useSub("workspace/current") ?? {};
  // Rights and the viewer's own row depend on these three, so nothing is drawn until they are
  // known.
  if (!workspaceId || !editorId || !role) return null;
  // The key discards the search, the role filter and the visit's effects when the workspace
  // changes; without it they would carry over.
  return <People key={workspaceId} workspaceId={workspaceId} name={name} viewer={{ editorId, role }} />;
};

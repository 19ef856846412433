/*
 * Renders the head of a template's details: name, badge of the maker, date and description. The
 * badge shows the creator when templateCreator finds one, and otherwise the current workspace.
 * Until the template is there, only a general label stands as the title, which keeps the heading's
 * id in place. The date is taken from the workspace entry if there is one, else from the template
 * itself.
 */
import { type ListedTemplate, templateCreator } from "app/templates/core";
import { WorkspaceAvatar } from "components/dashboard/workspace/avatar";
import { CreatorAvatar, CreatorLink } from "components/templates/creator";
import { t } from "components/templates/texts";
import { formatDate } from "lib/time";
import { useSub } from "store/views";
import type { Children, View } from "views";

/** The children are the avatar. */
const ProfileBadge: View<{ name: string; info?: string; children: Children }> = ({ name, info, children }) => (
  <span className="profile-badge">
    {children}
    <span className="truncate">
      <b data-test-id="template-details-profile-name">{name}</b>
      <span className="secondary" data-test-id="template-details-badge-info">
        {info}
      </span>
    </span>
  </span>
);

/**
 * Picks between two badges of the same shape; only the creator's is wrapped in CreatorLink.
 */
const Maker: View<{ template: ListedTemplate }> = ({ template }) => {
  const creator = templateCreator(template);
  // Both subscriptions are read before the branch, even though a creator's badge needs neither:
  // React requires the same hooks in the same order on every render.
  const workspace = useSub("workspace/current");
  const count = useSub("templates/workspace").length;
  if (creator) {
    return (
      <CreatorLink creator={creator} testId="creator-badge">
        <ProfileBadge name={creator.name} info={creator.username && `@${creator.username}`}>
          <CreatorAvatar creator={creator} size="big" />
        </ProfileBadge>
      </CreatorLink>
    );
  }
  // Shows nothing until a workspace is known. The count is of all templates listed for the
  // workspace, not of this maker's.
  return (
    workspace && (
      <ProfileBadge name={workspace.name} info={t("template/templates", { count })}>
        <WorkspaceAvatar workspace={workspace} size="big" />
      </ProfileBadge>
    )
  );
};

/** Name, maker, last change, description. */
export const TemplateDetailsHeader: View<{ template?: ListedTemplate }> = ({ template }) => (
  <div className="template-details-header">
    <h1 id="template-details-title" className="template-details-name" data-test-id="template-details-name">
      {template?.name ?? t("details/label")}
    </h1>
    {template && (
      <>
        <div className="template-details-badge" data-test-id="template-details-badge">
          <Maker template={template} />
        </div>
        <p className="template-details-last-update" data-test-id="template-details-last-update-time-stamp">
          {t("details/updated", { date: formatDate(template.entry?.updatedAt ?? template.updatedAt) })}
        </p>
      </>
    )}
    {template?.description && <p className="template-details-description">{template.description}</p>}
  </div>
);

/*
 * Shows a bar above or within an open template that tells whether its changes are published and
 * lets those with the right publish them. The first import is there for its side effects alone.
 */
import "app/templates/fx";
import { hasRight } from "api/rules/workspace";
import { Button } from "components/kit/controls/button/views";
import { SvgIcon } from "components/kit/icon/views";
import { t } from "components/templates/texts";
import { classes } from "headless/attributes";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

/** Publishes the open template; readers see it only while there is something that they may publish. */
export const TemplateInfo: View<{ variant: "editor" | "reader" }> = ({ variant }) => {
  const documentId = useSub("document/current-id") ?? "";
  const publishable = useSub("templates/publishable");
  const publishing = useSub("templates/publishing");
  const workspace = useSub("workspace/current");
  // Without an entry, or with one that names no creator, the current editor stands in. The
  // template then counts as their own in the check of rights below.
  const { createdBy = workspace?.editorId } = useSub("dashboard/document-entry", documentId) ?? {};
  const mayPublish = hasRight(workspace?.role, "manage-templates", createdBy === workspace?.editorId);
  // Stays below all hooks, which must run on every render. The editor's bar remains even without
  // rights, just without its button.
  if (variant === "reader" && !(publishable && mayPublish)) return null;
  // With nothing to publish, the button is disabled and serves as a sign, with a checkmark and
  // "info/published".
  return (
    <div className={classes("template-info", variant === "editor" && "template-info-header")}>
      <b>{t(variant === "editor" ? "info/editing" : "info/reading")}</b>
      <span className="secondary truncate" role="status">
        {t(publishable ? "info/publishable" : "info/published-text")}
      </span>
      {mayPublish && (
        <div className="template-info-action">
          <Button
            className="small has-icon"
            testId="publish-template-button"
            disabled={!publishable}
            aria-busy={publishing}
            onClick={() => dispatch(["templates/publish", documentId])}
          >
            {!publishable && <SvgIcon name="checkmark" size="small" className="action" />}
            {t(publishable ? "info/publish" : "info/published")}
          </Button>
        </div>
      )}
    </div>
  );
};

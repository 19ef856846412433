/*
 * Small pieces shared by the views of the version history: who made a change, and what stands in
 * for an answer that is still on its way or has failed. `Waiting` takes the `failed` and `retry`
 * of an `Answer`, so callers can spread one into it.
 */
import { nameOf } from "app/collaboration/users/core";
import { t } from "app/collaboration/version-history/texts";
import { Avatar } from "components/kit/display/avatar/views";
import { LoadFailure } from "components/kit/display/hero/views";
import { LoadingView } from "components/kit/display/spinner/views";
import { SvgIcon } from "components/kit/icon/views";
import type { EditorId } from "model/types";
import { useSub } from "store/views";
import type { View } from "views";

/** Avatar and name. */
export const Author: View<{ editorId: EditorId }> = ({ editorId }) => {
  // May be unknown, which gives a general name and the icon. A known person without a picture
  // keeps their name but gets the icon too.
  const person = useSub("users/by-editor-id", editorId);
  const name = nameOf(person) ?? t("history/somebody");
  return (
    <span className="versioning-author">
      {person?.picture ? (
        <Avatar
          className="tiny versioning-avatar"
          aria-hidden
          name={name}
          picture={person.picture}
          color={person.color}
        />
      ) : (
        <SvgIcon name="deleted-user-avatar" className="versioning-avatar" />
      )}
      <b className="truncate">{name}</b>
    </span>
  );
};

/** In the place of what the backend hasn't told yet. */
export const Waiting: View<{ failed: boolean; retry: () => void }> = ({ failed, retry }) =>
  failed ? (
    <LoadFailure title={t("history/failed")} description={t("history/failed-text")} onRetry={retry} />
  ) : (
    <LoadingView />
  );

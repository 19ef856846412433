/*
 * Offers to connect Slack, beside the comments or the notifications. `SlackNudge` checks the
 * feature flag, asks for the status and waits until the "slack/status" sub is registered; only
 * then does it mount `Nudge`, which reads that status and the dismissed hints. Connecting and
 * dismissing are dispatched, and the nudge goes once the store reflects them.
 */
import { translator } from "app/services/l10n";
import { Button, IconButton } from "components/kit/controls/button/views";
import { SvgIcon } from "components/kit/icon/views";
import { Transition } from "components/kit/layout/transition/views";
import { useEffect } from "react";
import { dispatch } from "store/events";
import { isRegistered } from "store/subs";
import { useAreas, useSub } from "store/views";
import type { View } from "views";
import "./slack-nudge.css";

/**
 * One hint for both places, so dismissing the nudge in one hides it in the other as well.
 */
const HINT = "slack-notifications";

const t = translator({
  "slack-nudge/comments": "Hear of new comments in Slack",
  "slack-nudge/notifications": "Get these notifications in Slack",
  "slack-nudge/connect": "Connect Slack",
  "slack-nudge/dismiss": "Don't show this again",
});

interface NudgeProps {
  readonly place: "comments" | "notifications";
}

const Nudge: View<NudgeProps> = ({ place }) => {
  // While there is no status yet nothing is shown, so that the nudge doesn't flash up for those
  // already connected.
  const status = useSub("slack/status");
  const dismissed = useSub("preferences/all").dismissedHints.includes(HINT);
  // Keeps the two places apart in ids and classes, as in "comments-slack-nudge-dismissal".
  const name = `${place}-slack-nudge`;
  return (
    <Transition id={`${name}-dismissal`} animation="scale-up" timeout={300}>
      {status && !status.connected && !dismissed && (
        <div className={`slack-nudge ${name}`}>
          <div className="slack-nudge-logo">
            <SvgIcon name="slack-mark" size="medium-large" className="white" />
          </div>
          <div className="slack-nudge-text">
            <p className="slack-nudge-title">{t(`slack-nudge/${place}`)}</p>
            <Button className="small action transparent" onClick={() => dispatch(["slack/install"])}>
              {t("slack-nudge/connect")}
            </Button>
          </div>
          <IconButton
            name="close-small"
            className="small"
            testId={`${name}-dismiss-button`}
            aria-label={t("slack-nudge/dismiss")}
            onClick={(event) => {
              // Keeps the click from handlers on the elements around the nudge.
              event.stopPropagation();
              dispatch(["preferences/dismiss-hint", HINT]);
            }}
          />
        </div>
      )}
    </Transition>
  );
};

/** Offers the chat integration, until it is connected or waved away. */
export const SlackNudge: View<NudgeProps> = ({ place }) => {
  useAreas();
  const isOffered = useSub("feature-flags/enabled", "slack-integration");
  // Asks on mount and again if the flag turns on later; without the flag no request is dispatched.
  useEffect(() => {
    if (isOffered) dispatch(["slack/fetch-status"]);
  }, [isOffered]);
  // `Nudge` subscribes to "slack/status" unconditionally, as hooks must be, so it is a component
  // of its own that isn't mounted before the sub exists.
  return isOffered && isRegistered("slack/status") && <Nudge place={place} />;
};

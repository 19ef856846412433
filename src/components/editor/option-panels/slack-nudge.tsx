/*
 * Asks for the state of the chat integration when mounted, and shows an offer to connect it as
 * long as it is known to be unconnected and the hint has not been dismissed. Connecting and
 * dismissing are both dispatched, and the offer goes when the store's answer changes.
 */
import { t } from "app/editor/option-panels/texts";
import { Button, IconButton } from "components/kit/controls/button/views";
import { SvgIcon } from "components/kit/icon/views";
import { Transition } from "components/kit/layout/transition/views";
import { useEffect } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

/**
 * The same key is looked up among the dismissed hints and sent on dismissal, so both must use this
 * constant.
 */
const HINT = "slack-notifications";

/** Offers the chat integration above the comments. */
export const CommentsSlackNudge: View = () => {
  // While the status is missing nothing is shown, so a connected person does not see the offer
  // flash up.
  const status = useSub("slack/status");
  const dismissed = useSub("preferences/all").dismissedHints.includes(HINT);
  useEffect(() => dispatch(["slack/fetch-status"]), []);
  // The transition stays mounted around the condition, so that it can animate the offer as it
  // leaves.
  return (
    <Transition id="comments-slack-nudge-dismissal" animation="scale-up" timeout={300}>
      {status && !status.connected && !dismissed && (
        <div className="comments-slack-nudge">
          <div className="comments-slack-nudge-content">
            <div className="comments-slack-nudge-logo">
              <SvgIcon name="slack-mark" size="medium-large" className="white" />
            </div>
            <div className="comments-slack-nudge-text">
              <p className="comments-slack-nudge-title">{t("bar/slack-title")}</p>
              <Button className="small action transparent" onClick={() => dispatch(["slack/install"])}>
                {t("bar/slack-connect")}
              </Button>
            </div>
            <IconButton
              name="close-small"
              className="small comments-slack-nudge-dismiss-button"
              testId="comments-slack-nudge-dismiss-button"
              aria-label={t("bar/slack-dismiss")}
              onClick={(event) => {
                // Keeps the click from reaching handlers on the elements around the offer.
                event.stopPropagation();
                dispatch(["preferences/dismiss-hint", HINT]);
              }}
            />
          </div>
        </div>
      )}
    </Transition>
  );
};

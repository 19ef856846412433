/*
 * Lays out the bar above the deck on the presenting page: the way back, title, place, people, and
 * the share and edit buttons. What the bar shows about people and place comes from the store,
 * while the title, the slide and the handlers come from the parent. The share button opens a panel
 * that gets the same title and slide as the bar, so its link follows the current slide.
 */
import { t } from "app/presenting/texts";
import { PresenterAvatars } from "components/collaboration/presence/presenter-avatars";
import { Button, IconButton } from "components/kit/controls/button/views";
import { SvgIcon } from "components/kit/icon/views";
import { Tooltip } from "components/kit/overlays/popover/views";
import { ShareContent } from "components/presenting/player/panels";
import { StatusPill } from "components/presenting/player/status-pill";
import { Popover, PopoverAnchoredPanel, PopoverButton } from "headless/popover";
import { entry } from "lib/config";
import type { SlideId } from "model/types";
import { useSub } from "store/views";
import type { View } from "views";

interface TopBarProps {
  readonly title: string;
  readonly slideId: SlideId;
  /**
   * Called without a slide it gives the link to the whole presentation.
   */
  readonly shareLinkFn: (slideId?: SlideId) => string;
  /** Absent: no button, as for the next one. */
  readonly onEdit?: () => void;
  readonly onBackToDashboard?: () => void;
}

/** Of the presenting page: title, people, share and edit buttons. */
export const TopBar: View<TopBarProps> = ({ onEdit, onBackToDashboard, ...sharing }) => {
  // While this is empty, both the pill and the avatars stay away, for both need the state as their
  // props.
  const follow = useSub("multipresenter/state");
  const location = useSub("presenting/location-name");
  // May be missing; the share panel then leaves out the line that names the sharer.
  const sharerName = useSub("presenting/sharer");
  // One text for both the tooltip and the label for screen readers, as the button itself shows
  // only an icon.
  const back = t("frame/presentations");
  // `sharing` is every prop but the two handlers taken out above, and it goes to the share panel
  // as a whole. A new prop of the bar would land there as well unless it is taken out too.
  return (
    <header className="player-top-bar">
      {onBackToDashboard && (
        <Tooltip label={back} delay={0} placement="bottom-start">
          <IconButton
            name="dashboard-filled-player-medium"
            testId="back-to-dashboard"
            aria-label={back}
            onClick={onBackToDashboard}
          />
        </Tooltip>
      )}
      {/* The desktop's tab shows the title. */}
      {!entry("desktop-app") && <h1 className="player-top-bar-title truncate">{sharing.title}</h1>}
      {location && <span className="player-top-bar-location secondary truncate">{location}</span>}
      {follow && <StatusPill {...follow} />}
      <div className="player-top-bar-actions">
        {follow && <PresenterAvatars state={follow} />}
        <Popover className="player-panel-root">
          <PopoverButton as={Button} className="transparent has-icon player-top-bar-button">
            <SvgIcon name="arrow-share-filled-medium" />
            {t("player/share")}
          </PopoverButton>
          <PopoverAnchoredPanel
            unmount
            position="bottom-right"
            delta={[5, 0]}
            className="player-panel topbar-share-modal popover no-padding drop-in-animation"
          >
            <ShareContent {...sharing} sharerName={sharerName} />
          </PopoverAnchoredPanel>
        </Popover>
        {onEdit && (
          <Button className="transparent has-icon player-top-bar-button" testId="player-edit-btn" onClick={onEdit}>
            <SvgIcon name="edit-filled-player-medium" />
            {t("player/edit")}
          </Button>
        )}
      </div>
    </header>
  );
};

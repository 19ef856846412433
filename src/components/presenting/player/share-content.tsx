/*
 * Lets a person copy a link, with a switch between the whole presentation and the slide on show.
 * The link is worked out anew in every render, and the outcome of copying is stored with the link
 * it was for, so label and error message belong to the link now on offer.
 */
import { t } from "app/presenting/texts";
import { Button } from "components/kit/controls/button/views";
import { Checkbox } from "components/kit/controls/checkbox/views";
import { useWindow } from "headless/window";
import type { SlideId } from "model/types";
import { useId, useState } from "react";
import type { View } from "views";

export interface ShareProps {
  readonly title?: string;
  readonly slideId: SlideId;
  readonly sharerName?: string;
  readonly shareLinkFn: (slideId?: SlideId) => string;
}

/** Copies the link to the presentation, or to the slide. */
export const ShareContent: View<ShareProps> = ({ title, slideId, sharerName, shareLinkFn }) => {
  const { navigator } = useWindow();
  const id = useId();
  const [toSlide, setToSlide] = useState(false);
  // Undefined until the first attempt has ended, then the link that was tried and whether it
  // reached the clipboard.
  const [outcome, setOutcome] = useState<{ link: string; copied: boolean }>();
  const link = shareLinkFn(toSlide ? slideId : undefined);
  // After the presentation's link is copied, turning the switch on gives another link, so this is
  // undefined and the button offers to copy again. Turning it off brings "copied" back.
  const copied = outcome?.link === link ? outcome.copied : undefined;

  async function copy(): Promise<void> {
    try {
      // A refused permission rejects here, and a browser without navigator.clipboard throws; both
      // end in the catch, which shows the link as text.
      await navigator.clipboard.writeText(link);
      setOutcome({ link, copied: true });
    } catch {
      setOutcome({ link, copied: false });
    }
  }

  return (
    <div className="share-content">
      <div data-test-id="player-share-title">
        <b>{title}</b>
        {sharerName && <p className="secondary">{t("player/shared-by", { name: sharerName })}</p>}
      </div>
      <label className="share-content-row" htmlFor={id}>
        {t("player/link-to-slide")}
        <Checkbox id={id} switch checked={toSlide} onChange={setToSlide} />
      </label>
      <Button className="action big full" testId="copy-link-btn" aria-live="polite" onClick={copy}>
        {t(copied ? "player/link-copied" : "player/copy-link")}
      </Button>
      {copied === false && (
        <p className="secondary" role="alert">
          {t("player/copy-failed")} <span className="share-content-link">{link}</span>
        </p>
      )}
    </div>
  );
};

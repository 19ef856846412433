/*
 * Shows an emoji picker that is fetched on demand, with a button below it for choosing none. An
 * effect loads the library and its data, builds the picker and puts it into an element that React
 * leaves empty, while the status decides whether a spinner or an error stands beside it. Both ways
 * of choosing end in onSelect.
 */
import { t } from "components/dashboard/modals/texts";
import { Button } from "components/kit/controls/button/views";
import { Spinner } from "components/kit/display/spinner/views";
import { useEventCallback } from "headless/refs";
import { useEffect, useRef, useState } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

const loadPicker = () => Promise.all([import("emoji-mart"), import("@emoji-mart/data")]);

/** Without an emoji: the person wants none. */
export const EmojiPicker: View<{ onSelect: (emoji?: string) => void }> = ({ onSelect }) => {
  const place = useRef<HTMLDivElement>(null);
  const [status, setStatus] = useState<"loading" | "shown" | "failed">("loading");
  const theme = useSub("window/appearance");
  const onEmojiSelect = useEventCallback(({ native }: { native: string }) => onSelect(native));

  // Runs again when the theme changes, and replaceChildren then swaps the old picker for the new
  // one. Without isWanted, a load that ends after the cleanup would still insert its picker,
  // perhaps with the former theme.
  useEffect(() => {
    let isWanted = true;
    loadPicker().then(
      ([{ Picker }, { default: data }]) => {
        if (!isWanted) return;
        const options = { perLine: 7, previewPosition: "none", skinTonePosition: "none", autoFocus: true };
        // The picker is a custom element, though its types don't say so.
        place.current?.replaceChildren(new Picker({ ...options, data, theme, onEmojiSelect }) as unknown as Node);
        setStatus("shown");
      },
      () => setStatus("failed"),
    );
    return () => {
      isWanted = false;
    };
  }, [theme, onEmojiSelect]);

  // Listening in the capture phase catches Escape on its way down, before the picker can stop it.
  return (
    // The picker keeps Escape to itself.
    <div
      className="emoji-picker-container"
      onKeyDownCapture={({ key }) => key === "Escape" && dispatch(["popover/close"])}
    >
      <div className="emoji-picker-place">
        <div ref={place} />
        {status === "loading" && <Spinner />}
        {status === "failed" && <p className="secondary">{t("name/emoji-failed")}</p>}
      </div>
      <div className="emoji-picker-footer">
        <Button className="emoji-picker-reset-button transparent full" onClick={() => onSelect()}>
          {t("name/no-emoji")}
        </Button>
      </div>
    </div>
  );
};

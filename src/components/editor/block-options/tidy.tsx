import { t } from "app/editor/design-panel/texts";
import { isTidyPreviewed } from "app/editor/operations/edit";
import { endPreview } from "components/editor/block-options/selection";
import { LabelledRow } from "components/editor/inspector/views";
import { IconButton } from "components/kit/controls/button/views";
import { Tooltip } from "components/kit/overlays/popover/views";
import { useEffect, useRef } from "react";
import { dispatch } from "store/events";
import { getState } from "store/state";
import { useSub } from "store/views";
import type { View } from "views";

/** Also when the selection that it showed has gone. */
function endTidyPreview(): void {
  if (isTidyPreviewed(getState())) endPreview();
}

/** For a button that shows the tidy selection while the pointer is on it; nothing where there is nothing to tidy. */
export function useTidy(source: string) {
  const state = useSub("editor/tidy-state");
  const hovered = useRef(false);
  // A button that goes away under the pointer is never left.
  useEffect(() => () => void (hovered.current && endTidyPreview()), []);
  if (!state) return undefined;
  const done = state === "tidy";
  return {
    done,
    hint: { label: t(done ? "panel/tidy-done" : "panel/tidy-hint"), shortcut: done ? undefined : "Space" },
    button: {
      "aria-disabled": done,
      onPointerEnter() {
        hovered.current = true;
        if (!done) dispatch(["editor/preview-tidy"]);
      },
      onPointerLeave() {
        hovered.current = false;
        endTidyPreview();
      },
      onClick: () => done || dispatch(["editor/tidy", { source, via: "click" }]),
    },
  };
}

export const TidyRow: View = () => {
  const tidy = useTidy("design-panel");
  if (!tidy) return null;
  const { onClick, ...button } = tidy.button;
  return (
    <LabelledRow label={t("panel/tidy")} alignRight onClick={onClick}>
      <Tooltip {...tidy.hint} placement="top">
        <IconButton
          name="tidy-new"
          className="small"
          iconClassName={[tidy.done && "faded"]}
          testId="design-panel-tidy-btn"
          aria-label={t("panel/tidy")}
          {...button}
        />
      </Tooltip>
    </LabelledRow>
  );
};

import { t } from "app/editor/option-panels/texts";
import { keyCaps } from "components/frame/shortcuts/views";
import { IconButton } from "components/kit/controls/button/views";
import { Tooltip } from "components/kit/overlays/popover/views";
import type { Children, View } from "views";
import "./styles.css";

/** Label and close button of a side panel. What scrolls below it has the class "option-panel-body". */
export const PanelHeader: View<{ testId: string; label: Children; onClose: () => void }> = ({
  testId,
  label,
  onClose,
}) => (
  <div className="option-panels-panel-header" data-test-id={testId}>
    <h2 className="option-panels-panel-header-label">{label}</h2>
    <Tooltip label={t("common/close")} shortcut={keyCaps("mod .")} placement="bottom-end">
      <IconButton
        name="revoke"
        className="option-panels-panel-header-close"
        aria-label={t("common/close")}
        onClick={() => onClose()}
      />
    </Tooltip>
  </div>
);

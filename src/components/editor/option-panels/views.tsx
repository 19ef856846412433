import type { OptionPanelId } from "app/editor/option-panels/core";
import { t } from "app/editor/option-panels/texts";
import { CommentsPanel } from "components/collaboration/comments/lazy";
import { DesignPanel } from "components/editor/design-panel/panel";
import { OptionBar } from "components/editor/option-panels/bar";
import { PanelHeader } from "components/editor/option-panels/header";
import { NotesPanel } from "components/text/notes/panel";
import { classes } from "headless/attributes";
import { useState } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

const AnimationsPanel: View = () => (
  <>
    <PanelHeader
      testId="animations-panel-header"
      label={t("bar/animations")}
      onClose={() => dispatch(["option-panels/open"])}
    />
    <p className="panel-section secondary">{t("bar/no-animations")}</p>
  </>
);

/** Each brings its header and its body. */
const sidePanels: Readonly<Record<OptionPanelId, View>> = {
  design: DesignPanel,
  animations: AnimationsPanel,
  comments: CommentsPanel,
  "speaker-notes": NotesPanel,
};

const SidePanel: View<{ Panel: View }> = ({ Panel }) => {
  const [scrolled, setScrolled] = useState(false);
  return (
    <aside
      className={classes("option-panel", scrolled && "scrolled")}
      // They press the button that has the focus, and leave the slide alone.
      data-override-shortcuts="enter space"
      onScrollCapture={({ target }) => {
        if ((target as Element).matches(".option-panel > *")) setScrolled((target as Element).scrollTop > 0);
      }}
    >
      <Panel />
    </aside>
  );
};

/** The bar of toggles at the right edge of the editor, with the open panel beside it. */
export const OptionPanels: View = () => {
  const open = useSub("option-panels/open-panel");
  const Panel = open && sidePanels[open];
  return (
    <>
      {Panel && <SidePanel key={open} Panel={Panel} />}
      <OptionBar />
    </>
  );
};

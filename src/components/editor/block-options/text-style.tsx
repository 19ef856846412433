/*
 * Shows the selection's text style on a button that opens the list of styles, with the actions for
 * a changed style beside it. The list reports its current style to the trigger, which turns it
 * into a label.
 */
import type { SelectionContext } from "app/editor/design-panel/core";
import { t } from "app/editor/design-panel/texts";
import { blockLabel } from "app/slides/block/label";
import { TextStyleSelect } from "components/editor/insert-popovers/text-style-select";
import { Row, Section } from "components/editor/inspector/views";
import { Button } from "components/kit/controls/button/views";
import { SvgIcon } from "components/kit/icon/views";
import { StyleChangedActions } from "components/text/styles/views";
import type { TextStyleName } from "model/types";
import type { View } from "views";

/**
 * Undefined stands for a selection without one single style, and gives the word for mixed, so the
 * button has a label in that case too.
 */
export const textStyleLabel = (style?: TextStyleName) => (style ? blockLabel(style) : t("panel/mixed"));

export const TextStyleSection: View<SelectionContext> = ({ blocks, ids, source }) => (
  <Section title={t("panel/text-style")}>
    <Row className="split text-style-row">
      <TextStyleSelect
        name="design-panel/text-style"
        source={source}
        trigger={(style) => (
          <Button className="select small full" testId="inspector-text-type">
            <span className="select-label">{textStyleLabel(style)}</span>
            <SvgIcon name="arrow-down-small" />
          </Button>
        )}
      />
      <StyleChangedActions blocks={blocks} ids={ids} source={source} />
    </Row>
  </Section>
);

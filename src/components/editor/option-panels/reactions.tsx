/*
 * Shows a slide's reactions as a button per type, followed by a menu that offers the same types.
 * Both are drawn from one list built from the known types, the reactions given and the current
 * editor's id, so a button and its menu entry share their name, state and toggle. A click only
 * dispatches; the new counts come back through the store, and a button animates when its own count
 * has risen.
 */
import type { Reaction } from "api/objects";
import { type ReactionType, reactionTypes } from "api/rules/comments";
import { reactorNames } from "app/editor/option-panels/reactions";
import { t } from "app/editor/option-panels/texts";
import { BESIDE_BAR } from "components/editor/option-panels/pieces";
import { LabelledToggle, RoundToggle } from "components/editor/option-panels/toggle";
import { SvgIcon } from "components/kit/icon/views";
import { NamedPopover, Popover, Tooltip } from "components/kit/overlays/popover/views";
import { classes } from "headless/attributes";
import type { EditorId, SlideId } from "model/types";
import { useState } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";
import "components/kit/display/emoji.css";

interface ReactionProps {
  readonly type: ReactionType;
  readonly glyph: string;
  readonly reactions: readonly Reaction[];
  readonly ownId?: EditorId;
  readonly own: boolean;
  readonly name: string;
  readonly toggle: () => void;
}

/**
 * Hovering lists who reacted, and a click gives or takes back the current editor's own reaction.
 * At 0 the button is marked empty, at 1 it shows the glyph alone, and from 2 on the number as
 * well.
 */
const ReactionButton: View<ReactionProps> = ({ glyph, reactions, ownId, own, name, toggle }) => {
  const count = reactions.length;
  // Starts with the count at mount and nothing risen, so reactions that were there already do not
  // animate.
  const [seen, setSeen] = useState({ count, risen: false });
  // Compares during render, and the guard is what ends it: once the count is stored, the next pass
  // sets nothing. Going from 2 to 3 stores risen as true; going from 3 to 2 stores false. The
  // glyph's key is the count, so each change mounts it afresh and the animation can play again.
  if (seen.count !== count) setSeen({ count, risen: count > seen.count });
  const people = (
    <>
      <span className="tooltip-reactions-text">{reactorNames(reactions, ownId)}</span>
      <br />
      <span className="tooltip-reactions-reacted-with">{t("bar/reacted-with")}</span>{" "}
      <span className="tooltip-reactions-reaction-icon emoji">{glyph}</span>
    </>
  );
  return (
    <Popover placement="left" delay={350} maxWidth={200} content={people}>
      <button
        type="button"
        className={classes("reaction-holder", count === 0 && "empty", count > 1 && "several", own && "own")}
        aria-label={name}
        onClick={toggle}
      >
        <span key={count} className={classes("reaction-icon emoji", seen.risen && "animate")}>
          {glyph}
        </span>
        {count > 1 && <span className="reaction-label">{count}</span>}
      </button>
    </Popover>
  );
};

const ReactionChoice: View<ReactionProps> = ({ type, glyph, own, name, toggle }) => (
  <Tooltip label={name} placement="left" onTop>
    <button
      type="button"
      className={classes("popover-item reaction-popover-item", own && "selected")}
      aria-label={name}
      onClick={toggle}
    >
      <div className={classes("large emoji", type)}>{glyph}</div>
    </button>
  </Tooltip>
);

export const SlideReactions: View<{ slideId: SlideId }> = ({ slideId }) => {
  const given = useSub("option-panels/reactions", slideId);
  const ownId = useSub("workspace/current-editor-id");
  const open = useSub("popover/open-name") === "reactions";
  const all = [...reactionTypes].map(([type, glyph]): ReactionProps => {
    // A type nobody has used, or reactions that have not come, give an empty list, so every known
    // type still gets its button and its place in the menu.
    const reactions = given?.[type] ?? [];
    const own = reactions.some(({ editorId }) => editorId === ownId);
    // One event serves both directions; the name in the next line tells the person which of them a
    // click will mean.
    const toggle = () => dispatch(["comments/toggle-reaction", type, slideId, { source: "option-bar" }]);
    return { type, glyph, reactions, ownId, own, toggle, name: t(own ? "bar/take-back" : "bar/react-with", { glyph }) };
  });
  // The slide id is part of each button's key below. Moving from a slide with 1 reaction to one
  // with 4 therefore mounts new buttons instead of animating a rise.
  return (
    <LabelledToggle label={t("bar/react")} selected={open} bubbleClassName="reactions">
      {all.map((one) => (
        <ReactionButton key={`${slideId} ${one.type}`} {...one} />
      ))}
      <NamedPopover
        name="reactions"
        className="reaction-popover"
        {...BESIDE_BAR}
        minWidth={0}
        closeOnClick
        content={all.map((one) => <ReactionChoice key={one.type} {...one} />)}
        trigger={
          <RoundToggle title={t("bar/react")} selected={open} testId="reactions-toggle">
            <SvgIcon name={open ? "reaction-filled-medium" : "reaction"} />
          </RoundToggle>
        }
      />
    </LabelledToggle>
  );
};

import { DrawBoundary } from "components/slides/block/boundary";
import { readOnlyViews } from "components/slides/block/registry";
import { RenderBlock } from "components/slides/block/render";
import { cornerStyle, frameStyle, mirrorTransform } from "components/slides/block/style";
import type {
  BlockViewProps,
  ChildProps,
  DrawnBlock,
  DrawnGroup,
  Marks,
  SlideContext,
} from "components/slides/block/types";
import { classes } from "headless/attributes";
import { isEqual } from "lib/equal";
import { isFlippedX, isFlippedY, REFERENCE_WIDTH, rectHeight, rectWidth, scaleRect } from "lib/geometry";
import { isMobileDevice, isSafari } from "lib/navigator";
import { canFlip, withDefaults } from "model/block/core";
import { wholeSlide } from "model/slide-size";
import type { BlockType, EdgeRect } from "model/types";
import { memo, type SyntheticEvent } from "react";
import type { Children, Style, View } from "views";
import "./styles.css";

type Stacked = SlideContext & { readonly zIndex?: number };

export function blockViewProps(block: DrawnBlock, context: SlideContext): BlockViewProps {
  const background = block.id === context.backgroundImage && ["image", "video", "sticker"].includes(block.type);
  const rect = scaleRect(background ? wholeSlide : block.frame, context.slideWidth);
  return {
    ...context,
    block: withDefaults(block),
    width: rectWidth(rect),
    height: rectHeight(rect),
    scale: context.slideWidth / REFERENCE_WIDTH,
    background,
  };
}

/** Safari draws small scaled text badly unless it has a layer of its own. */
const SafariBlockScaler: View<{ type: BlockType; children: Children }> = ({ type, children }) =>
  ["text", "shape", "table", "chart"].includes(type) && (isSafari() || isMobileDevice()) ? (
    <div className="safari-block-scaler-up">
      <div className="safari-block-scaler-down">{children}</div>
    </div>
  ) : (
    children
  );

/** Restacking changes the wrapper alone. */
const BlockContent = memo((props: BlockViewProps) => {
  const Content = props.renderBlock ?? RenderBlock;
  if (props.dummyBlocks) return <div className="dummy-block">DUMMY</div>;
  return (
    <SafariBlockScaler type={props.block.type}>
      <Content {...props} />
    </SafariBlockScaler>
  );
}, isEqual);

/** Only the innermost block learns that the pointer has come. */
const stopPropagation = (event: SyntheticEvent) => event.stopPropagation();

function markedProps(
  entity: Marks & { readonly id: string },
  own: readonly (string | false | undefined)[],
  style: Style,
) {
  return {
    className: classes(
      "position",
      own,
      entity.preRender && "pre-render",
      entity.interactive && "block-interactive",
      entity.highlightable && "block-highlightable",
      entity.highlight && "block-highlighted",
    ),
    "data-test-id": entity.id,
    style,
    onClick: typeof entity.onClick === "function" ? entity.onClick : undefined,
    onPointerOver: stopPropagation,
  };
}

function placeStyle(entity: DrawnBlock | DrawnGroup, { slideWidth, preview }: SlideContext): Style {
  const { highlight } = entity;
  const placed = frameStyle(entity, slideWidth, highlight);
  return preview && !highlight ? { ...placed, ...cornerStyle(entity, slideWidth) } : placed;
}

function wrapperStyle({ block, background, ...context }: BlockViewProps, zIndex: number | undefined): Style {
  // The views of these three apply it themselves, with the rest of their style.
  const opacity = ["table", "chart", "text"].includes(block.type) ? undefined : block.opacity;
  if (!background) return { ...placeStyle(block, context), position: "absolute", zIndex, opacity };
  const transform = mirrorTransform(block);
  return { position: "absolute", inset: 0, zIndex: 0, transition: "none", pointerEvents: "none", transform, opacity };
}

/** A block in its place, turned, mirrored and stacked. */
export const BlockView: View<Stacked & { block: DrawnBlock }> = ({ block, zIndex, ...context }) => {
  const props = blockViewProps(block, context);
  // Any other word could borrow a rule of the application.
  const typeClass = Object.hasOwn(readOnlyViews, block.type) && block.type;
  const own = [typeClass, block.type === "text" && block.autoResize && "auto-resizable"];
  const wrapper = markedProps(block, own, wrapperStyle(props, zIndex));
  // A new recording gets a new player.
  const recording = block.type === "clip" ? (block.playback?.clip.id ?? block.clip?.camera.playbackId) : undefined;
  return (
    <div {...(context.blockPropsFn?.(wrapper, block) ?? wrapper)}>
      <BlockContent key={recording} {...props} />
    </div>
  );
};

/** What can't be mirrored is turned back inside a mirrored group, so that it stays readable. */
function upright(member: DrawnBlock, groupFrame: EdgeRect): DrawnBlock {
  if (canFlip(member)) return member;
  const { xStart, xEnd, yStart, yEnd } = member.frame;
  const frame = {
    ...(isFlippedX(groupFrame) ? { xStart: xEnd, xEnd: xStart } : { xStart, xEnd }),
    ...(isFlippedY(groupFrame) ? { yStart: yEnd, yEnd: yStart } : { yStart, yEnd }),
  };
  return { ...member, frame };
}

export const GroupView: View<Stacked & { group: DrawnGroup }> = ({ group, zIndex, ...context }) => {
  const wrapper = markedProps(group, ["group-position"], {
    ...placeStyle(group, context),
    position: "absolute",
    zIndex,
    "--group-mirror": `${isFlippedX(group.frame) ? -1 : 1} ${isFlippedY(group.frame) ? -1 : 1}`,
  });
  const members = group.children.map((member) => upright(member, group.frame));
  return (
    <div {...(context.blockPropsFn?.(wrapper, group) ?? wrapper)}>
      <StackedChildren {...context} backgroundImage={undefined} entities={members} />
    </div>
  );
};

export const ChildView: View<ChildProps> = ({ entity, ...context }) => (
  // Without a usable frame there is no place where a placeholder could stand.
  <DrawBoundary subject={entity} fallback={null} onError={context.onError}>
    {entity.kind === "group" ? <GroupView {...context} group={entity} /> : <BlockView {...context} block={entity} />}
  </DrawBoundary>
);

/** Compared by value: a slide is resolved anew with every change, and only what differs is to be drawn again. */
const Child = memo(({ renderChild: Content = ChildView, ...props }: ChildProps) => <Content {...props} />, isEqual);

/** Lowest first. They stand in the page by id, so restacking moves no element and restarts no video. */
export const StackedChildren: View<SlideContext & { entities: readonly (DrawnBlock | DrawnGroup)[] }> = ({
  entities,
  arrangeChildren,
  ...context
}) => {
  const children = entities
    .map((entity, index) => ({ entity, zIndex: index + 1 }))
    .filter(({ entity }) => entity.kind === "block" || entity.kind === "group")
    .sort((a, b) => (a.entity.id < b.entity.id ? -1 : 1))
    .map((child) => <Child key={child.entity.id} {...context} {...child} />);
  return arrangeChildren ? arrangeChildren(children) : children;
};

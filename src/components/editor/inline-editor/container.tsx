import { DesignPanelToggle } from "components/editor/design-panel/views";
import { inlineEditorPosition, MARGIN, type Viewport } from "components/editor/inline-editor/positioning";
import { useResizeObserver } from "components/kit/hooks";
import { classes } from "headless/attributes";
import type { SyntheticEvent } from "react";
import { useSub } from "store/views";
import type { Children, View } from "views";
import "./styles.css";

/** The slide under the bar must not take these for its own. */
const keep = (event: SyntheticEvent) => event.stopPropagation();
const KEPT = { onPointerDown: keep, onMouseDown: keep, onClick: keep, onDoubleClick: keep, onContextMenu: keep };

/** A bar at its place, invisible until it has been measured; the design panel's button ends it. */
export const InlineEditorContainer: View<{
  target: Parameters<typeof inlineEditorPosition>[0];
  label: string;
  source: string;
  className?: string;
  testId?: string;
  children: Children;
}> = ({ target, label, source, className, testId, children }) => {
  const [ref, size] = useResizeObserver();
  const viewport: Viewport = {
    area: useSub("editor/area-size"),
    slide: useSub("canvas/size"),
    editor: { width: size?.[0] ?? 0, height: size?.[1] ?? 0 },
  };
  const { x, y } = inlineEditorPosition(target, viewport);
  return (
    <div
      ref={ref}
      className="inline-editor-container"
      data-test-id={testId}
      style={{
        transform: `translate(${x}px, ${y}px)`,
        maxWidth: viewport.area.width - 2 * MARGIN,
        visibility: size ? undefined : "hidden",
      }}
    >
      <div
        role="toolbar"
        aria-label={label}
        className={classes("inline-editor", className)}
        data-override-shortcuts="enter space"
        {...KEPT}
      >
        {children}
        <span className="toolbar-divider" />
        <DesignPanelToggle source={source} />
      </div>
    </div>
  );
};

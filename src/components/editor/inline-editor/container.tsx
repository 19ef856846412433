import { DesignPanelToggle } from "components/editor/design-panel/views";
import { MARGIN, type Place, type Viewport } from "components/editor/inline-editor/positioning";
import { observeSize } from "components/kit/hooks/size";
import { classes } from "headless/attributes";
import { type HTMLAttributes, type SyntheticEvent, useLayoutEffect, useState } from "react";
import { flushSync } from "react-dom";
import { useSub } from "store/views";
import type { Children, View } from "views";
import "./styles.css";

/** The slide under the bar must not take these for its own. */
const keep = (event: SyntheticEvent) => event.stopPropagation();
const KEPT = { onPointerDown: keep, onMouseDown: keep, onClick: keep, onDoubleClick: keep, onContextMenu: keep };

/** A bar at its place, invisible until it has been measured; the design panel's button ends it. */
export const InlineEditorContainer: View<{
  position: (viewport: Viewport) => Place;
  handlers?: HTMLAttributes<HTMLElement>;
  label: string;
  source: string;
  className?: string;
  testId?: string;
  children: Children;
}> = ({ position, handlers, label, source, className, testId, children }) => {
  const [bar, setBar] = useState<HTMLElement | null>(null);
  const [size, setSize] = useState<DOMRectReadOnly>();
  useLayoutEffect(() => {
    // At once: when controls come late, the longer bar would show for a frame at the place of the shorter one.
    return bar ? observeSize(bar, (measured) => flushSync(() => setSize(measured))) : undefined;
  }, [bar]);
  const viewport: Viewport = {
    area: useSub("editor/area-size"),
    slide: useSub("canvas/size"),
    editor: { width: size?.width ?? 0, height: size?.height ?? 0 },
  };
  const { x, y } = position(viewport);
  return (
    <div
      ref={setBar}
      className="inline-editor-container"
      data-test-id={testId}
      style={{
        transform: `translate(${x}px, ${y}px)`,
        maxWidth: viewport.area.width - 2 * MARGIN,
        visibility: size ? undefined : "hidden",
      }}
      {...handlers}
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

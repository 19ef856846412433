/*
 * Draws the side bar's lines: a container that can open a context menu, a variant that also takes
 * drops, and the link inside that navigates. Callers work out `active` from useSidebarRoute and
 * pass it to both the container and the link. A drop row hands its props on to a plain row, so
 * menu and styling work alike in both.
 */
import type { DropTarget } from "app/dashboard/core";
import type { MenuItem } from "app/frame/menu/core";
import { startNavigationMeasure } from "app/services/performance";
import { useDropTarget } from "components/dashboard/dragging";
import { showContextMenu } from "components/frame/context-menu/views";
import { Link } from "components/kit/controls/link/views";
import { attributes } from "headless/attributes";
import type { Route } from "lib/router";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { Attributes, Children, View } from "views";

/** On a phone the side bar is a page of its own, so none of its rows is the page shown. */
export function useSidebarRoute() {
  const route = useSub("page/shown-route");
  return useSub("window/size-class") === "desktop" ? route : undefined;
}

interface RowProps extends Attributes<HTMLDivElement> {
  readonly active?: boolean;
  readonly menu?: () => readonly MenuItem[];
}

/**
 * The menu is a function called on the right-click, so no items are built while drawing; without
 * one, the handler stays unset.
 */
export const Row: View<RowProps> = ({ active, menu, ...rest }) => (
  // biome-ignore lint/a11y/noStaticElementInteractions: the same menu has a button in the row, or on its page
  <div
    {...attributes(rest, "dashboard-sidebar-item-container", active && "active")}
    onContextMenu={menu && ((event) => showContextMenu(event, menu()))}
  />
);

export const DropRow: View<RowProps & { target: DropTarget; onHover?: (hovering: boolean) => void }> = ({
  target,
  onHover,
  className,
  ...rest
}) => {
  const { isTarget, handlers } = useDropTarget(target, onHover);
  // The drop handlers are spread last and so win over handlers of the same name in `rest`. flat()
  // is needed because className may itself be a list.
  return <Row {...rest} {...handlers} className={[className, isTarget && "drop-target"].flat()} />;
};

interface RowLinkProps {
  readonly route: Route;
  readonly active?: boolean;
  readonly folderLevel?: number;
  readonly testId?: string;
  readonly children: Children;
}

export const RowLink: View<RowLinkProps> = ({ route, active, folderLevel, testId, children }) => {
  function open(): void {
    // A click on the page already shown ends here, so no measure is started without a navigation
    // to go with it.
    if (active) return;
    startNavigationMeasure("dashboard", { trigger: "sidebar", target: route.name });
    dispatch(["router/navigate", { ...route, opts: { source: "sidebar", folderLevel } }]);
  }
  return (
    <Link
      className="dashboard-sidebar-item"
      testId={testId}
      route={route}
      draggable={false}
      aria-current={active && "page"}
      onClick={open}
    >
      {children}
    </Link>
  );
};

/*
 * Lets the workspaces be reordered by dragging. A drop is kept in local state for display and sent
 * to the preferences as a list of ids, while the parent hears of the start and end of each drag
 * through its callback.
 */
import type { ListedWorkspace } from "app/dashboard/workspace";
import { WorkspaceItem } from "components/dashboard/workspace/switcher/item";
import { DragContext, Draggable, type Drop, Droppable } from "components/kit/dragging/drag-and-drop/views";
import { useState } from "react";
import { dispatch } from "store/events";
import type { View } from "views";

export interface SortableWorkspacesProps {
  readonly workspaces: readonly ListedWorkspace[];
  readonly onDragging: (dragging: boolean) => void;
}

export const SortableWorkspaces: View<SortableWorkspacesProps> = ({ workspaces, onDragging }) => {
  // The new order shows with the drop itself; the stored one follows a moment later.
  const [dropped, setDropped] = useState<{ of: typeof workspaces; order: typeof workspaces }>();
  // The local order counts only while the list is the very array it was made from. Once the store
  // delivers a new array, that one wins, with no effect needed to clear the state.
  const shown = dropped?.of === workspaces ? dropped.order : workspaces;

  function drop({ from, to }: Drop): void {
    // Comes before the early return, since a drag that changes nothing has ended too.
    onDragging(false);
    const moved = shown[from.index];
    if (!moved || !to || to.index === from.index) return;
    // Starts from the order on screen, so a second quick drop builds on the first. The target
    // index counts after removal: moving A in [A, B, C] from 0 to 2 gives [B, C], then [B, C, A].
    // Both calls copy, so the list from the store stays untouched.
    const order = shown.toSpliced(from.index, 1).toSpliced(to.index, 0, moved);
    setDropped({ of: workspaces, order });
    dispatch(["preferences/set", "workspaceOrder", order.map(({ workspaceId }) => workspaceId)]);
  }

  return (
    <DragContext onStart={() => onDragging(true)} onEnd={drop}>
      <Droppable id="workspace-switcher" className="workspace-switcher-items">
        {shown.map((workspace, index) => (
          <Draggable key={workspace.workspaceId} id={workspace.workspaceId} index={index}>
            <WorkspaceItem workspace={workspace} index={index} />
          </Draggable>
        ))}
      </Droppable>
    </DragContext>
  );
};

// Short lists that pointer and keyboard reorder. The library is large: load this file only after the page shows.
import * as dnd from "@hello-pangea/dnd";
import { classes } from "headless/attributes";
import type { Children, ClassName, View } from "views";

interface Position {
  /** Id of the drop area. */
  readonly area: string;
  readonly index: number;
}

export interface Drop {
  readonly keys: readonly string[];
  readonly from: Position;
  /** Absent: beside every area, or cancelled. */
  readonly to?: Position;
  readonly cancelled: boolean;
}

interface DragCallbacks {
  readonly onStart?: (key: string) => void;
  readonly onUpdate?: (to: Position | undefined) => void;
  readonly onEnd: (drop: Drop) => void;
}

const positionOf = ({ droppableId, index }: dnd.DraggableLocation): Position => ({ area: droppableId, index });

/** Things can be dragged between the areas inside it; Space lifts the one with the focus, the arrows move it. */
export const DragContext: View<DragCallbacks & { children: Children }> = ({ onStart, onUpdate, onEnd, children }) => (
  <dnd.DragDropContext
    onDragStart={({ draggableId }) => onStart?.(draggableId)}
    onDragUpdate={({ destination }) => onUpdate?.(destination ? positionOf(destination) : undefined)}
    onDragEnd={({ draggableId, source, destination, reason }) =>
      onEnd({
        keys: [draggableId],
        from: positionOf(source),
        to: destination ? positionOf(destination) : undefined,
        cancelled: reason === "CANCEL",
      })
    }
  >
    {children}
  </dnd.DragDropContext>
);

export const Droppable: View<{ id: string; className?: ClassName; children: Children }> = (props) => (
  <dnd.Droppable droppableId={props.id}>
    {({ innerRef, droppableProps, placeholder }, { isDraggingOver }) => (
      <div
        ref={innerRef}
        {...droppableProps}
        className={classes(props.className, isDraggingOver && "is-dragging-over")}
        data-test-id={`droppable-${props.id}`}
      >
        {props.children}
        {placeholder}
      </div>
    )}
  </dnd.Droppable>
);

/** Its child takes the focus, and must be no native control: on those the library begins no drag. */
export const Draggable: View<{ id: string; index: number; children: Children }> = ({ id, index, children }) => (
  <dnd.Draggable draggableId={id} index={index}>
    {({ innerRef, draggableProps, dragHandleProps }) => (
      <div
        ref={innerRef}
        {...draggableProps}
        {...dragHandleProps}
        className="draggable-outer"
        role="none"
        tabIndex={-1}
      >
        {children}
      </div>
    )}
  </dnd.Draggable>
);

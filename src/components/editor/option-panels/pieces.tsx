import { Avatar } from "components/kit/display/avatar/views";
import type { EditorId } from "model/types";
import type { View } from "views";

/** The bar's menus open to the left of it, level with their button. */
export const BESIDE_BAR = { align: "right", offsetX: -52, offsetY: -36 } as const;

export interface Assignee {
  /** Absent: nobody. */
  readonly editorId?: EditorId;
  readonly name: string;
  readonly picture?: string;
  readonly color?: string;
}

export const Face: View<{ person: Assignee }> = ({ person: { name, picture, color } }) => (
  <Avatar className="tiny" aria-hidden {...{ name, picture, color }} />
);

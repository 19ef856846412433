import type { CSSProperties, HTMLAttributes, ReactNode, Ref as ReactRef, RefObject as ReactRefObject } from "react";

/** What a component may hold. */
export type Children = ReactNode;
export type View<Props = {}> = (props: Readonly<Props>) => ReactNode;
/** What to show, or a function that gives it from the component's state. */
export type Render<State> = ((state: Readonly<State>) => Children) | Children;
/** Classes; what is false or missing falls out. */
export type ClassName = string | readonly (string | false | undefined)[];
export type Style = CSSProperties & { readonly [name: `--${string}`]: string | number | undefined };
export type RefObject<Node = HTMLElement> = ReactRefObject<Node | null>;
export type Ref<Node = HTMLElement> = ReactRef<Node>;

/** What any element takes. A component that extends it hands to its outermost element what it doesn't use itself. */
export interface Attributes<Node extends Element = HTMLElement>
  extends Omit<
    HTMLAttributes<Node>,
    "className" | "style" | "onChange" | "onSelect" | "onSubmit" | "defaultValue" | "content" | "color"
  > {
  readonly className?: ClassName;
  readonly style?: Style;
  /** Becomes the attribute "data-test-id". */
  readonly testId?: string;
  readonly disabled?: boolean;
  readonly ref?: Ref<Node>;
  readonly [name: `data-${string}`]: string | number | boolean | undefined;
}

import type { Children, ClassName, Render } from "views";

/** One class attribute; what is false or missing falls out. */
export function classes(...names: readonly (ClassName | false | undefined)[]): string {
  return names.flat().filter(Boolean).join(" ");
}

export function hasClass(className: ClassName | undefined, word: string): boolean {
  return classes(className).split(" ").includes(word);
}

interface Named {
  readonly className?: ClassName;
  readonly testId?: string;
}

/** A component's remaining props as an element takes them, with the component's own classes first. */
export function attributes<Props extends Named>(
  { className, testId, ...rest }: Props,
  ...own: readonly (ClassName | false | undefined)[]
) {
  return { "data-test-id": testId, ...rest, className: classes(...own, className) || undefined };
}

export function render<State>(content: Render<State>, state: State): Children {
  return typeof content === "function" ? content(state) : content;
}

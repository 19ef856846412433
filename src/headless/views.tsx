/*
 * Wraps parts of the page, either to catch errors thrown while they render or to notice presses
 * outside them. An error passes through the boundary twice: first to switch to the fallback, then
 * to be reported with its component stack. The wrapper for presses has no box of its own, so the
 * layout stays as it was.
 */
import { reportError } from "app/services/error-reporting";
import { usePressOutside } from "headless/outside";
import { useWindow } from "headless/window";
import { Component, type ErrorInfo } from "react";
import type { Children, View } from "views";

interface BoundaryProps {
  readonly fallback: (error: unknown, info: { readonly componentStack: string }, reset: () => void) => Children;
  readonly onError?: (error: unknown) => void;
  readonly children: Children;
}

interface BoundaryState {
  /**
   * An object around the error, so that even a thrown undefined brings up the fallback.
   */
  readonly caught?: { readonly error: unknown; readonly componentStack: string };
}

/** Keeps the failure of a part to that part: logs and reports it, then shows the fallback until reset. */
export class ErrorBoundary extends Component<BoundaryProps, BoundaryState> {
  static displayName = "Error-boundary";
  state: BoundaryState = {};

  static getDerivedStateFromError(error: unknown): BoundaryState {
    // The stack isn't known yet, so the fallback is first called with an empty one and again after
    // componentDidCatch.
    return { caught: { error, componentStack: "" } };
  }

  componentDidCatch(error: unknown, info: ErrorInfo): void {
    const componentStack = info.componentStack ?? "";
    reportError("Exception thrown in error boundary", { componentStack }, error);
    this.setState({ caught: { error, componentStack } });
    this.props.onError?.(error);
  }

  /**
   * An arrow function, since the fallback calls it without the boundary. The children are then
   * rendered again, and a new error is caught like the first.
   */
  private readonly reset = () => this.setState({ caught: undefined });

  render(): Children {
    const { caught } = this.state;
    if (!caught) return this.props.children;
    return this.props.fallback(caught.error, { componentStack: caught.componentStack }, this.reset);
  }
}

/** Presses in portals opened from its child count as inside. */
export const ClickOutside: View<{ onClickOutside: (event: MouseEvent) => void; children: Children }> = ({
  onClickOutside,
  children,
}) => (
  <div style={{ display: "contents" }} {...usePressOutside(useWindow().document, onClickOutside)}>
    {children}
  </div>
);

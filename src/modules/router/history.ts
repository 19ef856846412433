/** The window's history, with the place in it that the application shows. */
export interface SessionHistory {
  /** Path and query of the entry that the browser is at. */
  address(): string;
  /** The person has gone back or forward, and the application hasn't followed yet. */
  hasMoved(): boolean;
  /** Shows the entry that the browser is at. */
  follow(): void;
  /** Takes the browser to the entry shown. */
  moveBack(): Promise<void>;
  write(address: string, replace: boolean): void;
}

const browserIndex = (): number | undefined => history.state?.index;

export function sessionHistory(): SessionHistory {
  let shown = browserIndex() ?? 0;
  // A link to a fragment of the page makes an entry without a number.
  const distance = () => shown - (browserIndex() ?? shown);
  return {
    address: () => location.pathname + location.search,
    hasMoved: () => distance() !== 0,
    follow() {
      shown = browserIndex() ?? shown;
      history.replaceState({ index: shown }, "");
    },
    moveBack: () =>
      new Promise((resolve) => {
        if (distance() === 0) return resolve();
        addEventListener("popstate", () => resolve(), { once: true });
        history.go(distance());
      }),
    write(address, replace) {
      shown = (browserIndex() ?? shown) + (replace ? 0 : 1);
      history[replace ? "replaceState" : "pushState"]({ index: shown }, "", address);
    },
  };
}

import type { HostWindow, WindowHandlers, WindowOptions } from "host/types";
import { bridgeConfig } from "shell/bridge";
import { routePageLink } from "shell/deep-links";
import { channel, sendToRenderer } from "shell/ipc";
import { state } from "shell/state";
import { pathAndQuery } from "shell/url";

/** Of the windows that show the application's own pages. */
export function ownWindowOptions(): Pick<WindowOptions, "minimumSize" | "config"> {
  return {
    minimumSize: { width: 720, height: 420 },
    config: bridgeConfig({ "base-desktop-assets-url": state.assetsServer?.baseUrl ?? "", "ipc-channel": channel }),
  };
}

/**
 * Links in a window's page. None opens a window: one to a page of the application is followed in place, since a second
 * window would have no bridge and so no sign-in.
 */
export function linkHandlers(window: () => HostWindow): Required<Pick<WindowHandlers, "navigate" | "open">> {
  return {
    navigate: (url) => routePageLink(window(), url),
    open({ url, byTopPage }) {
      const isOwn = routePageLink(window(), url);
      if (isOwn && byTopPage) sendToRenderer(["router/navigate-to-path", pathAndQuery(url)], window());
      return undefined;
    },
  };
}

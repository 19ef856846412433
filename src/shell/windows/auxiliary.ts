import type { HostWindow, OpenRequest, WindowHandlers } from "host/types";
import { logAndNotify } from "shell/exception-tracker";
import { state } from "shell/state";
import { linkHandlers, ownWindowOptions } from "shell/windows/common";
import { centredElsewhere } from "shell/windows/displays";

const FRAME_NAMES = ["ostrel-studio", "ostrel-auxiliary-window"];
const PRESENTER_SIZE = { width: 1000, height: 600 };

/** It gets the bridge, so the name alone is not enough: it must be empty, and asked for by the application itself. */
export function isAuxiliaryRequest({ frameName, url, byTopPage }: OpenRequest): boolean {
  return byTopPage && FRAME_NAMES.includes(frameName) && (url === "" || url === "about:blank");
}

/** The presenter view, away from the display on which the slides show. */
export function auxiliaryWindow(
  parent: HostWindow,
  request: OpenRequest,
): ReturnType<Required<WindowHandlers>["open"]> {
  // One that is opened from a full screen has no size yet when its opener is asked about it.
  const size = { width: request.width || PRESENTER_SIZE.width, height: request.height || PRESENTER_SIZE.height };
  let own = parent;
  return {
    options: { bounds: size, config: ownWindowOptions().config },
    handlers: linkHandlers(() => own),
    opened(window) {
      own = window;
      state.auxiliaryWindow = window;
      window.on("closed", () => {
        if (state.auxiliaryWindow === window) state.auxiliaryWindow = undefined;
      });
      state.host
        .displays()
        .then((displays) => window.setBounds({ ...size, ...centredElsewhere(PRESENTER_SIZE, parent.bounds, displays) }))
        .catch(logAndNotify);
    },
  };
}

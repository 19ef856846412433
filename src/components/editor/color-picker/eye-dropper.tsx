/*
 * Gives a button that opens the browser's EyeDropper and hands the picked colour to onPick, made
 * fully opaque. Where the window has no EyeDropper the button is disabled, and a popover around it
 * tells why and links to help. A cancelled pick ends silently, while other failures go to the
 * store as an event.
 */
import { t } from "app/editor/color-picker/texts";
import { Button, IconButton } from "components/kit/controls/button/views";
import { Link } from "components/kit/controls/link/views";
import { SvgIcon } from "components/kit/icon/views";
import { Popover } from "components/kit/overlays/popover/views";
import { useWindow } from "headless/window";
import { toRgb } from "lib/color";
import { entry } from "lib/config";
import type { Color } from "model/types";
import { dispatch } from "store/events";
import type { View } from "views";

/**
 * The constructor is optional because not every browser has one; its presence decides between the
 * working button and the explanation.
 */
interface WithDropper {
  readonly EyeDropper?: new () => { open(): Promise<{ sRGBHex: string }> };
}

const WhyNot: View = () => (
  <div className="color-dropper-unavailable">
    <b>{t("color/dropper-missing")}</b>
    <p>{t(entry("desktop-app") ? "color/dropper-missing-desktop" : "color/dropper-missing-browser")}</p>
    <Link href={new URL("color-dropper", entry("help_center_uri")).href} target="_blank">
      {t("color/dropper-help")}
    </Link>
  </div>
);

/** Takes a colour from anywhere on the screen; the popovers make way first. */
export const EyeDropperButton: View<{ iconOnly?: boolean; onPick: (color: Color) => void }> = ({
  iconOnly,
  onPick,
}) => {
  const { EyeDropper } = useWindow() as WithDropper;

  async function pick(): Promise<void> {
    if (!EyeDropper) return;
    // The button may itself lie in a popover that closes here. The colour arrives later, so onPick
    // must not count on that popover still being mounted.
    dispatch(["popover/close"]);
    try {
      const color = toRgb((await new EyeDropper().open()).sRGBHex);
      // Some systems answer with an opacity of 0.
      if (color) onPick({ ...color, a: 1 });
    } catch (error) {
      // Leaving the dropper with Escape rejects the promise with an AbortError, which is a choice
      // and not a failure.
      const cancelled = (error as Error | undefined)?.name === "AbortError";
      if (!cancelled) dispatch(["color-picker/eye-dropper-failed", error]);
    }
  }

  // The button and the popover are disabled by opposite conditions, so just one of them is active
  // at a time.
  const shared = { testId: "editor-popover-color-dropper", disabled: !EyeDropper, onClick: pick };
  return (
    <Popover
      content={<WhyNot />}
      disabled={!!EyeDropper}
      placement={iconOnly ? "top" : "bottom"}
      maxWidth={216}
      interactive
      onTop
    >
      <span className="color-dropper">
        {iconOnly ? (
          <IconButton {...shared} name="color-dropper" aria-label={t("color/dropper")} />
        ) : (
          <Button {...shared} className="full has-icon color-picker-popover--sample-button">
            <SvgIcon name="color-dropper" />
            {t("color/dropper")}
          </Button>
        )}
      </span>
    </Popover>
  );
};

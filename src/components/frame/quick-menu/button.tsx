/*
 * Draws the button that opens the command palette, and prepares the palette before it is needed.
 * Pointer entry starts to load the palette's area, and the click opens it at the path that the
 * button was given. Around the button stands either a hint card or a plain tooltip, depending on
 * the dismissed hints in the preferences. The subscription and the event for that hint are
 * registered when this module loads.
 */
import type { QuickMenuListId } from "app/frame/quick-menu/core";
import { startTypingAhead } from "app/frame/shortcuts/typed-ahead";
import { ShortcutKeys } from "components/frame/shortcuts/views";
import { withMod } from "components/frame/title-bar/buttons";
import { t } from "components/frame/title-bar/texts";
import { Button, IconButton } from "components/kit/controls/button/views";
import { Link } from "components/kit/controls/link/views";
import { Popover, Tooltip } from "components/kit/overlays/popover/views";
import { entry } from "lib/config";
import { loadAreas } from "store/areas";
import { dispatch, regEventFx } from "store/events";
import { regSub } from "store/subs";
import { useSub } from "store/views";
import type { View } from "views";
import "./button.css";

/**
 * The subscription looks for this key and the event stores it, so both have to use the same one,
 * or a dismissed hint would come back.
 */
const HINT = "quick-menu";

// With the button, which shows long before the palette is fetched.
regSub("quick-menu/show-hint", ({ read }) => !read("preferences/all").dismissedHints.includes(HINT));
regEventFx("quick-menu/dismiss-hint", () => ({ dispatch: ["preferences/dismiss-hint", HINT] }));

/** A tour in the support chat, else the help centre's article. */
export const LearnMore: View<{ label: string; source: string }> = ({ label, source }) =>
  useSub("support-chat/available") ? (
    <Button
      className="small transparent"
      onClick={() => dispatch(["support-chat/start-tour", entry("quickmenu_intercom_tour_id"), { source }])}
    >
      {label}
    </Button>
  ) : (
    <Link className="button small transparent" href={entry("quickmenu_help_uri")} target="_blank">
      {label}
    </Link>
  );

const HintCard: View = () => (
  <div className="quick-menu-hint">
    <div className="hint-title">{t("title-bar/palette-title")}</div>
    <p>
      {t("title-bar/palette-text")} <ShortcutKeys keys="mod k" />
    </p>
    <div className="quick-menu-hint-actions">
      <LearnMore label={t("title-bar/learn-more")} source="title-bar" />
      <Button className="small transparent" onClick={() => dispatch(["quick-menu/dismiss-hint"])}>
        {t("title-bar/got-it")}
      </Button>
    </div>
  </div>
);

/** What is typed before the palette has come belongs into its field. */
function openPalette(path: readonly QuickMenuListId[]): void {
  // Comes before the dispatch, so that keys struck right after the click are already being
  // collected while the palette loads.
  startTypingAhead("quick-menu/open");
  dispatch(["quick-menu/open", path, { via: "click" }]);
}

/** A failure is said when the click asks again. */
const fetchPalette = () => void loadAreas(["quick-menu"]).catch(() => {});

export const QuickMenuButton: View<{ path: readonly QuickMenuListId[] }> = ({ path }) => {
  // "commands" is the id that the palette gives its modal. While that is open, the hint and the
  // tooltip are both disabled.
  const open = useSub("modal/open", "commands");
  const label = t("title-bar/search");
  const button = (
    <IconButton
      name="search"
      className={open ? "active" : undefined}
      testId="titlebar-quick-menu-btn"
      aria-label={label}
      onPointerEnter={fetchPalette}
      onClick={() => openPalette(path)}
    />
  );
  // The card is interactive because it holds buttons that the pointer has to reach. Once the hint
  // is dismissed, the subscription turns false and the same button gets the tooltip.
  return useSub("quick-menu/show-hint") ? (
    <Popover content={<HintCard />} theme="large" interactive delay={500} duration={[250, 200]} disabled={open}>
      {button}
    </Popover>
  ) : (
    <Tooltip label={label} shortcut={withMod("K")} disabled={open}>
      {button}
    </Tooltip>
  );
};

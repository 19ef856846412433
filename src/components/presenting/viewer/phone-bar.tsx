/*
 * Draws the bar above a presentation on a phone. Without a signed-in user it is a plain header
 * with the title; otherwise it adds a way back to the dashboard and a menu in a bottom sheet. A
 * public presentation drops the back button, the location under the title and the offer to
 * subscribe.
 */
import { t } from "app/presenting/texts";
import { ToastAlert } from "components/frame/alerts/pieces";
import { registerAlert } from "components/frame/alerts/registry";
import { TitleBarLayout } from "components/frame/title-bar/pieces";
import { IconButton } from "components/kit/controls/button/views";
import { BottomSheet } from "components/kit/overlays/bottom-sheet/views";
import type { DeckPageProps } from "components/presenting/page";
import { dispatch, dispatchSync } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

// Runs when the module is loaded, outside any component, so rendering the bar again does not
// register the alert again.
registerAlert("viewer/link-copied", () => <ToastAlert icon="success" title={t("player/link-copied")} />);

const PhoneDocumentMenu: View<DeckPageProps & { isPublic: boolean }> = ({ documentId, isPublic }) => {
  const subscribed = useSub("viewer/subscribed");
  const nothingToPresent = useSub("presenting/disabled");
  // Completes both the text key and the event name below, so the two words have to exist in both
  // places.
  const toggle = subscribed ? "unsubscribe" : "subscribe";
  // An entry that does not apply keeps its place with false as its label: presenting when there is
  // nothing to present, and subscribing when the presentation is public.
  const items = [
    { label: t("player/copy-link"), onClick: () => dispatchSync(["viewer/copy-link"]) },
    {
      label: !nothingToPresent && t("viewer/present"),
      onClick: () => dispatchSync(["presenting/start", { via: "click", source: "phone-menu" }]),
    },
    {
      label: !isPublic && t(`viewer/${toggle}`),
      onClick: () => dispatch([`subscriptions/${toggle}`, documentId]),
    },
  ];
  return <BottomSheet items={items} button={<IconButton name="dots" aria-label={t("viewer/menu")} />} />;
};

/** A visitor without an account gets the title alone. */
export const PhoneDocumentBar: View<DeckPageProps & { title: string; isPublic: boolean }> = ({ title, ...menu }) => {
  // Both subscriptions come before the early return, because hooks must run in the same order
  // whether or not someone is signed in.
  const signedIn = useSub("user/current");
  const subtitle = useSub("presenting/location-name");
  const heading = (
    <div className="phone-header">
      <h1 className="truncate">{title}</h1>
      {!menu.isPublic && <p className="secondary truncate">{subtitle}</p>}
    </div>
  );
  // Neither the menu nor its own subscriptions are mounted in this case.
  if (!signedIn) return <header className="phone-header-alone">{heading}</header>;
  // Built even for a public presentation, but then not placed in the bar.
  const back = (
    <IconButton
      name="arrow-left-phone"
      testId="back-to-dashboard-phone"
      aria-label={t("frame/presentations")}
      onClick={() => dispatch(["tabs/go-to-dashboard"])}
    />
  );
  return (
    <header id="title-bar">
      <TitleBarLayout
        className="phone-bar"
        left={!menu.isPublic && back}
        title={heading}
        right={<PhoneDocumentMenu {...menu} />}
      />
    </header>
  );
};

/*
 * Builds the viewer page for a presentation opened by a public link and decides which bars stand
 * above the slides. A compact layout gets the phone bar; a wide one gets a title bar with a play
 * button, and above it a banner if the document's meta asks for the logo. Title and meta are read
 * once in the root and handed down, and the slides themselves are left to ViewerPage.
 */
import { t } from "app/presenting/texts";
import { BackToDashboardButton, TitleBarLayout } from "components/frame/title-bar/pieces";
import { Button } from "components/kit/controls/button/views";
import { SvgIcon } from "components/kit/icon/views";
import { type DeckPageProps, useDeckTitle, websiteLink } from "components/presenting/page";
import { ViewerPage } from "components/presenting/viewer/page";
import { PhoneDocumentBar } from "components/presenting/viewer/phone-bar";
import { entry } from "lib/config";
import { dispatchSync } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

/**
 * The link opens a new tab, so the presentation stays where it is. With "noreferrer" the page it
 * leads to learns neither this page's address nor gets a handle on its window.
 */
const DiscoverBanner: View<DeckPageProps> = ({ documentId }) => (
  <aside className="discover-banner">
    {t("player/made-with", { name: entry("app_name") })}
    <a
      className="public-button-discover"
      href={websiteLink("public_viewer", "discover-ostrel-banner", documentId)}
      target="_blank"
      rel="noreferrer"
    >
      {t("viewer/make-your-own")}
    </a>
  </aside>
);

const PublicBar: View<{ title: string }> = ({ title }) => (
  <header id="title-bar">
    <TitleBarLayout
      left={
        <>
          <BackToDashboardButton />
          <h1 className="viewer-title truncate" title={title}>
            {title}
          </h1>
        </>
      }
      right={
        <Button
          className="action has-icon"
          testId="title-bar-play-btn"
          disabled={useSub("presenting/disabled")}
          onClick={() => dispatchSync(["presenting/start", { via: "click", source: "title-bar" }])}
        >
          <SvgIcon name="play" />
          {t("player/play")}
        </Button>
      }
    />
  </header>
);

/** For a public link: no comments, no workspace. */
export const PublicViewerRoot: View<DeckPageProps> = ({ documentId }) => {
  const title = useDeckTitle();
  // Undefined while there is no meta, which counts as no logo: the banner then stays out.
  const showLogo = useSub("document/meta")?.showLogo;
  const bars = useSub("viewer/compact-layout") ? (
    <PhoneDocumentBar documentId={documentId} title={title} isPublic />
  ) : (
    <>
      {showLogo && <DiscoverBanner documentId={documentId} />}
      <PublicBar title={title} />
    </>
  );
  return <ViewerPage documentId={documentId} bars={bars} />;
};

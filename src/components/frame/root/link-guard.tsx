import { t } from "app/services/l10n";
import { Button } from "components/kit/controls/button/views";
import { Modal, useModalProps } from "components/kit/overlays/modal/views";
import { listen } from "headless/listen";
import { entry } from "lib/config";
import { parseUrl } from "lib/net/url";
import { readLink } from "model/links";
import { useEffect } from "react";
import { dispatch } from "store/events";
import { readSub } from "store/subs";
import type { Children, View } from "views";

/** The application's own, and those of the pages that its menus lead to. Sub-domains aren't trusted along. */
function ownHosts(): ReadonlySet<string | undefined> {
  const keys = [
    "base_web_url",
    "base_platform_app_url",
    "website_uri",
    "help_center_uri",
    "whats_new_uri",
    "learn_the_basics_uri",
    "legal_tou_uri",
    "third_party_notices_link",
  ] as const;
  const urls = [location.href, ...keys.map((key) => entry(key)), ...entry("related_web_urls")];
  return new Set(urls.map((url) => parseUrl(url)?.hostname));
}

/** A file that the page has made, or the desktop application. */
function isOwnScheme({ protocol, origin }: URL): boolean {
  return (protocol === "blob:" && origin === location.origin) || protocol === `${entry("desktop-app-scheme")}:`;
}

/** A click writes there, or selects; on the canvas only the hint beside the words follows their link. */
const EDITED = "[contenteditable=true], .link-popover";

function guardLinks(): () => void {
  const signedIn = readSub("user/current") !== undefined;
  const allowed = ownHosts();
  function click(event: MouseEvent) {
    // By the attribute, which the links of drawings have too.
    const anchor = event.target instanceof Element ? event.target.closest("a[href]") : null;
    const address = anchor?.getAttribute("href") ?? "";
    if (!anchor || anchor.closest(EDITED) || !URL.canParse(address, location.href)) return;
    const url = new URL(address, location.href);
    if (isOwnScheme(url)) return;
    const link = readLink(url.href);
    const foreign = url.hostname !== "" && !allowed.has(url.hostname) && !anchor.closest(".modal-footer");
    if (link && !(signedIn && foreign)) return;
    event.preventDefault();
    if (link) dispatch(["modal/open", "external-link", { url: link.href }]);
  }
  return listen(document, { click }, { capture: true });
}

const close = () => dispatch(["modal/close", "external-link"]);

const ExternalLinkModal: View = () => {
  const url = readLink(useModalProps("external-link")?.url)?.href;
  const footer = (
    <>
      <Button className="medium full" onClick={close}>
        {t("common/cancel")}
      </Button>
      <a
        className="button action medium full"
        href={url}
        target="_blank"
        rel="noopener noreferrer nofollow"
        onClick={close}
      >
        {t("external-link/confirm")}
      </a>
    </>
  );
  return (
    <Modal
      id="external-link"
      className="external-link-modal"
      title={t("external-link/title")}
      width={400}
      dim="light"
      animation="fade"
      footer={url && footer}
    >
      {url && (
        <>
          <p className="secondary">{t("external-link/text")}</p>
          <p className="external-link-address">{url.toLowerCase()}</p>
        </>
      )}
    </Modal>
  );
};

/** Asks signed-in people before a link in its content leads to a foreign host. */
export const ExternalLinkGuard: View<{ children: Children }> = ({ children }) => {
  useEffect(guardLinks, []);
  return (
    <>
      <ExternalLinkModal />
      {children}
    </>
  );
};

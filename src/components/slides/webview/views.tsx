import { t } from "app/services/l10n";
import { useResolved } from "components/slides/block/use-resolved";
import { listen } from "headless/listen";
import { useWindow } from "headless/window";
import { isPlainObject } from "lib/equal";
import { embedAddress } from "lib/media/embeds";
import { useEffect, useEffectEvent, useRef, useState } from "react";
import type { Children, Style, View } from "views";

const SANDBOX = "allow-scripts allow-forms allow-presentation";

interface Props {
  readonly url: string;
  readonly title?: string;
  readonly style?: Style;
  /** When loading fails. */
  readonly fallback: Children;
  /** Plain data from the page. */
  readonly onMessage?: (message: unknown) => void;
  /** Gives what to do when the frame goes. */
  readonly onFrame?: (frame: HTMLIFrameElement) => () => void;
}

const Frame: View<Omit<Props, "fallback">> = ({ url, title, style, onMessage, onFrame }) => {
  const window = useWindow();
  const ref = useRef<HTMLIFrameElement>(null);
  const [focusedElement, setFocusedElement] = useState<string>();
  const receive = useEffectEvent(({ source, data }: MessageEvent) => {
    if (source !== ref.current?.contentWindow) return;
    if (isPlainObject(data) && data.operation === "focused-dom-element") setFocusedElement(String(data.target));
    onMessage?.(data);
  });
  const attach = useEffectEvent(() => (ref.current ? onFrame?.(ref.current) : undefined));
  useEffect(() => listen(window, { message: (event) => receive(event) }), [window]);
  useEffect(() => attach(), []);
  // Players need their own origin; a page of ours would use it to take its sandbox off.
  const foreign = new URL(url).origin !== window.location.origin;
  return (
    <iframe
      ref={ref}
      className="webview"
      title={title || t("embed/frame-title")}
      // A session of its own, without the person's cookies; before `src`, which starts the loading.
      {...{ credentialless: "true" }}
      sandbox={foreign ? `${SANDBOX} allow-same-origin` : SANDBOX}
      allow="autoplay; fullscreen"
      referrerPolicy="strict-origin"
      src={url}
      data-focused-element={focusedElement}
      style={{ display: "block", width: "100%", height: "100%", border: 0, ...style }}
    />
  );
};

/** A foreign page, shut off from the application in a sandboxed frame. Loads only what embedAddress lets through. */
export const Webview: View<Props> = ({ url, fallback, ...frame }) => {
  const address = embedAddress(url);
  // A frame never says that it failed, so the address is tried beside it.
  const probe = { method: "HEAD", mode: "no-cors", credentials: "omit", referrerPolicy: "no-referrer" } as const;
  const { failed } = useResolved(address, () => (address ? fetch(address, probe) : undefined));
  return (
    <div style={{ height: "100%" }}>
      {address && !failed ? <Frame key={address} {...frame} url={address} /> : fallback}
    </div>
  );
};

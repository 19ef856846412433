import { readFileSync } from "node:fs";
import { configOf } from "backend/config";
import type { Backend } from "backend/context";
import type { Reply } from "backend/http/route";
import { html, Markup } from "backend/pages/html";
import { logo, pageReply } from "backend/pages/layout";

/** Part of the page, since it is drawn in the page's colours. */
const loginPicture = new Markup(
  readFileSync(new URL("../../../resources/public/images/login-picture.svg", import.meta.url), "utf8"),
);

/** Words on the left, a picture on the right: for the pages that stand before a way in. */
export function cardReply(
  backend: Backend,
  heading: string,
  content: Markup,
  { title = heading, below }: { title?: string; below?: Markup } = {},
): Reply {
  const config = configOf(backend);
  return pageReply(
    title,
    html`<main class="way-in">
      <div class="way-in-card">
        <section>
          ${logo}
          <h1>${heading}</h1>
          ${content}
          <footer>
            We will process your data as set forth in our <a href="${config.legal_tou_uri}">Terms of use</a>,
            <a href="${config.legal_privacy_policy_uri}">Privacy Policy</a> and
            <a href="${config.legal_dpa_uri}">Data Processing Agreement</a>
          </footer>
        </section>
        ${loginPicture}
      </div>
      ${below}
    </main>`,
  );
}

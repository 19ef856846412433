/*
 * Builds the log-in page as one HTML string from the configuration, the light theme's colours and
 * a picture read from disk. Its two buttons reach the shell through a function on the window,
 * sending "log-in" or "quit". The log-in button counts a click only while event.detail is below 2,
 * so the second click of a double click sends nothing. Values put into attributes are escaped
 * first.
 */
import { readFileSync } from "node:fs";
import path from "node:path";
import type { SignInText } from "api/shell";
import { appThemes } from "lib/color/app-themes";
import { colorsToCssVars } from "lib/color/css-vars";
import { entry } from "lib/config";
import { escapeHtml } from "lib/text/format";
import { pageLook, resourceUrl } from "shell/config";
import { publicFolder } from "shell/paths";

/**
 * Written with single quotes only, because the quit button puts it inside a double-quoted onclick
 * attribute.
 */
const sendToShell = (text: SignInText) => `window['ostrel-ipc']['send-to-shell']('${text}')`;

/**
 * Browsers fetch fonts in CORS mode; without crossorigin the preload would not match and the font
 * would load twice.
 */
const preloadFont = (file: string) =>
  `<link rel="preload" href="${escapeHtml(resourceUrl(`fonts/${file}`))}" as="font" type="font/woff2" crossorigin>`;

/**
 * Only the address is escaped; the label goes in as it is and has to be fixed text.
 */
const legalLink = (url: string, label: string) => `<a href="${escapeHtml(url)}" target="_blank">${label}</a>`;

/** The local log-in page as HTML. It needs none of the application's scripts, only its style sheet. */
export function logInPage({ accountDeleted }: { readonly accountDeleted: boolean }): string {
  const { styleSheet, icon } = pageLook();
  // Each pair becomes one declaration, such as "--action: #586EE0;", for the :root rule in the
  // head.
  const colors = Object.entries(colorsToCssVars(appThemes.light.colors)).map(([name, value]) => `${name}: ${value};`);
  const quitButton = `<button class="auth-button-quit" aria-label="Quit" onclick="${sendToShell("quit")}"></button>`;
  const notice = '<p class="login-form-notice" role="status">Your account is deleted.</p>';
  // The picture is read anew and inlined at each call, so a missing file makes the call throw.
  return `<!doctype html>
<html lang="en">
  <head>
    <meta charset="UTF-8">
    ${preloadFont("lato-regular.woff2")}
    ${preloadFont("markpro-heavy.woff2")}
    <link rel="stylesheet" type="text/css" href="${escapeHtml(styleSheet)}">
    <title>Log in to Ostrel</title>
    <link rel="icon" href="${escapeHtml(icon)}">
    <style id="colors">:root { ${colors.join(" ")} }</style>
    <script>function openULP() { if (event.detail < 2) ${sendToShell("log-in")}; }</script>
  </head>
  <body>
    <div class="app auth-content">
      ${entry("mac") ? "" : quitButton}
      <main class="main">
        <div class="content center background-grey-light">
          <section id="login-form">
            <div class="logo-and-heading">
              <img class="logo" src="${escapeHtml(icon)}" alt="Ostrel">
              <h1 class="login-form-heading">We're ready for your big ideas</h1>
            </div>
            ${accountDeleted ? notice : ""}
            <button type="button" class="button huge action" onclick="openULP()">Create an account or sign in</button>
            <footer class="login-form-footer">
              <p>We will process your data as set forth</p>
              <p>in our ${legalLink(entry("legal_tou_uri"), "Terms of use")}, ${legalLink(entry("legal_privacy_policy_uri"), "Privacy Policy")}</p>
              <p>and ${legalLink(entry("legal_dpa_uri"), "Data Processing Agreement")}</p>
            </footer>
          </section>
        </div>
      </main>
      ${readFileSync(path.join(publicFolder, "images", "login-picture.svg"), "utf8")}
    </div>
  </body>
</html>
`;
}

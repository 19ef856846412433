/*
 * Answers the help addresses with articles read from files, pages put together in code, or the
 * list of contents, and gives one fixed answer for profiles. A requested name is looked up among
 * the articles first, then among the made pages, and what neither knows gets the contents, with
 * status 404 unless the centre itself was asked for. The same two maps supply the titles of the
 * links in the contents, so a page is named in one place.
 */
import { readFileSync } from "node:fs";
import { createRequire } from "node:module";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { configOf } from "backend/config";
import type { Backend } from "backend/context";
import type { Reply, Route } from "backend/http/route";
import { html, Markup } from "backend/pages/html";
import { articleReply } from "backend/pages/layout";
import { resourcePath } from "backend/settings";

/** Each has its text in resources/help. */
const articles = new Map([
  ["basics", "Learn the basics"],
  ["workspace-roles", "Roles in a workspace"],
  ["guest-workspaces", "Guests"],
  ["links-and-visits", "Links, visits and privacy"],
  ["publishing", "Publishing a presentation"],
  ["exporting", "Exporting a presentation"],
  ["quick-menu", "The quick menu"],
  ["color-dropper", "Picking a colour from the screen"],
  ["recording", "Recording a narration"],
  ["data-sources", "Data for charts"],
  ["powerpoint", "Importing a PowerPoint file"],
  ["brand-logos", "Using other people’s logos"],
  ["calls", "Allowing camera and microphone"],
  ["fonts", "Your own fonts"],
  ["account-deletion", "Deleting your account"],
  ["single-sign-on", "Single sign-on"],
  ["download", "Get Ostrel"],
  ["whats-new", "What’s new"],
  ["about", "About Ostrel"],
  ["terms", "Terms of use"],
  ["privacy", "Privacy Policy"],
  ["data-processing", "Data Processing Agreement"],
]);

/**
 * The functions are declared further down, which works because declarations are hoisted. They run
 * at each request, not when the map is built.
 */
const madePages = new Map([
  ["notices", { title: "Third-party notices", content: notices }],
  ["status", { title: "Status", content: status }],
]);

/**
 * The name comes from the address. It becomes part of a file path only after it was found as a key
 * in the map, so the lookup has to stay ahead of the read.
 */
function helpPage(backend: Backend, name: string): Reply {
  const title = articles.get(name);
  // Read anew at each request, so an edited text shows without a restart. It goes into the page
  // unescaped and must be finished HTML. A listed article without its file makes the request
  // throw.
  if (title) return articleReply(title, new Markup(readFileSync(resourcePath("help", `${name}.html`), "utf8")));
  const made = madePages.get(name);
  if (made) return articleReply(made.title, made.content(backend));
  if (name === "" || name === "centre") return articleReply("Help centre", contents());
  // The later status replaces the 200 that the article reply brings along.
  return { ...articleReply("There is no such page", contents()), status: 404 };
}

/** Each page with a line on what it answers. */
const sections: Readonly<Record<string, Readonly<Record<string, string>>>> = {
  "Making presentations": {
    basics: "Workspaces, slides and undo, in a minute.",
    "quick-menu": "Reach any command or presentation from the keyboard.",
    "color-dropper": "Take a colour from anything that you can see.",
    "data-sources": "Figures from a file, from another program or from a service.",
    recording: "Speak over your slides, and what to do when the camera stays dark.",
    fonts: "Which files can be uploaded, and how they make a family.",
    exporting: "What a PDF or a PowerPoint file keeps of it.",
    powerpoint: "What comes along from a .pptx file, and what doesn’t.",
    "brand-logos": "What to mind before a logo goes on a slide.",
  },
  "Working with others": {
    "workspace-roles": "What owners, admins and members may do.",
    "guest-workspaces": "People who see only what is shared with them.",
    calls: "What to do when a call can’t use them.",
    "links-and-visits": "Who can open a link, and what is counted.",
    publishing: "What it takes to show a presentation on a public site.",
    "single-sign-on": "Let your team in with the company’s accounts.",
  },
  Ostrel: {
    download: "On your desktop and in the browser.",
    "whats-new": "What has changed in this version.",
    "account-deletion": "What goes with it, and what stays.",
    status: "Whether everything is running.",
    about: "What it is, and where your data lie.",
  },
};

/**
 * Builds the topics in the order in which the sections are written, then a row of small links to
 * the legal pages.
 */
function contents(): Markup {
  // The title comes from the articles, then from the made pages: "status" is found only in the
  // second. A name that neither knows is shown as it is. Without a line there is no span.
  const link = (name: string, line?: string) =>
    html`<a href="/help/${name}"><b>${articles.get(name) ?? madePages.get(name)?.title ?? name}</b>${line ? html`<span>${line}</span>` : ""}</a>`;
  const topics = Object.entries(sections).map(
    ([heading, lines]) =>
      html`<h2>${heading}</h2><div class="topics">${Object.entries(lines).map((entry) => link(...entry))}</div>`,
  );
  // The arrow function passes on the name alone. Given to map directly, link would take the index
  // as its line, and "privacy" would show a 1.
  return html`${topics}<p class="small-print">${["terms", "privacy", "data-processing", "notices"].map((name) => link(name))}</p>`;
}

interface Manifest {
  readonly version: string;
  readonly license?: string;
  /**
   * May be absent, in which case the list of notices is empty.
   */
  readonly dependencies?: Readonly<Record<string, string>>;
}

/**
 * Lists the direct dependencies from the program's own manifest. Development packages and the
 * dependencies of dependencies don't appear.
 */
function notices(): Markup {
  // Three levels up from this module's folder: pages, backend, src, and then the root.
  const root = fileURLToPath(new URL("../../..", import.meta.url));
  // Without a folder this is the program's own manifest. An absolute path reaches a package.json
  // even where the package's exports don't list it. Node keeps what it has loaded, so a changed
  // manifest shows after a restart.
  const manifestIn = (...folder: string[]): Manifest =>
    createRequire(import.meta.url)(join(root, ...folder, "package.json"));
  const entries = Object.keys(manifestIn().dependencies ?? {}).map((name) => {
    // The version is that of the installed package, not the range that the program asks for. A
    // dependency that isn't installed in this folder makes the page fail.
    const { version, license = "see the package" } = manifestIn("node_modules", name);
    return html`<li><b>${name}</b> ${version}: ${license}</li>`;
  });
  return html`<p>Ostrel is made with these packages. The full text of each licence lies in the package’s own folder.</p>
    <ul>${entries}</ul>
    <p>The photos of the picture search name their authors and licences on their tiles. Its drawn scenes are by unDraw (MIT).</p>`;
}

function status(backend: Backend): Markup {
  return html`<p>Ostrel ${configOf(backend).version} is running: this page comes from its backend.</p>`;
}

/**
 * Takes no notice of the name in the address: whatever follows /u/ gets this text with status 200.
 */
function profilePage(): Reply {
  return articleReply(
    "Public profiles",
    html`<p>This Ostrel has no public site, so there are no profiles and nothing is published to one.</p>
      <p><a class="button action big" href="/app">Go to Ostrel</a></p>`,
  );
}

export const helpRoutes: readonly Route[] = [
  { method: "GET", path: "/help/*", handle: (backend, { params }) => helpPage(backend, params.rest ?? "") },
  { method: "GET", path: "/u/*", handle: profilePage },
];

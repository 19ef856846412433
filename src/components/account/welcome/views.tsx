/*
 * Greets the user and offers large cards for starting a presentation, with smaller links below
 * them. The cards come from the `ways` table: a click dispatches the event that the entry builds,
 * then `welcome-screen/action` with the entry's id. The link to the basics reports through that
 * same action event, while its `href` does the navigation. The name and workspace in the headings
 * are read from the store and may be missing.
 */
import { lacksName } from "app/account/onboarding/core";
import { t } from "app/account/onboarding/texts";
import { workspaceRoute } from "app/frame/tabs/core";
import { Link } from "components/kit/controls/link/views";
import { Tcomp } from "components/services/l10n/views";
import { entry } from "lib/config";
import { dispatch } from "store/events";
import type { AppEvent } from "store/registry";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

interface Way {
  /**
   * Serves as React key, as the reported action and as part of two text keys, `welcome/<id>` and
   * `welcome/<id>-picture`, so a changed id needs its texts changed as well.
   */
  readonly id: "explore-template-gallery" | "create-new-presentation" | "import-presentation";
  /**
   * Appended directly to the configured `resources-url`. Neither side of the join adds a slash, so
   * the configured value has to end with one.
   */
  readonly image: string;
  readonly imageClassName: string;
  /**
   * Not enough by itself: the label also needs `beta_labels_allowed` in the configuration.
   */
  readonly beta?: boolean;
  /**
   * A function, so the event is built at the click and not when the table is.
   */
  readonly event: () => AppEvent;
}

/**
 * Shared by the first two cards, whose events are therefore identical; only the id in
 * `welcome-screen/action` tells which was clicked.
 */
const newPresentation = (): AppEvent => ["templates/new-presentation", undefined, { source: "welcome" }];

const ways: readonly Way[] = [
  {
    id: "explore-template-gallery",
    image: "images/dashboard/welcome_screen_template_gallery.png",
    imageClassName: "welcome-screen-template-gallery-img",
    event: newPresentation,
  },
  {
    id: "create-new-presentation",
    image: "images/dashboard/welcome_screen_create_presentation.png",
    imageClassName: "welcome-screen-create-presentation-img",
    event: newPresentation,
  },
  {
    id: "import-presentation",
    image: "images/dashboard/welcome_screen_import.png",
    imageClassName: "welcome-screen-import-img",
    beta: true,
    event: () => ["modal/open", "pptx-importer"],
  },
];

const CtaCard: View<Way> = ({ id, image, imageClassName, beta, event }) => (
  <button
    type="button"
    className="welcome-screen-CTA"
    aria-label={t(`welcome/${id}`)}
    onClick={() => {
      // Two dispatches: this one does what the card promises, the next only tells which card it
      // was.
      dispatch(event());
      dispatch(["welcome-screen/action", id]);
    }}
  >
    <img
      className={imageClassName}
      src={entry("resources-url") + image}
      alt={t(`welcome/${id}-picture`)}
      draggable={false}
    />
    <div className="welcome-screen-CTA-text">{t(`welcome/${id}`)}</div>
    {beta && entry("beta_labels_allowed") && <div className="welcome-screen-beta-label">Beta</div>}
  </button>
);

const SecondaryCta: View = () => {
  const workspace = useSub("workspace/current");
  // Built here as an element and handed to `Tcomp` under the name `link`, together with the text
  // it belongs to.
  const link = (
    <a
      className="welcome-screen-link"
      href={entry("learn_the_basics_uri")}
      target="_blank"
      rel="noreferrer noopener"
      onClick={() => dispatch(["welcome-screen/action", "learn-the-basics"])}
    >
      <b>{t("welcome/basics-link")}</b>
    </a>
  );
  // The link to all presentations needs a workspace for its route, so it is absent until there is
  // one.
  return (
    <div className="welcome-seconday-cta">
      <p className="mt">
        <Tcomp text={t("welcome/basics")} components={{ link }} />
      </p>
      {workspace && <Link route={workspaceRoute(workspace)}>{t("frame/all-presentations")}</Link>}
    </div>
  );
};

/** A new person's first page in a workspace, inside the dashboard page. */
export const WelcomeScreen: View = () => {
  const user = useSub("user/current");
  // Only the first word is used: " Ada Lovelace " is trimmed and split to "Ada". Without the trim,
  // the leading space would make the first piece empty. With no user, or one that `lacksName`, the
  // header text receives `undefined`.
  const name = user && !lacksName(user) ? user.name.trim().split(" ")[0] : undefined;
  const workspaceName = useSub("workspace/current")?.name ?? "";
  return (
    <div className="welcome-screen-container">
      <div className="welcome-screen">
        <h1 className="welcome-screen-header">{t("welcome/header", { name })}</h1>
        <p className="welcome-screen-sub-header">{t("welcome/sub-header", { workspaceName })}</p>
        <div className="welcome-screen-cards">
          {ways.map((way) => (
            <CtaCard key={way.id} {...way} />
          ))}
        </div>
        <SecondaryCta />
      </div>
    </div>
  );
};

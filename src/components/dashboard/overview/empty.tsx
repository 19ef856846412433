import type { ListedWorkspace } from "app/dashboard/workspace";
import { t } from "app/services/l10n";
import { Hero } from "components/kit/display/hero/views";
import type { View } from "views";

/** Says what belongs here, above the outlines of three slides that wait for it. */
export const EmptyWorkspace: View<{ workspace: ListedWorkspace }> = ({ workspace }) => (
  <div className="dashboard-empty">
    <Hero
      title={t("frame/no-presentations")}
      description={t(workspace.guest ? "frame/nothing-shared-text" : "frame/no-presentations-text", workspace)}
    />
    <svg viewBox="0 0 992 180" aria-hidden="true">
      <rect x="1" y="1" width="313" height="177" rx="10" />
      <path d="M28 62V32h104v30zM28 80h150M28 96h118" />
      <rect x="339.5" y="1" width="313" height="177" rx="10" />
      <path d="M367 34h92M367 150v-40h30v40zM409 150V86h30v64zM451 150V70h30v80z" />
      <path d="M493 150v-52h30v52zM535 150V54h30v96zM577 150V78h30v72z" />
      <rect x="678" y="1" width="313" height="177" rx="10" />
      <circle cx="904" cy="58" r="26" />
      <path d="M679 112c60-46 110-40 160-12s100 18 151-12M679 150c80-30 190-34 311-14" />
    </svg>
  </div>
);

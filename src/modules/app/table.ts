/*
 * Builds the table from which the app container is made, keyed by the names that `app.start` is
 * given, such as "router". The config decides only whether `playbook` is in it.
 */
import type { Config } from "lib/config";
import { analyticsModule } from "modules/analytics/module";
import { authModule } from "modules/auth/module";
import { featureFlagsModule } from "modules/feature-flags/module";
import { loginModule } from "modules/login/module";
import { mainModule } from "modules/main/module";
import { marketingTrackersModule } from "modules/marketing-trackers/module";
import { onboardingModule } from "modules/onboarding/module";
import { pagesModule } from "modules/pages/module";
import { playbookModule } from "modules/playbook/module";
import { routerModule } from "modules/router/module";
import type { ModuleTable } from "runtime/app";

/**
 * With any `release_stage_group` but "dev" the spread gets `false` and adds no key, so `playbook`
 * is absent, not present as undefined.
 */
export function moduleTable(config: Config): ModuleTable {
  return {
    router: routerModule,
    auth: authModule,
    login: loginModule,
    pages: pagesModule,
    onboarding: onboardingModule,
    analytics: analyticsModule,
    "feature-flags": featureFlagsModule,
    main: mainModule,
    "marketing-trackers": marketingTrackersModule,
    ...(config.release_stage_group === "dev" && { playbook: playbookModule }),
  };
}

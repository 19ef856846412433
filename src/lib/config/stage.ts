import { defaults } from "lib/config/defaults";
import { envOverrides } from "lib/config/env";
import type { Config, ConfigFile, StageGroup } from "lib/config/types";

const WEB_DOMAIN = "ostrel.example";

/** Its text goes into the stage configuration script, so it may use nothing but its arguments. */
function chooseStageGroup(
  hostName: string | undefined,
  override: StageGroup | undefined,
  fallback: StageGroup,
  webDomain: string,
): StageGroup {
  if (override != null) return override;
  if (!hostName) throw new Error("hostname was not expected to be null");
  const preview = hostName.endsWith(`.${webDomain}`) ? hostName.slice(0, -webDomain.length - 1) : "";
  if (/\.(try|platform)(-prod)?$/.test(preview)) return "prod";
  if (/\.(try|platform)-dev$/.test(preview)) return "dev";
  return fallback;
}

/** A configuration file whose only group holds these values. */
export function configFileOf(values: Partial<Config>): ConfigFile {
  const group = values.release_stage_group ?? defaults.release_stage_group;
  return { default: group, [group]: values, env_overrides: envOverrides };
}

/** The script that the page loads first, from "config.js" beside its other files. It sets `ostrel_config`. */
export function stageConfigScript(file: ConfigFile): string {
  return `(() => {
  const table = ${JSON.stringify(file)};
  const host = window.__ostrel_export_base_web_url__ ?? location.hostname;
  const override = window.ostrel_release_stage_group_override;
  window.ostrel_config = table[(${chooseStageGroup})(host, override, table.default, ${JSON.stringify(WEB_DOMAIN)})];
})();
`;
}

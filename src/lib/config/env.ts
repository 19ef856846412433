/*
 * Connects configuration keys with environment variables and reads an environment through such a
 * table. The table is an argument of the reader, so a configuration file can bring its own in
 * place of the one here. Keys whose variable is unset are left out of the result, which lets it be
 * laid over other sources without hiding their values.
 */
import type { Config, ConfigFile, ConfigValues } from "lib/config/types";

/** Key: the environment variable that overrides it. */
export const envOverrides = {
  app_name: "OSTREL_APP_NAME",
  release_stage: "OSTREL_RELEASE_STAGE",
  platform: "OSTREL_PLATFORM",
  "desktop-quit-when-all-windows-closed": "OSTREL_QUIT_WHEN_ALL_WINDOWS_CLOSED",
  "desktop-app-context-isolation": "OSTREL_DESKTOP_CONTEXT_ISOLATION",
  "desktop-app-node-integration": "OSTREL_DESKTOP_APP_NODE_INTEGRATION",
  "desktop-app-remote-module": "OSTREL_DESKTOP_APP_REMOTE_MODULE",
  "desktop-app-sandbox": "OSTREL_DESKTOP_APP_SANDBOX",
  "desktop-app-jwplayer-ensure-https": "OSTREL_DESKTOP_APP_JWPLAYER_ENSURE_HTTPS",
  "desktop-request-single-instance": "OSTREL_DESKTOP_REQUEST_SINGLE_INSTANCE",
  ipc: "OSTREL_IPC",
  in_applications_folder: "OSTREL_IN_APPLICATIONS_FOLDER",
  auto_updating: "OSTREL_AUTO_UPDATING",
  document_sync_api_endpoint: "DOCUMENT_SYNC_API_ENDPOINT",
  document_sync_api_cdn_endpoint: "DOCUMENT_SYNC_API_CDN_ENDPOINT",
  asset_upload_api_endpoint: "ASSET_UPLOAD_API_ENDPOINT",
  app_asset_endpoint: "APP_ASSET_ENDPOINT",
  publish_user_assets_endpoint: "PUBLISH_USER_ASSETS_ENDPOINT",
  auth_client_id: "OSTREL_AUTH_CLIENT_ID",
  auth_client_id_web_2: "OSTREL_AUTH_CLIENT_ID",
  auth_endpoint: "OSTREL_AUTH_ENDPOINT",
  auth_leeway: "OSTREL_AUTH_LEEWAY",
  session_name: "OSTREL_SESSION_NAME",
  analytics_tracking: "OSTREL_ANALYTICS_TRACKING",
  segment_api_write_key: "OSTREL_SEGMENT_API_WRITE_KEY",
  analytics_braze_api_key: "OSTREL_ANALYTICS_BRAZE_API_KEY",
  analytics_braze_base_url: "OSTREL_ANALYTICS_BRAZE_BASE_URL",
  tevik_snowplow_tracker_address: "OSTREL_TEVIK_SNOWPLOW_TRACKER_ADDRESS",
  tevik_snowplow_post_path: "OSTREL_TEVIK_SNOWPLOW_POST_PATH",
  datadog_tracking: "OSTREL_DATADOG_TRACKING",
  datadog_rum_tracking: "OSTREL_DATADOG_RUM_TRACKING",
  datadog_rum_client_token: "OSTREL_DATADOG_RUM_CLIENT_TOKEN",
  datadog_rum_application_id: "OSTREL_DATADOG_RUM_APPLICATION_ID",
  exception_tracking: "OSTREL_EXCEPTION_TRACKING",
  intercom: "OSTREL_INTERCOM",
  intercom_env: "OSTREL_INTERCOM_ENV",
  "intercom-identity-verification": "OSTREL_INTERCOM_IDENTITY_VERIFICATION",
  "prompt-self-segmentation": "OSTREL_PROMPT_SELF_SEGMENTATION",
  "show-welcome-screen": "OSTREL_SHOW_WELCOME_SCREEN",
  dev_panel_layout_augmentation_tab_enabled: "DEV_PANEL_LAYOUT_AUGMENTATION_TAB_ENABLED",
} as const satisfies { readonly [Key in keyof ConfigValues]?: string };

/** "1", "true", "0" and "false" become booleans; an empty variable counts as unset. Numbers stay texts. */
export function readConfigEnv(
  environment: Readonly<Record<string, string | undefined>>,
  overrides: ConfigFile["env_overrides"],
): Partial<Config> {
  const found: Record<string, string | boolean> = {};
  // Goes by key, not by variable, so one variable may serve several keys: OSTREL_AUTH_CLIENT_ID
  // sets both `auth_client_id` and `auth_client_id_web_2`.
  for (const [key, variable] of Object.entries(overrides)) {
    const text = environment[variable];
    // Skips unset and empty variables alike. "0" is a text that isn't empty, so it gets through
    // and can switch something off.
    if (!text) continue;
    found[key] = envToValue(text);
    // Set even when the value equals what the key would have had anyway: the marker tells where a
    // value came from, not that it differs.
    found[`${key}-overridden-from-env`] = true;
  }
  return found;
}

/**
 * The comparison is exact: "TRUE" or "yes" stays a text, and a check such as `=== true` then fails
 * on it.
 */
function envToValue(text: string): string | boolean {
  if (text === "1" || text === "true") return true;
  if (text === "0" || text === "false") return false;
  return text;
}

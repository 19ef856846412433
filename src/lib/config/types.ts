import type { LogLevel } from "lib/logging";

export type StageGroup = "prod" | "dev";

export type ReleaseStage =
  | "local-dev"
  | "playground"
  | "unit-tests"
  | "integration-tests"
  | "ui-tests"
  | "branch"
  | "canary-dev"
  | "local-prod"
  | "branch-prod"
  | "canary"
  | "stable"
  | "app-store";

export type Platform = "win" | "linux" | "mac" | "web" | "ios" | "android";

/** The configuration of every process. A flag for each stage and platform is true for the build's own. */
export type Config = ConfigValues &
  Readonly<Record<ReleaseStage | Platform, boolean>> & {
    readonly [Key in keyof ConfigValues as `${Key}-overridden-from-env`]?: true;
  };

/** Keys as the configuration files spell them; texts that write "-" for "_" mean the same key. */
export interface ConfigValues {
  // Build, stage, platform
  readonly app_name: string;
  readonly version: string;
  readonly git_commit: string;
  readonly ci_build_number: number;
  readonly dist_id: string;
  readonly release_stage: ReleaseStage;
  readonly release_stage_group: StageGroup;
  readonly platform: Platform;
  readonly platform_group: "desktop" | "web" | "mobile";
  readonly platforms: readonly Platform[];
  readonly channel_name: string;
  readonly channel_name_desktop_app: string;
  readonly channel_name_mobile_app: string;
  readonly log_level: LogLevel;
  readonly warn_about_missing_translations: boolean;

  // Derived
  /** Platform is win, linux or mac. */
  readonly "desktop-app": boolean;
  readonly "mobile-app": boolean;
  readonly "mobile-shell": boolean;
  readonly "mobile-tablet": boolean;
  readonly "auto-updater": AutoUpdaterState;
  /** Base address of the page's static files, ends in "/". */
  readonly "resources-url": string;
  /** Whose look the window takes. */
  readonly "platform-ui": Platform;
  /** base_web_url in the web build, else base-desktop-url. */
  readonly "base-platform-url": string;
  /** Of the machine the page runs on. */
  readonly "runtime-platform"?: "chrome-os" | "linux" | "mac" | "win";
  readonly "config-processed": true;

  // Desktop shell
  readonly "desktop-app-scheme": string;
  readonly "desktop-app-user-data-dir": string;
  /** "ostrel://-" in the texts. */
  readonly "base-desktop-url": string;
  readonly "desktop-origin": string;
  readonly "desktop-quit-when-all-windows-closed": boolean;
  /** "http://localhost:<port>/" */
  readonly "base-desktop-assets-url": string;
  readonly "ipc-channel": string;
  /** The folder under which the shell finds "resources/public". */
  readonly "frontend-resources-path": string;
  readonly "desktop-app-context-isolation": boolean;
  readonly "desktop-app-node-integration": boolean;
  readonly "desktop-app-remote-module": boolean;
  readonly "desktop-app-sandbox": boolean;
  readonly "desktop-app-jwplayer-ensure-https": boolean;
  readonly "desktop-request-single-instance": boolean;
  readonly "desktop-tabs": boolean;
  /** False with Chromium: the page mounts its own context menu on the desktop too. */
  readonly "native-context-menus": boolean;
  /** False with Chromium: the page draws the application menu. */
  readonly "native-menu-bar": boolean;
  /** True with Chromium: the window has the system's title bar, so the tab bar draws no window buttons and leaves them no room. */
  readonly "native-window-frame": boolean;
  readonly ipc: boolean;
  readonly "ipc-sync": boolean;
  readonly in_applications_folder: boolean;
  readonly auto_updating: boolean;
  readonly auto_updater_base_url: string;
  readonly "auto-updater-base-url-desktop": string;
  readonly "auto-updater-base-url-mobile": string;
  readonly "ostrel-scheme-embed-player-origin": boolean;

  // Addresses
  readonly document_sync_api_endpoint: string;
  readonly document_sync_api_cdn_endpoint: string;
  readonly document_sync_pool_size: number;
  readonly asset_upload_api_endpoint: string;
  readonly templates_api_endpoint: string;
  readonly app_asset_endpoint: string;
  readonly publish_user_assets_endpoint: string;
  readonly user_assets_endpoint: string;
  readonly photo_service_endpoint: string;
  readonly gif_service_endpoint: string;
  readonly video_service_endpoint: string;
  readonly web_fonts_endpoint: string;
  readonly google_endpoint: string;
  readonly jwplayer_endpoint: string;
  readonly flags_endpoint: string;
  readonly document_preview_endpoint: string;
  readonly pptx_exporter_fntdata_url: string;
  readonly "preload-data-hosts": readonly string[];
  readonly base_web_url: string;
  readonly related_web_urls: readonly string[];
  readonly export_document_base_web_url: string;
  readonly base_platform_app_url: string;
  readonly base_external_link_url: string;
  readonly third_party_notices_link: string;
  readonly legal_tou_uri: string;
  readonly legal_dpa_uri: string;
  readonly legal_privacy_policy_uri: string;
  readonly help_center_uri: string;
  readonly status_page_uri: string;
  readonly whats_new_uri: string;
  readonly website_uri: string;
  readonly learn_the_basics_uri: string;
  readonly quickmenu_help_uri: string;
  readonly "analytics-help-uri": string;
  readonly "publishing-help-uri": string;
  readonly "fonts-help-uri": string;
  readonly "account-deletion-help-uri": string;
  readonly "guest-workspaces-help-uri": string;
  readonly "manage-workspace-roles-help-uri": string;
  readonly ostrel_download_uri: string;
  readonly "support-email": string;
  readonly "mobile-app-store-url": string | null;
  readonly "mobile-app-store-review-url": string | null;

  // Sign-in
  readonly auth_client_id: string;
  readonly auth_client_id_web_2: string;
  /** A host name, or an origin with its own scheme. */
  readonly auth_endpoint: string;
  /** Seconds. */
  readonly auth_leeway: number;
  readonly session_name: string;
  readonly "legal-consent-version": number;

  // Analytics, support, error reports: nothing may fail while these are off
  readonly analytics_tracking: boolean;
  readonly segment_api_write_key: string;
  readonly analytics_braze_api_key: string;
  readonly analytics_braze_base_url: string;
  readonly tevik_snowplow_tracker_address: string;
  readonly tevik_snowplow_post_path: string;
  readonly datadog_tracking: boolean;
  readonly datadog_rum_tracking: boolean;
  readonly datadog_rum_client_token: string | null;
  readonly datadog_rum_application_id: string | null;
  readonly exception_tracking: boolean;
  /** These three: empty leaves the service off. */
  readonly bugsnag_api_key: string;
  readonly tag_manager_id: string;
  readonly fullstory_org_id: string;
  readonly intercom: boolean;
  readonly intercom_env: string;
  readonly "intercom-identity-verification": boolean;
  readonly quickmenu_intercom_tour_id: number;
  readonly template_picker_tour_id: number;
  readonly "prompt-self-segmentation": boolean;
  readonly "should-log-hiring-message": boolean;
  readonly mobile_shake_for_logs: boolean;
  readonly mobile_console_logging_enabled: boolean;

  // Features
  readonly templates_offline_support: boolean;
  readonly prefetch_stickers: boolean;
  readonly beta_labels_allowed: boolean;
  readonly expose_feature_flags: boolean;
  readonly "vudo-update-context-timeout-ms": number;
  readonly "vudo-fetch-server-flags": boolean;
  readonly "live-collab-available": Readonly<Record<string, boolean>>;
  readonly "show-welcome-screen": boolean;
  readonly "shows-download-ios-app": boolean;
  readonly "shows-download-android-app": boolean;
  readonly dev_panel_enabled: boolean;
  readonly dev_panel_layout_augmentation_tab_enabled: boolean;
  readonly "context-menu-inspect-in-dev-panel": boolean;
  readonly debug_interceptors: boolean;
  /** Each event leaves a measure on the page's performance timeline. */
  readonly performance_marks: boolean;
  /** People with an address there count as "internal-user" for the flag service. */
  readonly "internal-email-domains": readonly string[];
  /** Parent domain of the website, for the cookie that tells it of a log-in; absent: the page's own host. */
  readonly "website-cookie-domain"?: string;

  // Outside services. Client secrets are not here: only the backend has them
  readonly magic_bell_api_key: string;
  readonly pusher_key: string;
  readonly pusher_cluster: string;
  readonly pusher_host: string;
  readonly pusher_port: number;
  readonly pusher_path: string;
  readonly integration_google_app_id: string;
  readonly integration_google_spreadsheet_scopes: string;
  readonly integration_google_spreadsheet_client_id: string;
  readonly integration_google_analytics_scopes: string;
  readonly integration_google_analytics_client_id: string;

  /** Where templates are checked; absent: everywhere */
  readonly "template-production-workspace-id"?: string;

  /** Stands in exported files; absent: nothing does */
  readonly "pptx-export-company"?: string;
}

/** Keys that follow from the others. */
export type DerivedKey =
  | "desktop-app"
  | "mobile-app"
  | "mobile-shell"
  | "mobile-tablet"
  | "auto-updater"
  | "resources-url"
  | "platform-ui"
  | "base-platform-url"
  | "runtime-platform"
  | "config-processed";

export interface AutoUpdaterState {
  readonly state: "disabled" | "enabled" | "error";
  readonly errorMessage?: "error--auto-updating-not-in-applications-folder";
  readonly fx?: "desktop-shell-ipc";
}

/** What the page finds in window["ostrel-shell-to-app-config"]; wins over the stage configuration. */
export type ShellToAppConfig = Partial<Config> &
  Pick<
    ConfigValues,
    "base-desktop-assets-url" | "ipc-channel" | "desktop-app-context-isolation" | "frontend-resources-path"
  >;

/** "config.json" and the table in the stage configuration script. */
export interface ConfigFile extends Readonly<Partial<Record<StageGroup, Partial<Config>>>> {
  readonly default: StageGroup;
  /** Key: the environment variable that overrides it. */
  readonly env_overrides: Readonly<Record<string, string>>;
}

interface Window {
  readonly "ostrel-ipc"?: import("api/shell").ShellBridge;
  readonly "ostrel-shell-to-app-config"?: import("lib/config").ShellToAppConfig;
  /** Of the chosen stage group; set by the stage configuration script. */
  ostrel_config?: Partial<import("lib/config").Config>;
  /** Set before the script: wins over every rule. */
  ostrel_release_stage_group_override?: import("lib/config").StageGroup;
  /** Set before the script: chooses the group in place of the page's host. */
  __ostrel_export_base_web_url__?: string;
  /** With the key "expose_feature_flags". */
  ostrel_feature_flags?: Readonly<Record<string, boolean>>;
  /** An export page can be printed. */
  __ostrel_ready__?: true;
  /** Has a loaded export page draw other slides, given as in "preload-data"; they can be printed when it settles. */
  __ostrel_draw__?: (data: string) => Promise<void>;
}

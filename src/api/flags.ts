/** Answer of GET "/flags" to the flag service's front-end client: switched-on flags only. Values: `resources/flags.json` of the backend. */
export interface FlagAnswer {
  readonly toggles: readonly FlagToggle[];
}

export interface FlagToggle {
  readonly name: string;
  readonly enabled: true;
  /** Name "disabled": no variant. */
  readonly variant: {
    readonly name: string;
    readonly enabled: boolean;
    readonly payload?: { readonly type: "json" | "string"; readonly value: string };
  };
}

/** What the client sends along, as the query. */
export interface FlagContext {
  readonly appName: string;
  readonly userId?: string;
  readonly properties: {
    readonly platform: string;
    readonly platform_group: string;
    readonly ci_build_number: string;
    readonly "internal-user": "true" | "false";
    readonly "workspace-id"?: string;
  };
}

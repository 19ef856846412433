/*
 * Declares the state, events, effects and subscription of the account settings by merging them
 * into the app's shared interfaces. A step name is the key for saving: it picks the part of the
 * dialog to open and the slot that holds the status of its last save. Notification switches are
 * keyed by preference instead.
 */
import type { Preferences } from "api/objects";

export type AccountSettingsStep =
  "avatar" | "name" | "email" | "password" | "app-notifications" | "email-notifications" | "account-deletion";

/** Absent: nothing was asked. */
export type SaveStatus = "progress" | "ok" | "error";

/**
 * Maps each preference to its own name if it is a boolean and to never otherwise. never drops out
 * of a union, so of { a: boolean; b: string } only "a" is left.
 */
export type NotificationSwitch = {
  [Key in keyof Preferences]: Preferences[Key] extends boolean ? Key : never;
}[keyof Preferences];

declare module "app/state" {
  interface AppState {
    readonly accountSettings?: { readonly [Step in AccountSettingsStep]?: SaveStatus };
  }
}

declare module "store/registry" {
  interface Events {
    /** Without one: the overview. */
    "account-settings/go-to": [step?: AccountSettingsStep];
    "account-settings/set-status": [step: AccountSettingsStep, status?: SaveStatus];
    "account-settings/save-avatar": [file: File];
    "account-settings/current-avatar-loaded": [];
    "account-settings/current-avatar-failed": [];
    "account-settings/avatar-preview-loaded": [];
    "account-settings/avatar-preview-failed": [];
    "account-settings/save-name": [name: string];
    "account-settings/save-email": [email: string];
    "account-settings/request-password-reset": [];
    /** It goes back, with a message, when it can't be stored. */
    "account-settings/set-notification-preference": [key: NotificationSwitch, on: boolean];
  }

  interface Effects {
    /** "account-settings/set-status" */
    "account-settings/save": { readonly step: AccountSettingsStep; readonly work: () => Promise<unknown> };
    "account-settings/store-switch": { readonly key: NotificationSwitch; readonly on: boolean };
  }

  interface Subs {
    "account-settings/status": [[step: AccountSettingsStep], SaveStatus | undefined];
  }
}

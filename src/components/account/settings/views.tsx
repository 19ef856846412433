export type AccountSettingsStep =
  "avatar" | "name" | "email" | "password" | "app-notifications" | "email-notifications" | "account-deletion";

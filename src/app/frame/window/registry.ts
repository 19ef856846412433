import type { DocumentPermission } from "api/endpoints";

declare module "store/registry" {
  interface Events {
    /** In the person's browser or a new window; http, https and mailto only. */
    "app/open-url": [url: string];
    /** From the window's "online" and "offline". */
    "app/set-online": [online: boolean];
    /** The page's start-up work is done. */
    "app/set-ready": [ready: boolean];
    "app-theme/toggle-dark-mode": [];
    /** On the application's icon; 0 removes it. */
    "badge/set-count": [count: number];
    /** The support chat, or a mail where there is none; the text is the first message. */
    "support/contact": [message?: string];
    "public-profile/link-opened": [];
  }

  interface Subs {
    "app/offline": [[], boolean];
    /** The page's start-up work is done. */
    "app/ready": [[], boolean];
    /** Class words of the root for the window's look. */
    "app/appearance-class": [[], string];
    /** Of the phone application, where one is offered. */
    "app/store-urls": [[], { readonly ios?: string; readonly android?: string }];
    "app-bar/suppressed": [[], boolean];
    "help-menu/hidden": [[], boolean];
    /** From an update's notice until "update-banner/close". */
    "update-banner/shown": [[], boolean];
    "support-chat/available": [[], boolean];
    "support-chat/unread-count": [[], number | undefined];
    /** "en-GB" */
    "user/number-locale": [[], string];
    "public-profile/link-enabled": [[], boolean];
    "public-profile/new": [[], boolean];
    "document/permissions": [[], ReadonlySet<DocumentPermission>];
  }
}

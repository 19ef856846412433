/**
 * Holds the words for signing in and out, for consent to new terms, and for page titles and
 * failures. `table` spreads them in after those of sync, and a key repeated in a later group would
 * win. `{domain}` and `{email}` are filled by `translator`, whose pattern takes braces only, so
 * `#[link]` in the consent text is still there in what `t` returns. `as const` keeps the literal
 * types from which parameters are derived: "page/invitation-sent-to" demands an `email`, which a
 * plain `string` wouldn't. The own-unsent and foreign-unsent groups each have a question, comment,
 * discard and keep text.
 */
export const session = {
  "session/offline-logout": "You can’t sign out while you’re offline. Connect to the network and try again.",
  "session/sso-enabled": "Looks like single sign-on (SSO) is enabled for {domain}. Please log in with SSO.",
  "session/duplicate-email": "We had trouble signing you in. Please contact customer support with your email for help.",
  "session/invalid-state": "Invalid state. Please try to log in again.",
  "session/email-unverified":
    "Something went wrong, are you sure you've verified your email? Please click on the link in your inbox and try logging in again.",
  "session/login-failed": "Something went wrong, please try to log in again.",
  "session/own-unsent-question": "Sign out and lose your latest changes?",
  "session/own-unsent-comment":
    "Some changes couldn’t be sent and are only on this device. Signing out deletes them. Stay signed in, and they are sent as soon as possible.",
  "session/own-unsent-discard": "Sign out and lose changes",
  "session/own-unsent-keep": "Stay signed in",
  "session/foreign-unsent-question": "Delete another account’s unsent changes?",
  "session/foreign-unsent-comment":
    "The account that was used here before has changes that are only on this device. Sign in with that account to send them. Going on with this one deletes them.",
  "session/foreign-unsent-discard": "Delete changes",
  "session/foreign-unsent-keep": "Use the other account",

  "consent/header": "Our terms have changed",
  "consent/description": "Please read the new #[link] and accept them to go on. Your presentations stay as they are.",
  "consent/link": "terms of use",
  "consent/statement": "I have read the terms of use and accept them.",
  "consent/confirm": "Accept and continue",

  "page/dashboard-title": "Dashboard",
  "page/offline-title": "You’re offline",
  "page/offline-text":
    "This page isn’t on this device yet. Your work is safe, and the page opens as soon as you’re back online.",
  "page/unreachable-title": "Ostrel can’t reach its server",
  "page/unreachable-text": "Your work is safe on this device. Check your connection, then try again.",
  "page/backend-title": "The server has a problem",
  "page/backend-text": "It couldn’t answer just now. Your work is safe on this device. Try again in a moment.",
  "page/sign-in-title": "You’re not signed in",
  "page/sign-in-text": "Signing in didn’t work this time. Try again to go on.",
  "page/unknown-title": "This page didn’t open",
  "page/unknown-text": "Your work is safe on this device. Trying again loads the page anew.",
  "page/open-failed": "That presentation couldn’t be opened.",
  "page/workspace-unavailable": "That workspace no longer exists, or you are not a member of it.",
  "page/invitation-sent-to": "It was sent to {email}.",
  "page/share-link-refused": "This link no longer works. Ask whoever sent it for a new one.",
  "page/share-link-for-another":
    "This link was sent to another address than {email}. Sign in with that one to open it.",
  "page/integration-failed": "The connection couldn’t be made. Start it again from your presentation.",
} as const;

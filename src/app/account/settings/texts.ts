/*
 * Holds the wording of the account page by key, from headings and buttons to failure notices, and
 * exports it as one translator, t. An entry is a plain string or, where the wording depends on a
 * number, a function that takes the count and returns the string. Markers in braces, such as
 * {email} and {kind}, and those of the form #[button] are ordinary characters here: nothing in
 * this object fills them in. A marker's name is therefore part of the contract with the views and
 * has to survive rewording and translation.
 */
import { translator } from "app/services/l10n";

/**
 * What the entries written as functions take: the number picks the wording and can also appear in
 * it.
 */
type Count = { count: number };

/**
 * The functions put the count in at once and leave the other markers standing: a count of 3 makes
 * "account/owned" begin "You own 3 workspaces: #[names].", while 1 gives "You own #[names].", with
 * no number in it. The two tests differ on purpose of grammar: "account/owned" asks for more than
 * 1, so 0 would read like 1, whereas "account/following-count" asks for exactly 1, so 0 gives
 * "Following 0 presentations" and 1 gives "Following 1 presentation".
 */
export const t = translator({
  "account/title": "Your account",
  "account/avatar": "Picture",
  "account/name": "Name",
  "account/email": "E-mail",
  "account/password": "Password",
  "account/email-notifications": "E-mail notifications",
  "account/app-notifications": "App notifications",
  "account/account-deletion": "Delete account",
  "account/delete": "Delete…",
  "account/save": "Save",
  "account/not-saved": "The change to your account wasn’t saved. Check your connection and try again.",

  "account/current-picture": "Your picture",
  "account/new-picture": "Your new picture",
  "account/choose-picture": "Choose a picture",
  "account/picture-failed": "The picture wasn’t saved. Check that the file is an image, and try again.",
  "account/name-label": "The name that others see",
  "account/edit": "Edit",
  "account/email-label": "The address that you log in with, and that gets your mail",
  "account/password-text": "Your password is changed on a page of its own, by a link that goes to {email}.",
  "account/password-press": "Press #[button] to get it.",
  "account/password-again": "If no mail comes, press #[button] once more.",
  "account/password-send": "Send link",
  "account/password-sent": "The link is on its way to {email}.",
  "account/password-failed": "The link wasn’t sent. Check your connection and try again.",

  "account/owned": ({ count }: Count) =>
    count > 1
      ? `You own ${count} workspaces: #[names]. Each passes to its longest-standing admin or member, or is deleted if nobody else is in it. #[help]`
      : "You own #[names]. It passes to its longest-standing admin or member, or is deleted if nobody else is in it. #[help]",
  "account/deletion-help": "More about deleting an account",
  "account/deletion-consent": "Deleting your account can’t be undone.",
  "account/fact-access": "You lose access to all your workspaces and presentations.",
  "account/fact-data":
    "Your private presentations and folders are deleted, also for those you share them with. So are your picture, addresses and settings.",
  "account/fact-traces": "What you made for a workspace stays there, without your name.",
  "account/confirm-email": "Type your e-mail address to confirm",
  "account/deletion-failed": "Your account wasn’t deleted. Check your connection and try again.",

  "account/write-to-me": "Write to me when somebody",
  "account/mail-share": "Shares a presentation with me",
  "account/mail-assignment": "Gives me a slide",
  "account/mail-comment": "Comments or mentions me",
  "account/short-share": "Sharing",
  "account/short-assignment": "Assignments",
  "account/short-comment": "Comments",
  "account/mails-all": "All",
  "account/mails-none": "None",
  "account/mails-only": "{kind} only",
  "account/switch-failed":
    "The setting couldn’t be saved, and is as it was before. Check your connection and try again.",

  "account/following-count": ({ count }: Count) =>
    `Following ${count} ${count === 1 ? "presentation" : "presentations"}`,
  "account/following": "Following",
  "account/auto-follow": "Follow what I create, edit or comment on",
  "account/followed": "Presentations you follow",
  "account/followed-text": "You hear of what happens in these.",
  "account/unfollow": "Unfollow",
  "account/because-comment": "You commented",
  "account/because-manual-subscription": "You chose to follow",
  "account/because-slide-assignment": "You were given a slide",
  "account/because-document-create": "You created it",
  "account/because-document-edit": "You edited it",

  "account/slack": "Slack",
  "account/slack-switch": "Send my notifications to Slack too",
  "account/slack-absent": "Not connected.",
  "account/slack-absent-text": "It takes one step on Slack’s page.",
  "account/slack-connect": "Connect",
  "account/slack-connected": "Connected to Slack",
  "account/slack-connected-as": "Connected as #[user] in #[team] on Slack.",
  "account/slack-disconnect": "Disconnect",
});

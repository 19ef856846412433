/*
 * Gives the dashboard's dialogs their wording, through one t that they all import. Keys are
 * grouped by the dialog they serve, and the dialogs pick between variants such as moving and
 * copying, or member and guest, by choosing a key.
 */
import { translator } from "app/services/l10n";

/**
 * Two kinds of gaps occur. Those in braces are filled from the values passed to t, so “Move to
 * {folder_title}” needs a folder_title from its caller. Those like #[title] are filled by Tcomp
 * with elements from its components, here names in bold. Renaming a gap means renaming it at the
 * caller too. The keys starting with “move/question-” and “move/text-” are put together at run
 * time, so a search for the full key finds no use. The dialogs also ask for keys that aren't in
 * this table, such as “common/cancel” and “frame/untitled”.
 */
export const t = translator({
  "name/new-title": "New folder",
  "name/rename-title": "Rename folder",
  "name/placeholder": "Folder name",
  "name/create": "Create folder",
  "name/save": "Save",
  "name/emoji": "Choose an emoji",
  "name/no-emoji": "No emoji",
  "name/emoji-failed": "The emoji didn’t load. Check your connection and reload.",

  "move/presentation-title": "Move presentation",
  "move/folder-title": "Move folder",
  "move/to": "Move to {folder_title}",
  "move/confirm": "Move",
  "move/gone": "Nothing was moved: somebody else has just moved or deleted it.",
  "move/folder-refused": "This folder can’t go there.",
  "move/view-only": "You can only view this presentation’s folder, so nothing can be taken out of it.",
  "move/question-workspace": "Show it to everyone?",
  "move/question-self": "Make it private?",
  "move/question-folder": "Change who sees it?",
  "move/text-workspace": "#[title] moves to #[place]. Everyone in #[workspace] can then see and change it.",
  "move/text-self":
    "#[title] moves to #[place]. The others in #[workspace] can then no longer open it, unless you have invited them to it.",
  "move/text-folder-from-self": "#[title] moves to #[place]. The people of that shared folder can then open it.",
  "move/text-folder":
    "#[title] moves to #[place]. The people of that shared folder can then open it, and the others in #[workspace] no longer, unless you have invited them to it.",
  "move/offline-title": "You are offline",
  "move/offline-text":
    "Moving a presentation to another space needs a connection. Nothing was moved; try again when you are back online.",

  "change/move-title": "Move “{presentation_title}”",
  "change/copy-title": "Duplicate “{presentation_title}”",
  "change/private-text": "#[title] goes to #[place] in the workspace that you choose.",
  "change/shared-text": "A copy of #[title] goes to #[place] in the workspace that you choose.",
  "change/plain-text": "Everyone in the workspace that you choose can then see and change it.",
  "change/move-note":
    "Its comments, reactions, assignees, version history and links stay behind and are deleted. Whoever was invited to it can no longer open it.",
  "change/copy-note": "The copy is yours, and doesn’t follow the original.",
  "change/move": "Move to {workspace_title}",
  "change/copy": "Duplicate to {workspace_title}",
  "change/list": "Workspaces",
  "change/none": "You need a workspace of your own for that.",

  "leave/workspace-title": "Leave workspace",
  "leave/member-text":
    "You can no longer open anything in {name}, not even what is in “Only me”. That waits for you in case you come back; until then, nobody else can open it either.",
  "leave/guest-text":
    "You lose what the people of {name} have shared with you. To come back you need a new invitation.",

  "guest/title": "You are a guest here",
  "guest/text": "Guests work on what is shared with them. To make presentations of your own, you need a workspace.",
  "guest/help": "More about guests",
  "guest/create": "Create a workspace",
  "guest/remove-title": "Remove access",
  "guest/remove-text": "{guestName} loses every presentation of this workspace that was shared with them.",
});

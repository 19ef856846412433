/*
 * Gathers the dashboard's wording in one translator, t, under keys made of an area and a case.
 * Most entries are plain strings whose placeholders in braces are filled from the parameters of
 * the call. Where the grammar depends on a number, the entry is a function instead, either written
 * out or built by counted. Keys and placeholders are a contract with the callers: the dashboard's
 * title subscription even builds its library keys from a route parameter, so "templates", "fonts",
 * "images", "videos" and "title" must all exist under "library/".
 */
import { translator } from "app/services/l10n";

/**
 * Builds an entry that chooses between two wordings. A count of exactly 1 gives the first as it
 * stands, so it has to spell out its own "1". Every other count, 0 included, gives the second with
 * the number in place of "#", formatted for the locale: 3 turns "# items were deleted for good"
 * into "3 items were deleted for good". Only the first "#" is replaced, so a text can hold just
 * one.
 */
const counted = (one: string, many: string) => (params: { count: number }) =>
  params.count === 1 ? one : many.replace("#", params.count.toLocaleString());

/**
 * Parameters for messages about items that lost their folder. With “Plan” as names, 1 as count and
 * "Only me" as place, change/folder-gone reads: The folder of “Plan” is deleted, so it is now in
 * Only me.
 */
interface Homeless {
  /** Each in quotation marks. */
  readonly names: string;
  /**
   * Isn't shown itself; it only switches verbs and pronouns, singular at 1 and plural otherwise.
   * It has to agree with the names, so trash/restore passes 1 for the single name it gives,
   * however many entries come back.
   */
  readonly count: number;
  /**
   * The display name of the new place, put into the sentence right after "in".
   */
  readonly place: string;
}

/** What moves, deletions and their messages say; the editor's menus use them too. */
export const t = translator({
  "space/workspace": "Everyone",
  "space/private": "Only me",
  "space/shared": "Shared with me",
  "library/title": "Library",
  "library/templates": "Templates",
  "library/fonts": "Fonts",
  "library/images": "Images",
  "library/videos": "Videos",

  "change/refused":
    "Your change to “{name}” wasn’t kept: somebody else changed it or the folder first, or you no longer have the right. It is in {place}.",
  "change/brought-home": ({ names, count, place }: Homeless) =>
    `${names} ${count === 1 ? "is" : "are"} now in ${place}: ${count === 1 ? "its" : "their"} folder is deleted or no longer shared with you`,
  "change/folder-gone": ({ names, count, place }: Homeless) =>
    `The folder of ${names} is deleted, so ${count === 1 ? "it is" : "they are"} now in ${place}`,
  "change/refused-gone": "Your change to “{name}” wasn’t kept: somebody else has moved or deleted it, or its folder.",

  "folder/new-name": "New folder",
  "folder/parent-gone": "“{name}” wasn’t created: its place is gone, or you may no longer add to it.",
  "folder/gone": "“{name}” was deleted, moved or is no longer shared with you",

  "presentation/place-gone": "No presentation was made: that folder is gone, or you may only view it.",
  "presentation/not-renamed": "The presentation wasn’t renamed: it is gone, or you may no longer edit it.",
  "presentation/not-deleted": "The presentation wasn’t deleted: it is gone already, or you may not delete it.",
  "presentation/leave-question": "Leave “{name}”?",
  "presentation/leave-comment": "You can’t open it any more, until somebody shares it with you again.",
  "presentation/leave": "Leave presentation",
  "presentation/left": "“{name}” is no longer shared with you",
  "presentation/not-left": "You couldn’t leave the presentation. Check your connection and try again.",

  "link/copied": "Link copied",
  "link/folder-copied": "Link copied. Everyone in the workspace can open it.",
  "link/private-copied": "Link copied. Only you can open it.",
  "link/shared-copied": "Link copied. Only the people of this folder can open it.",
  "link/not-copied": "The link couldn’t be copied. Here it is: {url}",

  "move/no-longer-possible": "Nothing was moved: it has changed place, or one of the folders is gone or view-only now.",
  "move/done": "Moved to {name}",
  "move/to-workspace": "“{documentTitle}” is now in {workspaceName}",
  "move/to-workspace-private": "“{documentTitle}” is now in your private space in {workspaceName}",
  "move/copied-to-workspace": "A copy of “{documentTitle}” is in your private space in {workspaceName}",
  "move/show": "Show",

  "delete/question": "Delete “{name}”?",
  "delete/to-trash": "Move to trash",
  "delete/for-good": "Delete for good",
  "delete/folder-to-trash": "The folder goes to the trash with all that is in it. You can restore it for 30 days.",
  "delete/folder-for-good": "The folder and all that is in it are deleted for everyone. This can’t be undone.",
  "delete/presentation-to-trash": "It goes to the trash. You can restore it for 30 days.",
  "delete/presentation-for-good": "The presentation is deleted for everyone. This can’t be undone.",
  "delete/template-for-good": "The template is deleted for everyone. Presentations made from it stay.",
  "delete/in-trash": "“{name}” is in the trash",
  "delete/done": "“{name}” was deleted",

  "trash/title": "Trash",
  "trash/empty": "Empty trash",
  "trash/gone": "That is no longer in the trash: somebody has restored or deleted it.",
  "trash/restore": "Restore",
  "trash/open": "This presentation is in the trash",
  "trash/open-by": "{name} put this presentation in the trash",
  "trash/open-folder": "“{folder}”, the folder of this presentation, is in the trash",
  "trash/open-folder-by": "{name} put “{folder}”, the folder of this presentation, in the trash",
  "trash/restored": "“{name}” is back in {place}",
  "trash/delete-question": "Delete “{name}” for good?",
  "trash/delete-comment": "It is deleted for everyone, with all that is in it. This can’t be undone.",
  "trash/empty-question": "Empty the trash?",
  "trash/empty-comment": counted(
    "1 item is deleted for everyone. This can’t be undone.",
    "# items are deleted for everyone. This can’t be undone.",
  ),
  "trash/deleted": counted("1 item was deleted for good", "# items were deleted for good"),

  "leave-workspace/failed": "You couldn’t leave {name}. Check your connection and try again.",
});

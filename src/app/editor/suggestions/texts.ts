/*
 * Builds the `t` that gives the wording of the layout ideas strip and of its feedback dialog by
 * key.
 */
import { translator } from "app/services/l10n";

/**
 * "ideas/feedback-shared" names the folder that "suggestions/feedback-folder-id" looks for by
 * name, so a new folder name has to be entered in both places, or people are told of a folder that
 * their slide doesn't go to.
 */
export const t = translator({
  "ideas/label": "Layout ideas",
  "ideas/explore": "Explore layout ideas",
  "ideas/hint": "Layout ideas help you design your slide.",
  "ideas/idea": "Idea {number}",
  "ideas/click-to-apply": "Click to apply this layout",
  "ideas/looking": "Looking for ideas",
  "ideas/none": "There are no other layouts for this slide.",
  "ideas/previous": "Previous ideas",
  "ideas/next": "More ideas",
  "ideas/outdated": "The slide has changed, and that layout no longer fits. Pick another one.",
  "ideas/share-feedback": "Share feedback",
  "ideas/feedback-question": "How can we improve suggestions for this slide?",
  "ideas/feedback-advice":
    "Please mention what’s the issue (e.g. UX, number of suggestions, layout options, slide content)",
  "ideas/feedback-shared": "This slide will be shared with the suggestions team, in their folder “mim”.",
  "ideas/send": "Send",
  "ideas/feedback-failed": "Your feedback couldn’t be sent. Check your connection and try again.",
});

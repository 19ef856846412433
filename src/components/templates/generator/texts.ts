/*
 * Supplies the brand generator's texts by key, with names in braces as places for values.
 * "generator/unknown" and "generator/failed" are reached through a key built from a miss's reason,
 * so a new reason needs its text here.
 */
import { translator } from "app/services/l10n";

export const t = translator({
  "generator/title": "Template from your brand",
  "generator/domain": "Your company’s web address",
  "generator/domain-hint": "Such as harbour.example. Enter looks up its colours and logo.",
  "generator/example": "Try an example",
  "generator/color": "Colour {color}",
  "generator/other-color": "Another colour",
  "generator/logo": "Change logo",
  "generator/create": "Create template",
  "generator/empty": "Slides in your colours, with your logo",
  "generator/empty-text": "Type your company’s web address above.",
  "generator/unknown": "No brand is known at “{domain}”. Check the address, or choose a colour and a logo yourself.",
  "generator/failed":
    "“{domain}” couldn’t be looked up. Press Enter to try again, or choose a colour and a logo yourself.",
});

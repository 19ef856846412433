/*
 * Draws or counts the badge and passes it to the shell. On Windows the number is painted on a
 * canvas that never joins the page and goes out as a data URL; elsewhere the bare count is sent.
 */
import { send } from "app/services/shell-ipc";
import { entry } from "lib/config";

const SIZE = 16;

function badgeImage(count: number): string | undefined {
  const canvas = Object.assign(document.createElement("canvas"), { width: SIZE, height: SIZE });
  const context = canvas.getContext("2d");
  // Without a drawing context the result is undefined, the same value that updateBadge sends for a
  // count of 0.
  if (!context) return undefined;
  const middle = SIZE / 2;
  context.fillStyle = "#e84a40";
  context.arc(middle, middle, middle, 0, 2 * Math.PI);
  context.fill();
  context.fillStyle = "white";
  context.font = "10px Helvetica Neue Bold";
  context.textAlign = "center";
  context.textBaseline = "middle";
  context.fillText(String(count), middle, middle);
  return canvas.toDataURL();
}

/** The unread count on the application's icon; 0 removes it. Windows takes a picture, not a number. */
export function updateBadge(count: number): void {
  if (entry("platform") === "win") send(["badge/set-icon", count > 0 ? badgeImage(count) : undefined]);
  else send(["badge/set-count", count]);
}

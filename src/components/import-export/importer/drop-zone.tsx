/*
 * Takes a file dropped on the page and decides what to do with it. FileDropZone handles the drag
 * events and the highlight, and hands the file to its onFile without judging it further.
 * ImportDropZone plugs in importDropped, which sends backups, guests and presentations different
 * ways.
 */
import { fileToImport } from "app/import-export/importer/file-type";
import { classes } from "headless/attributes";
import { type DragEvent, useState } from "react";
import { dispatch } from "store/events";
import { readSub } from "store/subs";
import type { Children, View } from "views";
import "./drop-zone.css";

/** Takes files only: presentations and folders are dragged over it too. */
export const FileDropZone: View<{ className: string; onFile: (file: File) => void; children: Children }> = ({
  className,
  onFile,
  children,
}) => {
  const [active, setActive] = useState(false);
  function dragged(event: DragEvent): void {
    if (!event.dataTransfer.types.includes("Files")) return;
    // A browser allows a drop only where the default of the drag is prevented, and would open the
    // dropped file itself otherwise.
    event.preventDefault();
    event.stopPropagation();
    // Leaving and dropping both land here as false, which clears the highlight.
    setActive(event.type === "dragenter" || event.type === "dragover");
    const file = event.type === "drop" && fileToImport([...event.dataTransfer.files]);
    if (file) onFile(file);
  }
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the dialog's button does the same
    <div
      className={classes(className, active && "active is-dragging-over")}
      onDragEnter={dragged}
      onDragOver={dragged}
      onDragLeave={dragged}
      onDrop={dragged}
    >
      {children}
    </div>
  );
};

function importDropped(file: File): void {
  if (file.name.endsWith(".ostrel")) {
    dispatch(["documents/recover-backup", file]);
    return;
  }
  // Stands after the check for a backup, so a guest can still recover one but is asked to create a
  // workspace before importing a presentation.
  if (readSub("workspace/current")?.guest) {
    dispatch(["modal/open", "dashboard/guest-create-workspace-modal"]);
    return;
  }
  dispatch(["importer/import-pptx", file, { via: "drag-and-drop", source: "dashboard" }]);
  dispatch(["modal/open", "pptx-importer"]);
}

/** Imports a PowerPoint file that is dropped on its content, and opens a backup. */
export const ImportDropZone: View<{ children: Children }> = ({ children }) => (
  <FileDropZone className="import-drop-zone" onFile={importDropped}>
    {children}
  </FileDropZone>
);

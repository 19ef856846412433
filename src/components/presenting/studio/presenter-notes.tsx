import type { PresenterSettings } from "app/presenting/speaker-view/core";
import { track } from "components/presenting/page";
import { usePresenter } from "components/presenting/studio/navigation";
import { NotesModule } from "components/presenting/studio/notes";
import { dispatchSync } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

/** The notes of the slide that shows, stored in the open document. */
export const PresenterNotes: View<{ settings: PresenterSettings }> = ({ settings }) => {
  const { view, slide } = usePresenter();
  const readOnly = useSub("document/read-only");
  return (
    <NotesModule
      key={slide.id}
      settings={settings}
      onSettingsChange={(changes) => {
        dispatchSync(["speaker-view/change-settings", view, changes]);
        if (changes.fontSize) track(`${view}/notes-font-size-changed`, { fontSize: changes.fontSize });
      }}
      onSave={readOnly ? undefined : (slideId, notes) => dispatchSync(["speaker-notes/save", slideId, notes])}
      onEditingChange={(editing) => track(`${view}/notes-editing-${editing ? "started" : "stopped"}`)}
    />
  );
};

/*
 * Shows the notes of the settled slide beneath a panel header, or the header alone when there is
 * no such slide. An edit leaves as an event with the slide id that the save hands back, so a late
 * save still names its own slide.
 */
import { t } from "app/text/texts";
import { PanelHeader } from "components/editor/option-panels/header";
import { lazyView } from "components/frame/page/pieces";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

const SpeakerNotes = lazyView(async () => (await import("components/text/notes/views")).SpeakerNotes);

export const NotesPanel: View = () => {
  const slide = useSub("editor/settled-slide");
  return (
    <>
      <PanelHeader
        testId="speaker-notes-panel-header"
        label={t("notes/name")}
        onClose={() => dispatch(["option-panels/open"])}
      />
      {slide && (
        <SpeakerNotes
          slideId={slide.id}
          content={slide.notes}
          onSave={(slideId, notes) => dispatch(["speaker-notes/save", slideId, notes])}
        />
      )}
    </>
  );
};

// Calls, and the pointers of others.
import { useEffect } from "react";
import "app/collaboration/live-collab/subs";
import "components/collaboration/live-collab/alerts";
import { endCallsOutsideTheEditor } from "app/collaboration/live-collab/fx";
import { ParticipantsAudio } from "components/collaboration/live-collab/audio";
import { registerView } from "components/frame/registered-views/views";

// Registering runs when this module is evaluated, after its imports, so the call handlers are in
// place before either view can be found.
registerView("participants-audio", ParticipantsAudio);
// A view that draws nothing: mounting it starts the watch. The empty list keeps later renders from
// starting it again.
registerView("call-watch", () => {
  useEffect(endCallsOutsideTheEditor, []);
  return null;
});

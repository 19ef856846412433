import "./styles.css";

export { NavControls, SettingsPopover, SettingsRow } from "components/presenting/studio/controls";
export { NotesModule } from "components/presenting/studio/notes";
export { CurrentSlideModule, NextSlideModule } from "components/presenting/studio/slide-modules";
export { Clock, Stopwatch, StopwatchModule } from "components/presenting/studio/timers";

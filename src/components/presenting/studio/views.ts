import "./styles.css";

export { NavControls, SettingsPopover, SettingsRow } from "components/presenting/studio/controls";
export { PresenterNotes } from "components/presenting/studio/presenter-notes";
export { CurrentSlideModule, NextSlideModule } from "components/presenting/studio/slide-modules";
export { Clock, Stopwatch, StopwatchModule } from "components/presenting/studio/timers";

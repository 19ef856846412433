/*
 * Gives the settings sections a common layout and ties their controls to the state of a request in
 * the store. For the same key, "loading" makes useBusy true and "error" makes Failure appear.
 */
import type { RequestKey } from "app/dashboard/workspace/requests";
import { useSub } from "store/views";
import type { Children, View } from "views";

export const useBusy = (request: RequestKey): boolean => useSub("workspace/request", request) === "loading";

/** What it is on the left, its controls on the right. */
export const Section: View<{ title: string; text: Children; children: Children; below?: Children }> = (props) => (
  <section className="workspace-settings-section" aria-label={props.title}>
    <div className="workspace-settings-about">
      <h2>{props.title}</h2>
      <p className="secondary">{props.text}</p>
    </div>
    <div className="workspace-settings-content">{props.children}</div>
    {props.below}
  </section>
);

/**
 * In any state but "error" this yields false, which React draws as nothing. The alert role lets
 * screen readers announce the text when it appears.
 */
export const Failure: View<{ request: RequestKey; text: string }> = ({ request, text }) =>
  useSub("workspace/request", request) === "error" && (
    <p className="field-hint error" role="alert">
      {text}
    </p>
  );

/*
 * Connects the player to the store for the presenting routes. The page reads the shown slide and
 * whom it follows, and `PresentingPlayer` turns store values into the player's props and its
 * callbacks into events and tracking. Slide changes from the player and from the speaker view's
 * popup both go through `changeSlide`, so they have the same effects. The popup hands its `open`
 * function down to the player, and its opening and closing set the window's title.
 */
import { shareLink } from "app/presenting/share-link";
import { PlayerComments } from "components/collaboration/comments/lazy";
import { useShownSlide } from "components/presenting/kept-slide";
import { type DeckPageProps, fillsWindow, NothingToShow, track, useDeckTitle } from "components/presenting/page";
import { FollowLeader } from "components/presenting/player/follow-leader";
import { useKeyboardShortcuts } from "components/presenting/player/hooks";
import { TopBar } from "components/presenting/player/top-bar";
import { Player, type PlayerProps } from "components/presenting/player/views";
import { PreloadDeck } from "components/presenting/preload";
import { SpeakerViewPopup } from "components/presenting/speaker-view/popup";
import { listen } from "headless/listen";
import { entry } from "lib/config";
import { routeParam } from "lib/router";
import type { SlideId } from "model/types";
import { useEffect, useState } from "react";
import { dispatch, dispatchSync } from "store/events";
import { getState } from "store/state";
import { readSub } from "store/subs";
import { useSub } from "store/views";
import type { View } from "views";
import "./presenting-page.css";

/** Tells the two windows apart where a call asks which one to share. */
const SHARE_PREFIX = "👋 🎤 Share | ";
/** px from the window's top within which the tab bar comes back. */
const NEAR_TOP = 47;

/**
 * Read when an event is sent, so the caller needs no subscription to the route.
 */
const routeName = () => getState().route?.name;

function usePointerNearTop(): void {
  useEffect(() => {
    // Undefined until the first move, which therefore sends an event in either case. After that
    // only a crossing does: from 46 to 47 px the pointer leaves the top, and further moves below
    // it stay silent.
    let wasNear: boolean | undefined;
    function mousemove({ clientY }: MouseEvent): void {
      const near = clientY < NEAR_TOP;
      if (near !== wasNear) dispatch(near ? ["presenting/pointer-near-top"] : ["presenting/pointer-left-top"]);
      wasNear = near;
    }
    return listen(window, { mousemove }, { passive: true });
  }, []);
}

/**
 * Gives undefined until both the reactions and the editor's id are there. The subscriptions stand
 * before that return, since hooks must run on each rendering.
 */
function useReactions(slideId: SlideId | undefined): PlayerProps["reactions"] {
  const reactions = useSub("presenting/reactions");
  const editorId = useSub("workspace/current")?.editorId;
  if (!reactions || !editorId) return undefined;
  return {
    reactions,
    editorId,
    onReactionToggle: (type) => dispatch(["comments/toggle-reaction", type, slideId, { source: routeName() }]),
    onOpen: () => track("player/reactions-opened"),
  };
}

function useComments(slideId: SlideId): PlayerProps["comments"] {
  const count = useSub("comments/count", slideId);
  const onOpen = () => track("player/comments-opened");
  return useSub("comments/read-only") ? undefined : { count, panel: PlayerComments, onOpen };
}

/**
 * What the page hands down. All but the two callbacks goes to the player unchanged.
 */
interface WiringProps extends Required<Pick<PlayerProps, "documentId" | "slides" | "slideId">> {
  readonly onSlideChange: (slideId: SlideId) => void;
  readonly openSpeakerView?: () => void;
  /**
   * True while somebody else's lead is followed.
   */
  readonly led: boolean;
}

const PresentingPlayer: View<WiringProps> = ({ onSlideChange, openSpeakerView, ...deck }) => {
  const fullScreen = useSub("window/full-screen");
  const controlsHidden = useSub("presenting/controls-hidden");
  const focusEffect = useSub("feature-flags/enabled", "focus-effect");
  const autoGrouping = useSub("feature-flags/enabled", "focus-effect-auto-grouping");

  // Looks once, without subscribing, whether the speaker view was asked for. The offer is recorded
  // before the popup opens. The effect runs again when `openSpeakerView` changes, so the wish is
  // read anew each time.
  useEffect(() => {
    if (!readSub("presenting/speaker-view-wanted")) return;
    dispatchSync(["presenting/speaker-view-offered"]);
    openSpeakerView?.();
  }, [openSpeakerView]);

  // Some props call hooks in place, so this element must not become conditional. Escape leaves the
  // page only from the plain view: in full screen, or with the controls hidden, `onEscape` does
  // nothing. The highlight is tracked when it is set, not when it is cleared.
  return (
    <Player
      {...deck}
      width="100%"
      height="100%"
      startsPlaying={useSub("presenting/clip-wanted")}
      featureFlags={{ focusEffect, autoGrouping }}
      reactions={useReactions(deck.slideId)}
      comments={useComments(deck.slideId)}
      controlsVisible={!controlsHidden}
      fullscreen={fullScreen}
      onControlsVisibleChange={() =>
        dispatchSync(["presenting/toggle-controls", { openSpeakerView, fullScreen, input: "button" }])
      }
      onFullscreenChange={(on) =>
        dispatchSync(on ? ["presenting/enter-full-screen"] : ["presenting/leave-full-screen"])
      }
      onPausedChange={(paused, input) =>
        track(paused ? "player/paused" : "player/resumed", { input, source: routeName() })
      }
      onEscape={() => fullScreen || controlsHidden || dispatch(["presenting/exit"])}
      onSlideChange={(slideId, source) => {
        // The slide changes first, then the change is tracked.
        onSlideChange(slideId);
        track("player/slide-changed", { source });
      }}
      onHighlightChange={(highlight, entity) =>
        highlight &&
        track("player/block-focused", { id: [...highlight.blockIds][0], blockType: entity?.type, kind: entity?.kind })
      }
      onOpenSpeakerView={openSpeakerView}
    />
  );
};

/**
 * No player is mounted without a slide, so Escape is bound here to keep a way out.
 */
const NoSlides: View = () => {
  useKeyboardShortcuts(document, { exit: "Escape" }, () => dispatch(["presenting/exit"]));
  return <NothingToShow />;
};

function edit(): void {
  track("player/edit-clicked");
  dispatch(["document/open-in-editor", { via: "click", source: routeName() }]);
}

/** On the routes "player" and "player-slide". Follows the lead and tells the others each slide. */
export const PresentingPage: View<DeckPageProps> = ({ documentId }) => {
  const { slides, slideId } = useShownSlide();
  const follow = useSub("multipresenter/state");
  const mayEdit = !useSub("document/read-only");
  const fullScreen = useSub("window/full-screen");
  const controlsHidden = useSub("presenting/controls-hidden");
  const [speakerViewOpen, setSpeakerViewOpen] = useState(false);
  // The prefix is in the title only while the speaker view is open, since only then are there two
  // windows to tell apart.
  const title = useDeckTitle(speakerViewOpen ? SHARE_PREFIX : "");
  usePointerNearTop();
  // Only a cleanup: with no dependencies it reports once, when the page is unmounted.
  useEffect(() => () => dispatch(["presenting/left"]), []);

  // Ends the following before it announces the slide, and both events are sent synchronously to
  // keep that order. Whoever is led here keeps following. A route without a workspace gives an
  // empty id.
  function changeSlide(id: SlideId): void {
    // Who presents by themselves no longer waits for whom they followed in the editor.
    if (!follow?.followed && readSub("presence/followed-user")) dispatchSync(["multipresenter/stop-following"]);
    const workspaceId = routeParam(getState().route, "workspaceId") ?? "";
    dispatchSync(["presenting/slide-changed", { slideId: id, documentId, workspaceId }]);
  }

  // Keeps the flag behind the title in step with the popup and tracks both directions.
  function reportSpeakerView(open: boolean): void {
    setSpeakerViewOpen(open);
    if (open) track("player/speaker-view-opened", { source: routeName(), inputMethod: "mouse" });
    else track("player/speaker-view-closed");
  }

  // The top bar gives way in full screen or with hidden controls, but only if there is a slide; an
  // empty deck keeps it. Without the right to edit, the player gets neither the edit button nor a
  // way to open the speaker view. `FollowLeader` is mounted only when there is both a follow state
  // and a slide.
  return (
    <main ref={fillsWindow} className="presenting-page" data-theme="pro">
      <PreloadDeck />
      {follow && slideId && <FollowLeader {...follow} documentId={documentId} slideId={slideId} />}
      {!(slideId && (fullScreen || controlsHidden)) && (
        <TopBar
          title={title}
          slideId={slideId ?? ""}
          shareLinkFn={(id) => shareLink(getState(), id)}
          onEdit={mayEdit ? edit : undefined}
          onBackToDashboard={entry("web") ? () => dispatch(["tabs/go-to-dashboard"]) : undefined}
        />
      )}
      <SpeakerViewPopup
        slideId={slideId}
        onSlideChange={changeSlide}
        onOpened={() => reportSpeakerView(true)}
        onClosed={() => reportSpeakerView(false)}
      >
        {(open) =>
          slideId ? (
            <PresentingPlayer
              documentId={documentId}
              slides={slides}
              slideId={slideId}
              onSlideChange={changeSlide}
              openSpeakerView={mayEdit ? open : undefined}
              led={follow?.followed !== undefined}
            />
          ) : (
            <NoSlides />
          )
        }
      </SpeakerViewPopup>
    </main>
  );
};

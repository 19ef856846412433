/*
 * Provides the picker's search field and keeps the query in the store in step with it. Opening
 * restores an earlier query and source, typing stores the text at once but mostly searches after a
 * pause, and closing cancels what is pending and empties the query. Searches read the store when
 * they run, not when they were scheduled.
 */
import { t } from "app/media/picker/texts";
import { isLibrary, type MediaSearch, sourceLabel } from "app/media/search/core";
import { SearchField } from "components/kit/controls/input/search";
import { Spinner } from "components/kit/display/spinner/views";
import { debounce } from "lib/async/debounce";
import type { BlockId } from "model/types";
import { type KeyboardEvent, type RefObject, useEffect, useMemo } from "react";
import { dispatch, dispatchSync } from "store/events";
import { readSub } from "store/subs";
import { useSub } from "store/views";
import type { View } from "views";

const TYPING_PAUSE_MS = 300;

/** For what the field holds by now, in the source shown by now. */
function searchNow(): void {
  // Read from the store and not from props, since the debounced copy is made once and would
  // otherwise hold on to the first render's values.
  const { query, source, category } = readSub("media-search/state");
  dispatch(["media-search/search", query, source, { category }]);
}

function placeholderFor({ source }: MediaSearch): string {
  if (source === "library-images" || source === "library-videos") return t(`media/search-${source}`);
  return t("media/search", { label: sourceLabel(source) });
}

interface Props {
  readonly search: MediaSearch;
  readonly input: RefObject<HTMLInputElement | null>;
  /** Whose last search it opens with, or where that was found. */
  readonly blockId?: BlockId;
  readonly offered: readonly MediaSearch["source"][];
  readonly onLeaveDown: () => void;
}

export const MediaSearchField: View<Props> = ({ search, input, blockId, offered, onLeaveDown }) => {
  const offline = useSub("app/offline");
  // One debounced function for the component's whole life; a new one on each render would leave
  // cancel and flush without the call that is waiting.
  const searchSoon = useMemo(() => debounce(searchNow, TYPING_PAUSE_MS), []);

  // biome-ignore lint/correctness/useExhaustiveDependencies: when it opens
  useEffect(() => {
    const last = blockId ? readSub("media-search/remembered", blockId) : undefined;
    const block = blockId ? readSub("editor/block", blockId) : undefined;
    const origin = block?.kind === "block" && block.type === "image" ? block.sourceMeta?.mediaSource : undefined;
    // The block's last search comes first, then the source its image came from, then whatever
    // source was shown before.
    const source = last?.source ?? origin ?? readSub("media-search/state").source;
    // Stored synchronously and first, so the restored query is in place when the source is
    // selected.
    dispatchSync(["media-search/set-query", last?.query ?? ""]);
    // A remembered source may not be on offer for this target or to a guest, and would then have
    // no entry in the sidebar.
    dispatch(["media-search/select-source", offered.includes(source) ? source : "unsplash"]);
    // Once the field holds the last search, which typing replaces.
    queueMicrotask(() => {
      input.current?.focus();
      input.current?.select();
    });
    // Without the cancel, a search still waiting would run after closing, with the emptied query.
    return () => {
      searchSoon.cancel();
      dispatch(["media-search/set-query", ""]);
    };
  }, []);

  // What failed for want of a connection is asked again when it is back.
  useEffect(() => {
    if (!offline && readSub("media-search/state").failed) searchNow();
  }, [offline]);

  function type(query: string): void {
    // At once, or the caret would jump.
    dispatchSync(["media-search/set-query", query]);
    // Drops the search of the previous keystroke; otherwise clearing the field would search at
    // once and then a second time when the pause ends.
    searchSoon.cancel();
    if (query === "" || isLibrary(search.source)) searchNow();
    else searchSoon();
  }

  function keyDown(event: KeyboardEvent): void {
    // Enter runs the waiting search without the rest of the pause. Other keys find no action and
    // keep their usual effect.
    const action = { Enter: searchSoon.flush, ArrowDown: onLeaveDown }[event.key];
    if (!action) return;
    event.preventDefault();
    action();
  }

  const placeholder = offline ? t("media/offline") : placeholderFor(search);
  return (
    <SearchField
      className="media-popover-search"
      input={input}
      label={placeholder}
      maxLength={200}
      disabled={offline}
      value={search.query}
      onChange={type}
      onFocus={(event) => event.target.select()}
      onKeyDown={keyDown}
    >
      {search.loading && <Spinner className="media-popover-spinner" />}
    </SearchField>
  );
};

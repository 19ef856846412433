export { type MediaState, useMediaElement } from "components/hooks/media";
export { type SwipeDirection, useMouseIdle, useSwipe } from "components/hooks/pointer";
export { useScrollState, useVirtualList } from "components/hooks/scroll";
export { useFittedSize, useResizeObserver, useTextOverflow } from "components/hooks/size";
export { useDebouncedCallback, useLocalStorageState } from "components/hooks/state";
export { useVisibleInContainer } from "components/hooks/visibility";
export { mergeRefs, useEventCallback } from "headless/refs";

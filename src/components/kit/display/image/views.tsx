import { attributes } from "headless/attributes";
import { useWindow } from "headless/window";
import { useEffect, useState } from "react";
import type { Attributes, Children, View } from "views";

interface ImageProps extends Omit<Attributes<HTMLImageElement>, "children"> {
  readonly src: string;
  readonly alt?: string;
}

/** Whether the picture at this address has come or failed; no placeholder stays for ever. */
function useArrival({ src, onLoad, onError }: ImageProps) {
  const [arrived, setArrived] = useState<string>();
  const noting =
    (handler: ImageProps["onLoad"]): ImageProps["onLoad"] =>
    (event) => {
      setArrived(src);
      handler?.(event);
    };
  return [arrived === src, { onLoad: noting(onLoad), onError: noting(onError) }] as const;
}

export const ImageWithPlaceholder: View<ImageProps & { placeholder: Children }> = ({
  placeholder,
  alt = "",
  style,
  ...rest
}) => {
  const [arrived, handlers] = useArrival(rest);
  return (
    <>
      <img alt={alt} {...attributes(rest)} {...handlers} style={arrived ? style : { ...style, display: "none" }} />
      {!arrived && placeholder}
    </>
  );
};

/** loadingClassName stands in for className until the image is there (and delay ms more), at the latest after timeout ms. */
export const ImageWithLoadingClass: View<
  ImageProps & { loadingClassName: string; delay?: number; timeout?: number }
> = ({ loadingClassName, delay, timeout, alt = "", className, ...rest }) => {
  const [arrived, handlers] = useArrival(rest);
  const timedOut = useElapsed(timeout);
  const settled = useElapsed(arrived ? (delay ?? 0) : undefined);
  const shown = timedOut || settled || (arrived && !delay);
  return <img alt={alt} {...attributes({ ...rest, className: shown ? className : loadingClassName })} {...handlers} />;
};

/** Turns true for good, so many ms after a time is given. */
function useElapsed(ms: number | undefined): boolean {
  const view = useWindow();
  const [elapsed, setElapsed] = useState(false);
  useEffect(() => {
    if (ms === undefined) return;
    const timer = view.setTimeout(() => setElapsed(true), ms);
    return () => view.clearTimeout(timer);
  }, [ms, view]);
  return elapsed;
}

import type Hls from "hls.js";

/** Gives the address under which a part of a stream is to be fetched now. */
export type Authorize = (url: string) => Promise<string>;

const RETRY_DELAY = 2000;
const REFUSALS = [400, 401, 403, 404, 410];

/** Starts at the best level that the connection promises, without measuring first. */
function streamingConfig(downlinkMbits: number | undefined) {
  return { abrEwmaDefaultEstimate: 1_000_000 * (downlinkMbits || 5), testBandwidth: false, startLevel: 9 };
}

/** The player is large, so it is fetched with the first stream. Gives the way to end it. */
export function playWithStreamingPlayer(video: HTMLVideoElement, url: string, authorize?: Authorize): () => void {
  let player: Hls | undefined;
  let retry: ReturnType<typeof setTimeout> | undefined;
  let ended = false;
  // The element knows nothing of what the player can't load; this tells those who listen to it.
  const fail = () => ended || video.dispatchEvent(new Event("error"));

  function start(Player: typeof Hls): void {
    const { connection } = navigator as { connection?: { downlink?: number } };
    const started = new Player({
      ...streamingConfig(connection?.downlink),
      xhrSetup: authorize && (async (xhr, part) => xhr.open("GET", await authorize(part))),
    });
    started.on(Player.Events.ERROR, (_, { fatal, type, response }) => {
      // The player would ask for a refused part again for half a minute before it calls that fatal.
      const refused = REFUSALS.includes(response?.code ?? 0);
      if (refused || (fatal && type !== Player.ErrorTypes.NETWORK_ERROR)) {
        started.stopLoad();
        return void fail();
      }
      if (!fatal) return;
      clearTimeout(retry);
      retry = setTimeout(
        () => (started.levels.length > 0 ? started.startLoad() : started.loadSource(url)),
        RETRY_DELAY,
      );
    });
    // It takes a last part with sound alone for a missing one, and the video would stand still just before its end.
    started.on(Player.Events.FRAG_BUFFERED, (_, { frag }) => {
      if (frag.endList) started.trigger(Player.Events.BUFFER_EOS, { type: null });
    });
    started.loadSource(url);
    started.attachMedia(video);
    player = started;
  }

  import("hls.js").then((module) => ended || start(module.default)).catch(fail);
  return () => {
    ended = true;
    clearTimeout(retry);
    player?.destroy();
  };
}

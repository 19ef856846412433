import { noteMediaChange } from "app/slides/media/changes";
import { createQueue, type Priority, type TaskQueue } from "lib/async/task-queue";
import { isStreamUrl, loadVideo } from "lib/media/dom";
import { isSafariOrIos } from "lib/navigator";
import { parseUrl } from "lib/net/url";

/** As many as a browser opens to one host: more would wait there, where nobody knows what is urgent. */
const PER_HOST = 6;

const queues = new Map<string, TaskQueue>();
const preloads = new Map<string, { readonly done: Promise<string>; readonly priority: Priority }>();
const started = new Map<string, Promise<unknown>>();
const settled = new Set<string>();

function loadViaHostQueue<Result>(url: string, load: () => Promise<Result>, priority: Priority): Promise<Result> {
  const host = URL.canParse(url, globalThis.location?.href)
    ? new URL(url, globalThis.location?.href).hostname
    : undefined;
  if (host === undefined) return Promise.reject(new Error(`Url ${url} couldn't be loaded`));
  const queue = queues.get(host) ?? createQueue({ order: "priority", concurrency: PER_HOST });
  queues.set(host, queue);
  return queue.enqueue(load, priority);
}

function loadImage(url: string, priority: Priority): Promise<unknown> {
  return new Promise((onload, onerror) => {
    Object.assign(new Image(), { onload, onerror, fetchPriority: priority === "medium" ? "auto" : priority, src: url });
  });
}

function videoType(url: string): string | undefined {
  // The desktop's cache has the original address, encoded, in its path.
  const plain =
    parseUrl(url)
      ?.href.replace(/%(?:3F|26)/gi, "&")
      .replace(/%3D/gi, "=") ?? "";
  return /(?:\.|[?&]fm=)(mp4|webm)(?:$|[?&])/.exec(plain)?.[1];
}

function load(url: string, priority: Priority): Promise<unknown> {
  // Of a stream only its list of parts is fetched ahead.
  if (isStreamUrl(url)) return fetch(url, { credentials: "omit" });
  const type = videoType(url);
  // Safari loads no video that isn't in the page, but takes one as an image.
  const asImage = !type || isSafariOrIos() || Reflect.get(globalThis, "ostrel_webview_platform") === "ios";
  return asImage ? loadImage(url, priority) : loadVideo(url, { importance: priority, type: `video/${type}` });
}

function loadOnce(url: string, priority: Priority): Promise<unknown> {
  const loading = started.get(url) ?? load(url, priority);
  started.set(url, loading);
  return loading;
}

/** Each address is loaded once, with success or not; never rejects. What is still waiting can become urgent. */
export function preloadUrl(url: string, priority: Priority): Promise<string> {
  const known = preloads.get(url);
  if (known && (started.has(url) || priority !== "high" || known.priority === "high")) return known.done;
  const settle = () => {
    settled.add(url);
    noteMediaChange();
    return url;
  };
  const done = loadViaHostQueue(url, () => loadOnce(url, priority), priority).then(settle, settle);
  preloads.set(url, { done, priority });
  return done;
}

export function isPreloaded(url: string): boolean {
  return settled.has(url);
}

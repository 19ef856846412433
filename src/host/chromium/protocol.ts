import type { ChildProcess } from "node:child_process";
import { EventEmitter } from "node:events";
import type { Readable, Writable } from "node:stream";
import type { CDPSession } from "playwright-core";

/** Speaks the debugging protocol with the browser as a whole, or with one of its pages. */
export type Session = Pick<CDPSession, "on" | "send">;

export interface Connection {
  readonly browser: Session;
  attach(targetId: string): Promise<Session>;
}

interface Message {
  readonly id?: number;
  readonly sessionId?: string;
  readonly method: string;
  readonly params: { readonly sessionId?: string };
  readonly result?: unknown;
  readonly error?: { readonly message: string };
}

interface Question {
  readonly sessionId?: string;
  resolve(result: unknown): void;
  reject(error: Error): void;
}

/**
 * Over the browser's descriptors 3 and 4: no port that another program could reach. Only the types are Playwright's,
 * which takes as long to load as the browser to start.
 */
export function connect(child: ChildProcess): Connection {
  const toBrowser = child.stdio[3] as Writable;
  const fromBrowser = child.stdio[4] as Readable;
  const questions = new Map<number, Question>();
  const sessions = new Map<string | undefined, EventEmitter>();
  let lastId = 0;

  function open(sessionId?: string): Session {
    const events = new EventEmitter();
    sessions.set(sessionId, events);
    const send = (method: string, params?: object) =>
      new Promise((resolve, reject) => {
        if (!sessions.has(sessionId)) return reject(new Error(`${method}: the page or the browser has gone.`));
        questions.set(++lastId, { sessionId, resolve, reject });
        toBrowser.write(`${JSON.stringify({ id: lastId, sessionId, method, params })}\0`);
      });
    return { on: events.on.bind(events), send } as unknown as Session;
  }

  /** Whatever it was still asked stays without an answer. */
  function end(sessionId: string | undefined): void {
    sessions.delete(sessionId);
    for (const [id, question] of questions) {
      if (question.sessionId !== sessionId) continue;
      questions.delete(id);
      question.reject(new Error("The page or the browser has gone."));
    }
  }

  function receive({ id, sessionId, method, params, result, error }: Message): void {
    if (id === undefined) {
      if (method === "Target.detachedFromTarget") end(params.sessionId);
      sessions.get(sessionId)?.emit(method, params);
      return;
    }
    const question = questions.get(id);
    questions.delete(id);
    if (error) question?.reject(new Error(error.message));
    else question?.resolve(result);
  }

  let unfinished = "";
  fromBrowser.setEncoding("utf8").on("data", (chunk: string) => {
    const [first = "", ...others] = chunk.split("\0");
    const texts = [unfinished + first, ...others];
    unfinished = texts.pop() ?? "";
    // A turn of its own for each, so that what waits for one answer has run before the next message.
    for (const text of texts) setImmediate(() => receive(JSON.parse(text)));
  });
  fromBrowser.on("close", () => setImmediate(() => [...sessions.keys()].forEach(end)));
  // A broken pipe is followed by "close".
  for (const pipe of [toBrowser, fromBrowser]) pipe.on("error", () => {});

  const browser = open();
  return {
    browser,
    attach: async (targetId) =>
      open((await browser.send("Target.attachToTarget", { targetId, flatten: true })).sessionId),
  };
}

import { readFile } from "node:fs/promises";
import type { Session } from "host/chromium/protocol";
import type { PageAnswer, PageRequest } from "host/types";
import { logger } from "lib/logging";
import { contentTypeOf } from "lib/system/files/node";

const log = logger("host/chromium/requests");

export interface RequestRules {
  readonly origin: string;
  answer(request: PageRequest): Promise<PageAnswer | undefined>;
  mayLoad(frameId: string, url: string): Promise<boolean>;
  /** Whether it is the top page of one of the application's windows. */
  isOwnFrame(frameId: string): boolean;
}

async function contentOf(answer: PageAnswer | undefined) {
  if (!answer) return { status: 404, type: "text/plain", body: Buffer.from("Not found") };
  if ("file" in answer) return { status: 200, type: contentTypeOf(answer.file), body: await readFile(answer.file) };
  return { status: 200, type: answer.contentType, body: Buffer.from(answer.text) };
}

/**
 * Answers the application's origin, and asks before any page is loaded. Requests for pictures and videos don't say
 * who makes them, so the application's own get their "Origin" here when they go to this machine: its servers can then
 * refuse every other page. All other requests never come by.
 */
export function interceptRequests(session: Session, rules: RequestRules): void {
  async function serve(requestId: string, request: PageRequest): Promise<void> {
    const { status, type, body } = await contentOf(await rules.answer(request));
    await session.send("Fetch.fulfillRequest", {
      requestId,
      responseCode: status,
      responseHeaders: [
        { name: "Content-Type", value: type },
        { name: "X-Content-Type-Options", value: "nosniff" },
        // An embedded page must not show the application inside itself, where it would share its local data.
        { name: "Content-Security-Policy", value: "frame-ancestors 'self'" },
      ],
      body: body.toString("base64"),
    });
  }

  session.on("Fetch.requestPaused", async ({ requestId, request, frameId, resourceType }) => {
    const { url, method } = request;
    const refuse = () => session.send("Fetch.failRequest", { requestId, errorReason: "Aborted" });
    const isOwnMedia = resourceType !== "Document" && rules.isOwnFrame(frameId);
    const headers = Object.entries({ ...request.headers, Origin: rules.origin }).map(([name, value]) => ({
      name,
      value,
    }));
    try {
      if (resourceType === "Document" && !(await rules.mayLoad(frameId, url))) await refuse();
      else if (url.startsWith(`${rules.origin}/`)) await serve(requestId, { url, method });
      else await session.send("Fetch.continueRequest", { requestId, ...(isOwnMedia && { headers }) });
    } catch (error) {
      // When this fails too, the page had given up the request, and nothing is wrong.
      await refuse().then(
        () => log.error("A page's request could not be answered:", error),
        () => {},
      );
    }
  });
  const patterns = [
    { urlPattern: `${rules.origin}/*` },
    { resourceType: "Document" as const },
    { urlPattern: "http://localhost:*", resourceType: "Image" as const },
    { urlPattern: "http://localhost:*", resourceType: "Media" as const },
  ];
  session.send("Fetch.enable", { patterns }).catch((error) => log.error("Pages can't be served:", error));
}

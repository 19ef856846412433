import type { Time } from "api/ids";

/** A viewer event. Of its `properties` the backend reads documentId, sessionId, visitorId and slideId. */
export interface CollectEvent {
  readonly name: string;
  readonly event: string;
  readonly userId: string;
  readonly timestamp: Time;
  readonly canary: boolean;
  readonly context: {
    readonly locale: string;
    readonly userAgent: string;
    readonly page: {
      readonly path: string;
      readonly referrer: string;
      readonly search: string;
      readonly pageTitle: string;
      readonly url: string;
    };
  };
  readonly properties: Readonly<Record<string, unknown>>;
}

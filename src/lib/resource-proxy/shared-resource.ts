import { logger } from "lib/logging";
import { type ResourceEvent, transition } from "lib/resource-proxy/transitions";
import type { Resource, ResourceId, ResourceState } from "lib/resource-proxy/types";

const log = logger("lib/resource-proxy");

/** One holder's claim on a resource. */
export interface Handle {
  /** Of the opening that was current when the claim was made. */
  readonly promise: Promise<Resource>;
  readonly release: () => void;
}

/** Opens for its first holder and closes after its last one, as often as that happens; never two at a time. */
export class SharedResource {
  state: ResourceState = "closed";
  resource?: Resource;
  private holders = 0;
  private opening?: Promise<Resource>;
  private closing?: Promise<void>;

  constructor(
    readonly id: ResourceId,
    private readonly open: (opts: object) => Promise<Resource>,
    private readonly onChange: () => void,
  ) {}

  acquire(opts: object): Handle {
    const isUnderWay = this.state === "opening" || this.state === "open";
    this.holders += 1;
    this.state = transition(this.state, "open");
    const promise = isUnderWay && this.opening ? this.opening : this.startOpening(opts);
    return { promise, release: () => this.release() };
  }

  private release(): void {
    this.holders -= 1;
    if (this.holders > 0) return;
    const opening = this.state === "error" ? undefined : this.opening;
    this.state = transition(this.state, "release");
    this.startClosing(opening);
  }

  /** An opening that a later one has replaced tells only those who waited for it. */
  private startOpening(opts: object): Promise<Resource> {
    const opening = Promise.resolve(this.closing).then(() => this.open(opts));
    this.opening = opening;
    opening.then(
      (resource) => {
        if (this.opening !== opening) return;
        this.resource = resource;
        this.send("opened");
      },
      (error) => {
        log.warn("RP: open+ rejected:", error);
        if (this.opening === opening) this.send("open-failed");
      },
    );
    return opening;
  }

  private startClosing(opening: Promise<Resource> | undefined): void {
    const closing: Promise<void> = Promise.resolve(opening)
      .then((resource) => resource?.close())
      .catch((error) => log.warn("closing-resource-error", error))
      .then(() => {
        if (this.closing !== closing) return;
        this.resource = undefined;
        // It would keep the resource for as long as the window is open.
        if (this.opening === opening) this.opening = undefined;
        this.send("closed");
      });
    this.closing = closing;
  }

  private send(event: ResourceEvent): void {
    this.state = transition(this.state, event);
    this.onChange();
  }
}

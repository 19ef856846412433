import type { RequestFn } from "api/endpoints";
import { delay } from "lib/async/promise";
import { networkError, refusal } from "tests/support/sync";
import type { Random } from "tests/sync/random";

export type Count = (what: string) => void;

/** Between one device and the backend. Each message is delayed by itself, so they overtake each other. */
export class BadNetwork {
  private isCutOff = false;
  private isHealed = false;
  /** Requests that the sender has given up on, or sent once only, and that are still to arrive. */
  private readonly stragglers = new Set<Promise<unknown>>();

  constructor(
    private readonly send: RequestFn,
    private readonly random: Random,
    private readonly count: Count,
  ) {}

  private strikes(fault: string, probability: number): boolean {
    const strikes = !this.isHealed && this.random.chance(probability);
    if (strikes) this.count(fault);
    return strikes;
  }

  private travel(): Promise<void> {
    return delay(this.strikes("long delays", 0.05) ? this.random.below(400) : this.random.below(8));
  }

  private straggle(request: Promise<unknown>): void {
    const settled: Promise<unknown> = Promise.allSettled([request]).then(() => this.stragglers.delete(settled));
    this.stragglers.add(settled);
  }

  readonly request: RequestFn = async ({ path, params }) => {
    const sendLate = () => this.straggle(delay(this.random.below(1500)).then(() => this.send({ path, params })));
    if (this.isCutOff || this.strikes("lost requests", 0.04)) throw networkError();
    if (this.strikes("server errors", 0.02)) throw refusal(503);
    if (this.strikes("repeated requests", 0.08)) sendLate();
    if (this.strikes("requests arriving after they were given up", 0.03)) {
      sendLate();
      throw networkError();
    }
    const answer = this.travel().then(() => this.send({ path, params }));
    this.straggle(answer);
    await answer;
    await this.travel();
    if (this.isCutOff || this.strikes("lost answers", 0.05)) throw networkError();
    return answer;
  };

  cutOff(): void {
    this.count("cut-offs");
    this.isCutOff = true;
  }

  reconnect(): void {
    this.isCutOff = false;
  }

  /** Resolves when nothing from the bad times is under way any more. */
  async heal(): Promise<void> {
    this.isHealed = true;
    this.reconnect();
    await Promise.all(this.stragglers);
  }
}

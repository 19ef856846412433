/*
 * Keeps short-lived values in memory for each backend: issue stores one under a random name, peek
 * reads it without using it up, and redeem takes it away.
 */
import { perBackend } from "backend/context";
import { randomToken } from "backend/secrets";
import { MINUTE } from "lib/time";

const LIFETIME = 10 * MINUTE;
const MOST = 10_000;

/** Values that are handed out under an unguessable name, for some minutes and one use. */
export const tickets = <Value>() =>
  perBackend(() => {
    const open = new Map<string, { readonly value: Value; readonly until: number }>();
    function peek(name: string): Value | undefined {
      const ticket = open.get(name);
      return ticket && ticket.until > Date.now() ? ticket.value : undefined;
    }
    return {
      peek,
      issue(value: Value): string {
        // A Map iterates in order of insertion and all tickets live equally long, so the loop may
        // end at the first live one. With 10,000 open, the oldest goes even if it is live.
        for (const [name, { until }] of open) {
          if (until > Date.now() && open.size < MOST) break;
          open.delete(name);
        }
        const name = randomToken();
        open.set(name, { value, until: Date.now() + LIFETIME });
        return name;
      },
      redeem(name: string): Value | undefined {
        const value = peek(name);
        open.delete(name);
        return value;
      },
    };
  });

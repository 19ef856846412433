/** A request that is turned down. Some statuses hurt far beyond the request: 401 is for dead tokens only. */
export class Refusal extends Error {
  readonly status: number;
  /** What the caller reads beside the message. */
  readonly details: object;

  constructor(status: number, message: string, details: object = {}) {
    super(message);
    this.status = status;
    this.details = details;
  }
}

const refusal = (status: number) => (message: string, details?: object) => new Refusal(status, message, details);

export const malformed = refusal(400);
export const deadToken = refusal(401);
export const forbidden = refusal(403);
export const notFound = refusal(404);
export const conflict = refusal(409);
export const tooLarge = refusal(413);
export const wrongAddress = refusal(422);
export const tooOften = refusal(429);

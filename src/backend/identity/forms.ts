/*
 * Builds the GET and POST routes of a hosted form from one description, and turns refusals into
 * pages. Both routes first read the page's subject from the address; a refusal there ends in a
 * dead-end page. A refusal while submitting shows the form again with the refusal's status, and
 * any other error passes through untouched.
 */
import type { Backend } from "backend/context";
import { checked, readFields } from "backend/http/body";
import type { Reply, Route, WebRequest } from "backend/http/route";
import { emailAddress } from "backend/http/schemas";
import { minPasswordLength } from "backend/identity/passwords";
import { rememberAddress } from "backend/identity/sessions";
import { deadEndView, type Failure } from "backend/identity/views";
import { malformed, Refusal } from "backend/refusal";
import { z } from "zod";

export type Form = Readonly<Partial<Record<string, string>>>;

interface FormPage<Subject> {
  /** What the page is about, from its address. A refusal here is a dead end. */
  read(backend: Backend, request: WebRequest): Subject;
  /**
   * Called without `failure` for a GET, and with it after a refused POST.
   */
  show(backend: Backend, subject: Subject, request: WebRequest, failure?: Failure): Reply;
  /** A refusal here shows the form again, with the message and what was typed. */
  submit(backend: Backend, subject: Subject, request: WebRequest, form: Form): Reply | Promise<Reply>;
}

export function formRoutes<Subject>(path: string, page: FormPage<Subject>): readonly Route[] {
  return [
    pageRoute("GET", path, (backend, request) => page.show(backend, page.read(backend, request), request)),
    pageRoute("POST", path, async (backend, request) => {
      // Reading the subject and the fields stays outside the `try`: without a subject there is no
      // form to show again, so these refusals go on to `pageRoute`.
      const subject = page.read(backend, request);
      const form = checked(z.record(z.string(), z.string()), await readFields(request));
      let reply: Reply;
      try {
        reply = await page.submit(backend, subject, request, form);
      } catch (error) {
        if (!(error instanceof Refusal)) throw error;
        // The message and address come after the details, so details can add to them, such as
        // `mailed: true`, but not replace them.
        const failure = { ...error.details, message: error.message, email: form.email };
        reply = { ...page.show(backend, subject, request, failure), status: error.status };
      }
      // The reply's own headers win. A log-in that sets the session cookie uses the same
      // `set-cookie` key and so displaces the remembered address.
      return { ...reply, headers: { ...rememberAddress(backend, form.email), ...reply.headers } };
    }),
  ];
}

/** A person reads the answer, so a refusal is a page with a way on. */
export function pageRoute(method: Route["method"], path: string, handle: Route["handle"]): Route {
  return {
    method,
    path,
    async handle(backend, request) {
      try {
        // The `await` is needed here, since without it a rejected promise would leave the `try`
        // before it could be caught.
        return await handle(backend, request);
      } catch (error) {
        if (!(error instanceof Refusal)) throw error;
        return { ...deadEndView(backend, error.message), status: error.status };
      }
    },
  };
}

/**
 * Callers should go on with the returned address, which is the schema's output and not the raw
 * text.
 */
export function checkedEmail(text: string | undefined): string {
  const { data } = emailAddress.safeParse(text);
  if (data === undefined) throw malformed("That doesn't look like an e-mail address.");
  return data;
}

/**
 * Spreading counts code points instead of UTF-16 units, so an emoji such as a plain smiley counts
 * once and not twice. A missing field counts as empty and is refused.
 */
export function checkedPassword(text = ""): string {
  if ([...text].length < minPasswordLength)
    throw malformed(`A password needs at least ${minPasswordLength} characters.`);
  return text;
}

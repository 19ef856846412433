import { createHash, randomBytes } from "node:crypto";
import type { Answer, Endpoints, Path, RequestFn } from "api/endpoints";
import type { TokenAnswer } from "api/identity";
import { read, write } from "lib/codec/transit";
import { AppError, errorData } from "lib/error";
import type { EditorId, UserId } from "model/types";
import type { TestBackend } from "tests/support/backend";

/** A signed-in person who calls the backend as the application does. */
export interface Client {
  readonly tokens: TokenAnswer;
  readonly userId: UserId;
  readonly personalEditorId: EditorId;
  readonly newUser: boolean;
  /** A refusal is an `AppError` with `status`, and the answer's text as `body`. */
  call<Called extends Path>(path: Called, params: Endpoints[Called]["params"]): Promise<Answer<Called>>;
  /** The same, in the form that the managers are given. */
  readonly request: RequestFn;
}

export const clientId = "ostrel-desktop";
export const redirectUri = "ostrel://login";

export async function callBackend<Called extends Path>(
  url: string,
  token: string | undefined,
  { path, params, signal }: { path: Called; params: Endpoints[Called]["params"]; signal?: AbortSignal },
): Promise<Answer<Called>> {
  const headers = { "content-type": "application/transit+json", ...(token && { authorization: `Bearer ${token}` }) };
  const response = await fetch(url + path, { method: "POST", headers, body: write(params), signal });
  const body = await response.text();
  if (!response.ok) throw new AppError(`${path}: ${response.status} ${body}`, { status: response.status, body });
  return (body === "" ? undefined : read(body)) as Answer<Called>;
}

/** 200 when the call succeeds. */
export function statusOf(call: Promise<unknown>): Promise<number> {
  return call.then(
    () => 200,
    (error) => errorData(error).status ?? Promise.reject(error),
  );
}

/** The address of the hosted page, and the verifier that goes with it. */
export function authorization(url: string, query: Readonly<Record<string, string>> = {}) {
  const verifier = randomBytes(32).toString("base64url");
  const search = new URLSearchParams({
    redirect_uri: redirectUri,
    client_id: clientId,
    response_type: "code",
    code_challenge: createHash("sha256").update(verifier).digest("base64url"),
    code_challenge_method: "S256",
    scope: "openid profile email offline_access",
    ...query,
  });
  return { verifier, page: (name = "authorize") => `${url}/identity/${name}?${search}` };
}

export function submitForm(address: string, fields: Readonly<Record<string, string>>): Promise<Response> {
  return fetch(address, { method: "POST", body: new URLSearchParams(fields), redirect: "manual" });
}

export function postJson(address: string, fields: object): Promise<Response> {
  return fetch(address, {
    method: "POST",
    headers: { "content-type": "application/json" },
    body: JSON.stringify(fields),
  });
}

/** Where a hosted page leads: by a redirect, or into the desktop application by a page that says so. */
export function leadsTo({ headers }: Response): string {
  return headers.get("location") ?? headers.get("refresh")?.replace("0; url=", "") ?? "";
}

export function codeIn(response: Response): string {
  const code = URL.parse(leadsTo(response))?.searchParams.get("code");
  if (!code) throw new Error(`The log-in page answered ${response.status} without a code.`);
  return code;
}

type Credentials = { readonly demo: string } | { readonly email: string; readonly password: string };

/** The application in a browser, as the log-in page knows it. */
export const webClient = (url: string) => ({ client_id: "ostrel-web", redirect_uri: `${url}/app/login` });
const desktopClient = { client_id: clientId, redirect_uri: redirectUri };

/** With the cookie by which the log-in page will know the person again. */
export async function signIn(url: string, credentials: Credentials, client = desktopClient) {
  const { verifier, page } = authorization(url, client);
  const answer = await submitForm(page(), credentials);
  const grant = { grant_type: "authorization_code", code: codeIn(answer), code_verifier: verifier };
  const response = await postJson(`${url}/identity/oauth/token`, { ...client, ...grant });
  const tokens: TokenAnswer = await response.json();
  return { tokens, cookie: answer.headers.get("set-cookie")?.split(";")[0] ?? "" };
}

export async function logIn(url: string, credentials: Credentials): Promise<TokenAnswer> {
  return (await signIn(url, credentials)).tokens;
}

export async function signInAs(backend: TestBackend, credentials: Credentials): Promise<Client> {
  const { url } = backend;
  const tokens = await logIn(url, credentials);
  const request: RequestFn = (call) => callBackend(url, tokens.access_token, call);
  const call: Client["call"] = (path, params) => request({ path, params });
  const { editorId, newUser } = await call("/store-user-id-token", { idToken: tokens.id_token });
  const [person] = backend.sql<{ userId: UserId }>("SELECT userId FROM people WHERE editorId = ?", editorId);
  return { tokens, userId: person?.userId ?? "", personalEditorId: editorId, newUser, call, request };
}

/** Signs up and follows the link in the mail. */
export async function createAccount(backend: TestBackend, email: string, password: string): Promise<void> {
  await submitForm(authorization(backend.url).page("sign-up"), { email, password });
  const [mail] = await backend.mails(email);
  if (mail?.kind !== "verify-email") throw new Error(`No verification went to ${email}.`);
  await fetch(mail.link, { redirect: "manual" });
}

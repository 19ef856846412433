// How somebody new comes in, by the pages that they see.
import type { Page } from "playwright-core";
import type { AppWindow } from "tests/support/browser";

/**
 * Signing up and logging in both take it from here, so the two agree.
 */
export const password = "correct horse battery";

/**
 * `exact` makes a string match the whole name, capitals included; Playwright disregards it for a
 * regular expression.
 */
export const button = (page: Page, name: string | RegExp) => page.getByRole("button", { name, exact: true });
/**
 * Settles when the heading is visible, so awaiting it keeps the next step from acting on the page
 * before.
 */
export const heading = (page: Page, name: string) => page.getByRole("heading", { name }).waitFor();

export async function fillCredentials(page: Page, email: string, submit: string): Promise<void> {
  await page.getByLabel("E-mail address").fill(email);
  await page.getByLabel("Password").fill(password);
  await button(page, submit).click();
}

/** From the log-in page, through the mail in the outbox, and in. */
export async function signUp({ page }: AppWindow, email: string): Promise<void> {
  await page.getByRole("link", { name: "Create an account" }).click();
  await heading(page, "Create an account");
  await fillCredentials(page, email, "Create account");
  await page.getByRole("link", { name: "Open the outbox" }).click();
  // The outbox may hold mails to others, so the address picks the right one.
  await page.locator(".mail", { hasText: email }).getByRole("link", { name: "Verify my address" }).click();
  // Logging in waits until the page confirms the address. The form there has the same labels, so
  // one helper fills both.
  await page.getByText("Your address is verified.").waitFor();
  await fillCredentials(page, email, "Log in");
}

export async function giveName({ page }: AppWindow, name: string): Promise<void> {
  await button(page, "Get started").click();
  await page.getByLabel("Your name").fill(name);
  // Enter sends the form, so this step needs no button.
  await page.keyboard.press("Enter");
}

export async function answerOptIn({ page }: AppWindow, answer: string): Promise<void> {
  await page.getByLabel(answer).check();
  await button(page, "Go to your workspace").click();
}

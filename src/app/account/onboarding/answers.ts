/*
 * Turns the onboarding questions and their fixed answers into display text: answerOptions pairs
 * each value with the label that answerLabel looks up for it.
 */
import { answers, type Questions } from "app/account/onboarding/core";
import { t } from "app/account/onboarding/texts";

/** Without an answer the question's placeholder. */
export function answerLabel<Question extends keyof Questions>(
  question: Question,
  answer?: Questions[Question],
): string {
  const asked: keyof Questions = question;
  const given: Questions[keyof Questions] | undefined = answer;
  if (given === undefined || given === "skipped") return t(`question/${asked}`);
  // "other" has a text per question, the rest share one, so "work" reads "answer/work".
  return given === "other" ? t(`answer/other/${asked}`) : t(`answer/${given}`);
}

export function answerOptions<Question extends keyof Questions>(question: Question) {
  return answers[question].map((value) => ({ value, title: answerLabel(question, value) }));
}

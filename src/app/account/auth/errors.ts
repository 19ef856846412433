/*
 * Makes the errors of signing in, each with the source "auth-manager" and a reason, by which the
 * web's `isAuthenticated` tells "unauthenticated" from a provider that is out of reach.
 */
import { AppError } from "lib/error";

export type AuthFailure = "invalid-state" | "email-unverified" | "other" | "offline" | "unauthenticated";

/**
 * The manager's `login` recognises this failure by its text, so whoever throws it has to use the
 * constant.
 */
export const INVALID_STATE = "Invalid state";
export const EMAIL_UNVERIFIED = "Please verify your email before logging in.";

export function authError(message: string, reason: AuthFailure, cause?: unknown): AppError {
  return new AppError(message, { source: "auth-manager", reason }, cause);
}

export function noSession(): AppError {
  return authError("Nobody is signed in", "unauthenticated");
}

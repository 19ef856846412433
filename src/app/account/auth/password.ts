/*
 * Asks the identity provider for a password mail and tells the outcome through callbacks; a
 * failure is also reported.
 */
import { clientId, postToProvider } from "app/account/auth/impl/provider";
import { reportError } from "app/services/error-reporting";

/** Has the identity provider mail a link for a new password. Never rejects. */
export async function resetPassword(options: {
  readonly email: string;
  readonly onSent: () => void;
  readonly onError?: (error: unknown) => void;
}): Promise<void> {
  const { email, onSent, onError } = options;
  try {
    await postToProvider("/dbconnections/change_password", {
      connection: "Username-Password-Authentication",
      client_id: clientId(),
      email,
    });
    // Stands inside the `try`, so an error thrown by `onSent` is reported and reaches `onError` as
    // well.
    onSent();
  } catch (error) {
    reportError("Error while resetting own password", { email }, error);
    onError?.(error);
  }
}

import { post } from "../../core/api/request";
import { tell } from "../../design/dialogs/ask";

/** Sends the mail by which somebody chooses another password. Resolves when they have read that it is on its way. */
export async function mailPasswordLink(email: string): Promise<void> {
  await post("/api/auth/reset_password", { email });
  await tell({
    message:
      "Password reset email sent. Check your email to reset your password. Be sure to check your SPAM folder.",
  });
}

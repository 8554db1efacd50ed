import { ask } from "../../design/dialogs/ask";

/**
 * Before an account joins a class as a student. Children sign up with the address that their family uses, and would come in
 * with a parent's account and all of its messages.
 */
export async function confirmJoining(name: string, roles: readonly string[] = []): Promise<boolean> {
  if (roles.every((role) => role === "student")) return true;
  return ask({
    title: `Join this class as ${name}?`,
    message:
      "This account isn't only a student's. If a child is joining, please create an account for them with another email address.",
    ok: "Join Class",
    tone: "NEUTRAL",
  });
}

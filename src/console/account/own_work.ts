import { loggingService } from "../../core/logging/logging_service";
import { forgetUnfinishedWork, hasUnfinishedWork } from "../../core/storage/unfinished_work";
import { ask } from "../../design/dialogs/ask";

const WARNING = "What you have begun on this device and not sent yet will be deleted.";

type SignOutQuestion = Parameters<typeof ask>[0] & { message: string };

/**
 * Whoever signs out themselves takes along what they have begun here. The question says so; without one they are asked only
 * when there is something to lose. A session that ends by itself leaves everything for its person.
 */
export async function askToSignOut(
  personId: string | null | undefined,
  question?: SignOutQuestion,
): Promise<boolean> {
  const hasWork = personId ? await hasUnfinishedWork(personId).catch(() => false) : false;
  if (question || hasWork) {
    const { message, ...rest } = question ?? { message: "", ok: "Sign Out", tone: "DANGER" };
    const isSure = await ask({ ...rest, message: hasWork ? `${message} ${WARNING}`.trim() : message });
    if (!isSure) return false;
  }
  if (personId) {
    // Also what nobody would miss, such as the names of those whom a message was to reach.
    await forgetUnfinishedWork(personId).catch((error: unknown) =>
      loggingService.warn("Unfinished work could not be deleted", { error }),
    );
  }
  return true;
}

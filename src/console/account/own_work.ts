import { accountStore } from "../../core/account/account_store";
import { loggingService } from "../../core/logging/logging_service";
import { forgetUnfinishedWork, hasUnfinishedWork } from "../../core/storage/unfinished_work";
import { ask } from "../../design/dialogs/ask";

const WARNING = "What you have begun on this device and not sent yet will be deleted.";
const CLASS_WARNING = "What students have begun on this device and not sent yet will be deleted.";

type SignOutQuestion = Parameters<typeof ask>[0] & { message: string };

/** Who signs out: somebody with a name, or the whole class whose device it is. */
interface Leaving {
  personId?: string | null;
  classId?: string;
}

/**
 * Whoever signs out themselves takes along what they have begun here, and a class what has no name. The question says so;
 * without one they are asked only when there is something to lose. A session that ends by itself leaves everything where it is.
 */
export async function askToSignOut(
  { personId, classId }: Leaving,
  question?: SignOutQuestion,
): Promise<boolean> {
  const author = personId ?? classId;
  const ids = author ? accountStore.idsOf(author) : [];
  const found = await Promise.all(ids.map(hasUnfinishedWork)).catch(() => [false]);
  const hasWork = found.includes(true);
  if (question || hasWork) {
    const { message, ...rest } = question ?? { message: "", ok: "Sign Out", tone: "DANGER" };
    const warning = personId ? WARNING : CLASS_WARNING;
    const isSure = await ask({ ...rest, message: hasWork ? `${message} ${warning}`.trim() : message });
    if (!isSure) return false;
  }
  // Also what nobody would miss, such as the names of those whom a message was to reach.
  await Promise.all(ids.map(forgetUnfinishedWork)).catch((error: unknown) =>
    loggingService.warn("Unfinished work could not be deleted", { error }),
  );
  return true;
}

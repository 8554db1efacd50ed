import { BackendError } from "../../core/api/api_error";
import { watchVisit } from "../../core/api/exchange";
import { handleRequestWarning } from "./request_errors";

/**
 * The service may warn first. Whoever goes on has the same sent again without the check, and then it passes; nothing
 * comes back when they don't:
 *
 *     const reply = await afterWarning((check_warnings) => post("/api/item/pin", { item_id, check_warnings }));
 */
export async function afterWarning<Reply>(
  send: (checkWarnings: boolean) => Promise<Reply>,
): Promise<Reply | undefined> {
  const isSameVisit = watchVisit();
  try {
    return await send(true);
  } catch (error) {
    const isWarning = error instanceof BackendError && error.errorDict.is_warning;
    // Nobody decides for who has left.
    if (!isWarning || !isSameVisit()) throw error;
    return (await handleRequestWarning(error.errorDict)) ? send(false) : undefined;
  }
}

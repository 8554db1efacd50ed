import { BackendError } from "../../core/api/api_error";
import { handleRequestWarning } from "../utils/request_errors";

/**
 * The service may warn first. Whoever goes on has the same sent again without the check, and then it passes; nothing
 * comes back when they don't:
 *
 *     const reply = await afterWarning((check_warnings) => post("/api/item/pin", { item_id, check_warnings }));
 */
export async function afterWarning<Reply>(
  send: (checkWarnings: boolean) => Promise<Reply>,
): Promise<Reply | undefined> {
  try {
    return await send(true);
  } catch (error) {
    if (!(error instanceof BackendError) || !error.errorDict.is_warning) throw error;
    return (await handleRequestWarning(error.errorDict)) ? send(false) : undefined;
  }
}

import { tellError } from "../console/alerts/or_tell";
import { ApiError } from "../core/api/api_error";
import { askToLeave } from "../design/dialogs/ask_to_leave";

/**
 * For arrows that save. Whoever has read why something can't be saved may go all the same. What a colleague has removed
 * meanwhile could never be saved, so nobody is kept there.
 */
export async function saveOrLeave<Reply>(
  request: Promise<Reply>,
  leave: () => void,
): Promise<Reply | undefined> {
  try {
    return await request;
  } catch (error) {
    await tellError(error);
    const isGone = error instanceof ApiError && error.isGone;
    if (isGone || (await askToLeave())) leave();
    return undefined;
  }
}

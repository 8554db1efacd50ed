import { tellError } from "../console/alerts/or_tell";
import { askToLeave } from "../design/dialogs/ask_to_leave";

/** For arrows that save. Whoever has read why something can't be saved may go all the same. */
export async function saveOrLeave<Reply>(
  request: Promise<Reply>,
  leave: () => void,
): Promise<Reply | undefined> {
  try {
    return await request;
  } catch (error) {
    await tellError(error);
    if (await askToLeave()) leave();
    return undefined;
  }
}

import { AudioPlayer } from "../../console/elements/audio_player";
import { orTell } from "../../console/alerts/or_tell";
import { accountStore } from "../../core/account/account_store";
import type { ApiError } from "../../core/api/api_error";
import { insist } from "../../core/api/insist";
import { lockForTabs } from "../../core/api/lock_for_tabs";
import { get } from "../../core/api/request";
import type { ItemPermissions, ItemRecord } from "../../core/records/item";
import { saveFile } from "../../core/utils/save_file";
import { choose } from "../../design/dialogs/ask";
import { allBegunWords, giveBack } from "../records/begun_words";
import { loadItem } from "../records/load_item";
import { begunVoices, sendVoice } from "../records/voice_comments";

const TITLE = "What you had begun can't be sent any more:";

/**
 * Comments and notes that nobody can send again where they were begun, as the post has gone, or the right to say something
 * there. Their authors can take the words and the voice along.
 */
export async function giveBackLostWords(personId: string): Promise<void> {
  const isHere = () => accountStore.personId === personId;
  for (const { isNote, itemId, id, text, forget } of allBegunWords(personId)) {
    const right = isNote ? "is_private_note_button_visible" : "can_comment";
    if ((await hasRight(itemId, right, isNote ? undefined : id)) || !isHere()) continue;
    await giveBack(text, TITLE, forget);
  }
  for (const { id, work, wasSent } of await begunVoices.find(personId)) {
    const [endpoint = "", itemId = ""] = id.split(" ");
    const right = endpoint.includes("private_notes") ? "is_private_note_button_visible" : "can_comment";
    const canSend = await hasRight(itemId, right);
    if (!isHere()) return;
    if (canSend) {
      // The page on which they had sent it has said that it keeps trying.
      if (wasSent) void lockForTabs(`again:${personId} ${id}`, () => insist(() => sendAgain(personId, id)));
      continue;
    }
    const voice = URL.createObjectURL(work.audioFile);
    const answer = await choose(
      { title: TITLE, message: <AudioPlayer audio={voice} /> },
      { delete: { text: "Delete", tone: "DANGER" }, save: { text: "Download", tone: "NEUTRAL" } },
    );
    URL.revokeObjectURL(voice);
    if (answer === "save") saveFile(`voice.${work.audioFormat || "mp3"}`, work.audioFile);
    if (answer) await begunVoices.remove(personId, id);
  }
}

/**
 * When several tabs open at once, the first one sends it, and the others find it gone. Its speaker, too, may have sent it meanwhile, or
 * thrown it away.
 */
async function sendAgain(personId: string, place: string): Promise<void> {
  const voice = (await begunVoices.find(personId)).find(({ id }) => id === place);
  if (!voice?.wasSent || accountStore.personId !== personId) return;
  const [endpoint = "", itemId = ""] = place.split(" ");
  const post = await loadItem(itemId, {}, {}, { movesNobody: true });
  await orTell(sendVoice(endpoint, post, { user_id: personId }, voice.work, personId));
}

/** Without an answer nobody knows. */
async function hasRight(item_id: string, right: keyof ItemPermissions, commentId?: string): Promise<boolean> {
  try {
    const params = { item_id, user_id: accountStore.personId };
    const { item } = await get<{ item: ItemRecord }>("/api/item_v2", params, { movesNobody: true });
    const isThere = !commentId || item.comments.objects.some(({ comment_id }) => comment_id === commentId);
    return isThere && (item.permissions?.[right] ?? false);
  } catch (error) {
    return !(error as ApiError).isOutOfReach;
  }
}

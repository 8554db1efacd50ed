import { reset } from "../../console/feed_cache/feed_response_cache";
import { router } from "../../console/router/console_router";
import { post } from "../../core/api/request";
import type { CommentsReply, PrivateNote } from "../../core/records/item";
import { UnfinishedWork } from "../../core/storage/unfinished_work";
import type { FinishedVoice } from "../../media";
import { posts, type Post } from "./posts";

/** A comment on the post, or a note that only teachers hear. */
export type VoiceReply = CommentsReply | { private_note: PrivateNote };

/** What people have recorded, until it has arrived or they throw it away. */
export const begunVoices = new UnfinishedWork<FinishedVoice>("voices");

export const voicePlace = (endpoint: string, itemId: string): string => `${endpoint} ${itemId}`;

/** Rejects with an `ApiError`. `key` as for `post`. */
export async function sendVoice(
  endpoint: string,
  item: Post,
  author: object,
  { audioFile, audioTimer, audioFormat }: FinishedVoice,
  key?: string,
): Promise<VoiceReply> {
  const body = new FormData();
  body.append("audio_file", audioFile);
  const query = {
    ...author,
    type: "audio",
    item_id: item.item_id,
    audio_duration: Math.floor(audioTimer / 1000),
    format: audioFormat || "mp3",
    class_id: router.current?.params.classId,
  };
  const reply = await post<VoiceReply>(endpoint, null, { query, body, key });
  reset(["journal"]);
  if (!("private_note" in reply)) posts.updateComments(item, reply);
  return reply;
}

/** One that the device keeps, until it has arrived. Rejects with an `ApiError`. */
export async function sendBegunVoice(
  endpoint: string,
  item: Post,
  user_id: string,
  voice: FinishedVoice,
): Promise<VoiceReply> {
  const place = voicePlace(endpoint, item.item_id);
  const key = await begunVoices.nameSending(user_id, place);
  const reply = await sendVoice(endpoint, item, { user_id }, voice, key);
  await begunVoices.remove(user_id, place).catch(() => {});
  return reply;
}

import { reset } from "../../console/feed_cache/feed_response_cache";
import { router } from "../../console/router/console_router";
import { OutdatedError, type ApiError } from "../../core/api/api_error";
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

/**
 * Rejects with an `ApiError`. What the device keeps for its speaker ends with the arrival. Should the page end before, their next one
 * sends it again, but never what was refused.
 */
export async function sendVoice(
  endpoint: string,
  item: Post,
  author: object,
  voice: FinishedVoice,
  speakerId?: string,
): Promise<VoiceReply> {
  const { audioFile, audioTimer, audioFormat } = voice;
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
  const place = voicePlace(endpoint, item.item_id);
  const key = speakerId && (await begunVoices.nameSending(speakerId, place));
  const reply = await post<VoiceReply>(endpoint, null, { query, body, key }).catch(
    async (error: ApiError) => {
      const isRefused = !error.isDone && !(error instanceof OutdatedError);
      if (speakerId && isRefused) await begunVoices.save(voice, speakerId, place).catch(() => {});
      throw error;
    },
  );
  if (speakerId) await begunVoices.remove(speakerId, place).catch(() => {});
  reset(["journal"]);
  if (!("private_note" in reply)) posts.updateComments(item, reply);
  return reply;
}

/*
 * Completes recordings that were cut off, so that a restored post carries usable audio. Posts
 * without recordings to complete come back unchanged, the others as copies.
 */
import { readFileAsDataUrl } from "../../core/assets/asset_data";
import { finishRecording } from "../../media";
import type { UnfinishedPost } from "./unfinished_post";

/** What somebody was speaking when their page ended ends there. */
export async function finishVoices(post: UnfinishedPost): Promise<UnfinishedPost> {
  if (post.type === "text" && post.data.unfinishedVoice) {
    // Taking unfinishedVoice out of the data keeps it from being finished again.
    const { unfinishedVoice, ...data } = post.data;
    // The length comes from the raw file: 960,000 bytes at a rate of 48,000 give 10 seconds.
    const { file, sampleRate } = unfinishedVoice;
    const audio = await readFileAsDataUrl(await finishRecording(file));
    // Each sample has two bytes.
    return { ...post, data: { ...data, audio, audioTime: file.size / 2 / sampleRate } };
  }
  if (post.type !== "canvas") return post;
  const { recording, files = {} } = post.data;
  const finished = Object.entries(files).map(async ([url, file]) => [url, await finishRecording(file)]);
  const data = {
    ...post.data,
    recording: recording && (await finishRecording(recording)),
    files: Object.fromEntries(await Promise.all(finished)) as typeof files,
  };
  return { ...post, data };
}

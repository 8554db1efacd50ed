import type { Loaded } from "../../../core/store/loaded";
import { tellApiError } from "../../../design/dialogs/tell_api_error";
import type { Item } from "../../graphql/records";

/** Tells whoever waits for a post that it hasn't come, until they leave. Later tries go on behind that, in silence. */
export async function loadOrTell(post: Loaded<Item | null>, signal?: AbortSignal): Promise<void> {
  await post.load();
  if (!post.error || signal?.aborted) return;
  void tellApiError(post.error, { retry: () => loadOrTell(post, signal), signal });
}

import { showLtiError, toLtiError } from "../alerts/lti_error";
import { errorWords } from "../alerts/or_tell";
import { OutdatedError } from "../../core/api/api_error";
import { watchPlace } from "../router/watch_place";

/**
 * For what a screen can't be without: the page of the error takes its place, and offers to load it again. Whoever has gone
 * on meanwhile gets neither that nor the reply.
 */
export async function orErrorPage<Reply>(request: Promise<Reply>): Promise<Reply | undefined> {
  const isHere = watchPlace();
  try {
    const reply = await request;
    return isHere() ? reply : undefined;
  } catch (error) {
    const words = errorWords(error);
    // Without access, the page tells that already.
    if (isHere() && !(error instanceof OutdatedError) && words.status_code !== 403)
      showLtiError({ ...toLtiError(words), canRetry: true });
    return undefined;
  }
}

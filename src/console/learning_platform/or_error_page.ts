import { showLtiError, toLtiError } from "../alerts/lti_error";
import { errorWords } from "../alerts/or_tell";
import { OutdatedError } from "../../core/api/api_error";

/** For what a screen can't be without: the page of the error takes its place, and offers to load it again. */
export async function orErrorPage<Reply>(request: Promise<Reply>): Promise<Reply | undefined> {
  try {
    return await request;
  } catch (error) {
    const words = errorWords(error);
    // Without access, the page tells that already.
    if (!(error instanceof OutdatedError) && words.status_code !== 403)
      showLtiError({ ...toLtiError(words), canRetry: true });
    return undefined;
  }
}

import { when } from "mobx";
import { pause } from "../network/pause";
import type { ApiError } from "./api_error";
import { isUnanswered } from "./deed_keys";
import { watchVisit } from "./exchange";
import { post, type Params } from "./request";

/** Nobody waits for it, and the line may be down for a while. It isn't sent in the name of whoever comes next. */
export async function insist(send: () => Promise<unknown>): Promise<void> {
  const isSameVisit = watchVisit();
  for (let wait = 1000; wait < 600_000 && isSameVisit(); wait *= 2) {
    try {
      await send();
      return;
    } catch (error) {
      if ((error as ApiError).suggestedAction !== "retry") return;
      await pause(wait);
    }
  }
}

/**
 * Somebody leaves a form. After a try without an answer they believe that nothing has come of it, so the service takes back
 * what has. `params` say what the request was about, and how it was before. Answers whether there was such a try.
 */
export async function giveUp(
  form: { readonly isBusy: boolean },
  path: string,
  params: Params,
): Promise<boolean> {
  await when(() => !form.isBusy);
  if (!isUnanswered(form)) return false;
  await insist(() => post(path, { ...params, is_given_up: true }, { of: form, movesNobody: true }));
  return true;
}

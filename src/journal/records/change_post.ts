import { runInAction } from "mobx";
import { reset } from "../../console/feed_cache/feed_response_cache";
import type { ServerRequest } from "../../console/requests/server_request";
import type { ServerParams } from "../../console/requests/server_service";
import { serverService } from "../../console/requests/server_service";
import { utilService } from "../../console/utils/util_service";
import type { ErrorDict } from "../../core/records/errors";

interface Busy {
  approveRequest?: ServerRequest;
}

/**
 * Sends a change of a post or comment. Rejects with the `ErrorDict`. `busy` is the record that shows a spinner
 * meanwhile.
 */
export function changePost<Reply>(url: string, params: ServerParams, busy?: Busy): Promise<Reply> {
  return new Promise((resolve, reject) => {
    const finish = <Answer>(settle: (answer: Answer) => void) => {
      return (answer: Answer) => {
        // Also after a failure: the service may have got further than the reply.
        reset(["journal"]);
        settle(answer);
      };
    };
    const request = serverService.makePostRequest<Reply>(url, params, finish<Reply>(resolve), finish(reject));
    if (busy) runInAction(() => (busy.approveRequest = request as ServerRequest));
  });
}

/** For changes whose failure only has to be told. Nothing stands for "it didn't happen". */
export async function orTell<Reply>(change: Promise<Reply>): Promise<Reply | null> {
  try {
    return await change;
  } catch (error) {
    void utilService.handleRequestError(error as ErrorDict);
    return null;
  }
}

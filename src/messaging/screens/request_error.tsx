import { observer } from "mobx-react-lite";
import { useEffect } from "react";
import { OutdatedError } from "../../core/api/api_error";
import { tellApiError } from "../../design/dialogs/tell_api_error";
import type { WatchedRequest } from "../graphql/watched_request";

/** Tells once that something has failed that somebody wanted, and offers to try again. */
export const RequestError = observer(function RequestError({ request }: { request: WatchedRequest }) {
  const { error } = request;
  useEffect(() => {
    if (!error || error instanceof OutdatedError) return;
    void tellApiError(error, { retry: request.retry }).then((action) => {
      if (action !== "retry") request.forget();
    });
  }, [error, request]);
  return null;
});

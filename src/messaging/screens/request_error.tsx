import { observer } from "mobx-react-lite";
import { useEffect, useEffectEvent } from "react";
import { OutdatedError, type ApiError } from "../../core/api/api_error";
import type { RequestState } from "../../core/store/request_state";
import { tellApiError } from "../../design/dialogs/tell_api_error";

interface RequestErrorProps {
  request: RequestState;
  /** What was sent still stands on the page, and can be changed there. */
  edit?: (error: ApiError) => void;
}

/** Tells once that something has failed that somebody wanted, and offers to try again. */
export const RequestError = observer(function RequestError({ request, edit }: RequestErrorProps) {
  const { error } = request;
  const tell = useEffectEvent(async () => {
    if (!error || error instanceof OutdatedError) return;
    const action = await tellApiError(error, { retry: request.retry, edit: edit && (() => edit(error)) });
    if (action !== "retry") request.error = undefined;
  });
  useEffect(() => void tell(), [error, request]);
  return null;
});

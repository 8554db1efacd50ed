import { localized } from "../../strings";
import type { ErrorDict } from "../records/errors";
import { ApiError, BackendError, type UiText } from "./api_error";

/** The console speaks of errors as the service does: with ready words. */
export function toErrorDict(error: unknown): ErrorDict {
  if (error instanceof BackendError) return error.errorDict;
  const { code = 0, uiTitle, uiMessage } = error instanceof ApiError ? error : {};
  const words = (text?: UiText) => text && localized(text);
  return { error_code: code, error_title: words(uiTitle), error_message: words(uiMessage) };
}

import { isNativeError } from "../../core/host/native_bridge";
import { getNativeErrorAlertStrings } from "../../core/host/native_texts";
import { loggingService } from "../../core/logging/logging_service";
import { tell } from "../../design/dialogs/ask";

/** Says what went wrong, also in the phone app. Who has cancelled there knows it. */
export async function showFailure(of: string, error: unknown): Promise<void> {
  if (!isNativeError(error)) {
    loggingService.error(`Creative tools: ${of} failed`, { error });
    await tell({ title: { i18nKey: "common:genericErrorTitle" }, isOverWork: true });
    return;
  }
  const { title, message } = getNativeErrorAlertStrings(error);
  if (title) await tell({ title, message, errorCode: error.errorCode, isOverWork: true });
}

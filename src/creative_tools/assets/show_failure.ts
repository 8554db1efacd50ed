import { isNativeError } from "../../core/host/native_bridge";
import { getNativeErrorAlertStrings } from "../../core/host/native_texts";
import { loggingService } from "../../core/logging/logging_service";
import { Dialogs } from "../../design/dialogs/dialogs";

/** Says what went wrong, also in the phone app. Who has cancelled there knows it. */
export async function showFailure(of: string, error: unknown): Promise<void> {
  if (!isNativeError(error)) {
    loggingService.error(`Creative tools: ${of} failed`, { error });
    await Dialogs.error({ i18nKey: "common:genericErrorTitle" });
    return;
  }
  const { title, message } = getNativeErrorAlertStrings(error);
  if (title) await Dialogs.error(title, message, {}, error.errorCode);
}

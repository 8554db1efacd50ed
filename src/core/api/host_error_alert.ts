import { NativeBridge, NativeNamespace } from "../host/native_bridge";
import type { ApiError, RequestReason, SuggestedAction } from "./api_error";

/** Inside the phone app an error shows in the app's own alert. Answers what the person chose, if the app asked at all. */
export async function showErrorOnHost(
  error: ApiError,
  requestReason: RequestReason,
): Promise<SuggestedAction | undefined> {
  const message = {
    namespace: NativeNamespace.Alert,
    action: "apiErrorAlert",
    parameters: {
      requestReason,
      errorTitle: error.uiTitle,
      errorMessage: error.uiMessage,
      suggestedAction: error.suggestedAction,
    },
  };
  if (!NativeBridge.canSendMessage(message)) return undefined;
  try {
    return await NativeBridge.sendMessage<SuggestedAction>(message);
  } catch {
    return undefined;
  }
}

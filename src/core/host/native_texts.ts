import { findText } from "../../strings";
import { isIOSWebviewApp } from "../environment/environment";
import { NativeBridge, NativeNamespace, type NativeError } from "./native_bridge";

/** The words for a failure of the host. Without a title there is nothing to tell the person. */
export function getNativeErrorAlertStrings(error: NativeError): { title?: string; message?: string } {
  if (error.errorCode === "userCancelled") return {};
  for (const code of [error.errorCode, "default"]) {
    const key = `nativeError:${error.namespace}.${code}`;
    const title = findText(`${key}.title`, error.parameters);
    if (title) return { title, message: findText(`${key}.message`, error.parameters) };
  }
  return {};
}

/** Hands the host the texts of its own screens, with the placeholders that it fills itself. */
export async function notifyFinishedLoadingTranslations(): Promise<void> {
  const message = { namespace: NativeNamespace.Initializer, action: "finishedLoadingTranslations" };
  if (!NativeBridge.canSendMessage(message)) return;
  await NativeBridge.sendMessage({ ...message, parameters: { translations: await getHostTexts() } });
}

async function getHostTexts(): Promise<Record<string, string>> {
  const { default: texts } = await import("../../strings/en/nativeInterface.json");
  const platformTexts = isIOSWebviewApp() ? texts.nativeIOSStrings : texts.nativeAndroidStrings;
  return { ...platformTexts, ...texts.nativeSharedStrings };
}

/*
 * Works out how much memory the canvas may use for its caches. Outside the iOS web view the answer
 * is fixed and nothing is asked; inside it, flags are combined with the crash count that the
 * native app reports over the bridge.
 */
import { isIOSWebviewApp } from "../core/environment/environment";
import type { Flags } from "../core/flags/flags";
import type { NativeAppConfig } from "../core/host/native_app_config";
import { NativeBridge, NativeNamespace } from "../core/host/native_bridge";
import { loggingService } from "../core/logging/logging_service";
import type { PerformanceSettings } from "../canvas";

/**
 * The most crashes that still leave the larger side length: 3 give 1024, 4 give 512.
 */
const MANY_CRASHES = 3;

/** The web view of iPhones and iPads closes pages that take much memory. After some crashes pictures are kept smaller. */
export async function readPerformanceSettings(flags: Flags): Promise<PerformanceSettings> {
  if (!isIOSWebviewApp()) return { minimizeCacheCanvasMemory: false };
  const crashes = await countCrashes();
  return {
    minimizeCacheCanvasMemory: flags.isOn("minimize-cache-canvas-memory"),
    maxNumberOfCachedLabels: flags.number("max-number-of-label-cache-canvases", 25),
    maxCacheCanvasSideLength: crashes > MANY_CRASHES ? 512 : 1024,
  };
}

/**
 * Falls back to 0 when the app can't be asked, fails to answer or sends no count, so the settings
 * still resolve, with the larger side length.
 */
async function countCrashes(): Promise<number> {
  const message = { namespace: NativeNamespace.Initializer, action: "getAppConfig" };
  if (!NativeBridge.canSendMessage(message)) return 0;
  try {
    const config = await NativeBridge.sendMessage<NativeAppConfig>(message);
    return config.webViewCrashCount ?? 0;
  } catch (error) {
    loggingService.warn("The phone app didn't tell how often its web view has crashed", { error });
    return 0;
  }
}

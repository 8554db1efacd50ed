import { createRoot } from "react-dom/client";
import "./core/account/launch_message";
import "./core/environment/clear_of_camera";
import "./core/environment/composed_words";
import "./core/environment/one_sound";
import "./core/environment/translated_pages";
import "./core/storage/storage_in_frames";
import "./core/store/free_writes";
import "./design/theme/base.css";
import { App } from "./app/app";
import { routeTable } from "./app/route_table";
import { startStores } from "./app/start_stores";
import { fetchFirstScreen } from "./console/router/find_route";
import { postAsUser } from "./core/api/request_as_user";
import { settingsStore } from "./core/api/settings";
import { getCachedAppInitFlagsOnStartup } from "./core/flags/app_init_flags";
import type { NativeAppConfig } from "./core/host/native_app_config";
import { NativeBridge, NativeNamespace } from "./core/host/native_bridge";
import { sendLogReportsWith } from "./core/logging/log_reports";
import { loggingService } from "./core/logging/logging_service";
import { watchLine } from "./core/network/lost_line";
import * as cookies from "./core/storage/cookies";
import { initErrorReporting } from "./core/tracking/error_reporting";
import { initDatadog } from "./core/tracking/monitoring";
import { initI18next } from "./strings";
import { provideWebHost } from "./web_host/web_host";

/**
 * Drawing the page that says to wait takes longer on a slow tablet than most replies. The empty page itself begins to say
 * so then.
 */
const UNNOTICED_MS = 1000;

async function start(): Promise<void> {
  sendLogReportsWith(postAsUser);
  watchLine();
  // Keeps Google's sign-in script from warning everybody about its next version.
  cookies.set("G_AUTH2_MIGRATION", "informational");
  void unregisterServiceWorker();

  // The phone app holds what earlier visits left, so it has to say first what it can do.
  provideWebHost();
  await NativeBridge.fetchSupportedHandlers();
  const flags = await getCachedAppInitFlagsOnStartup();
  const config = await getHostConfig();

  settingsStore.initializeSettings(config);
  initI18next(config);
  try {
    initErrorReporting(settingsStore.gqlEnv, config);
    initDatadog(settingsStore.gqlEnv, flags, config);
  } catch (error) {
    // Nobody should face an empty page because we can't watch it.
    loggingService.error("Error reporting or monitoring could not start", { error });
  }
  fetchFirstScreen(routeTable);
  await Promise.race([startStores(), new Promise((done) => setTimeout(done, UNNOTICED_MS))]);
  createRoot(document.getElementById("root")!).render(<App />);
}

async function getHostConfig(): Promise<NativeAppConfig | undefined> {
  const message = { namespace: NativeNamespace.Initializer, action: "getAppConfig" };
  return NativeBridge.canSendMessage(message)
    ? NativeBridge.sendMessage<NativeAppConfig>(message)
    : undefined;
}

/** Earlier versions worked through one, which would go on serving their pages. */
async function unregisterServiceWorker(): Promise<void> {
  const registration = await navigator.serviceWorker?.ready;
  await registration?.unregister();
}

void start();

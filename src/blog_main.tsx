import { createRoot } from "react-dom/client";
import { followSignIn } from "./core/account/follow_sign_in";
import { openStoredAccount } from "./core/account/open_account";
import "./core/environment/clear_of_camera";
import "./core/environment/composed_words";
import "./core/environment/one_sound";
import "./core/environment/translated_pages";
import "./core/storage/storage_in_frames";
import "./core/store/free_writes";
import "./design/theme/base.css";
import { BlogPage } from "./app/blog_page";
import { postAsUser } from "./core/api/request_as_user";
import { settingsStore } from "./core/api/settings";
import { NativeBridge } from "./core/host/native_bridge";
import { sendLogReportsWith } from "./core/logging/log_reports";
import { watchLine } from "./core/network/lost_line";
import { initErrorReporting } from "./core/tracking/error_reporting";
import { initI18next, loadTextsOfScreens } from "./strings";
import { provideWebHost } from "./web_host/web_host";

/** Class blogs are read by people who never see the app, often on a phone: their page loads nothing of it. */
async function start(): Promise<void> {
  // Whoever shows the first text waits for them.
  loadTextsOfScreens().catch(() => {});
  sendLogReportsWith(postAsUser);
  watchLine();
  provideWebHost();
  await NativeBridge.fetchSupportedHandlers();
  settingsStore.initializeSettings();
  initI18next();
  initErrorReporting(settingsStore.gqlEnv);
  void openStoredAccount();
  followSignIn(() => location.reload());
  createRoot(document.getElementById("root")!).render(<BlogPage />);
}

void start();

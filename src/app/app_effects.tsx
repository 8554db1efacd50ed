import { observer } from "mobx-react-lite";
import { useEffect } from "react";
import { buildSettings } from "../core/build_settings";
import { followSignIn } from "../core/account/follow_sign_in";
import { noteUse } from "../core/account/open_account";
import { useWindowFocus } from "../core/environment/use_window_focus";
import { watchAppInitFlags } from "../core/flags/app_init_flags";
import { watchPushToken } from "../core/host/push_tokens";
import { useNativeBridgeSubscription } from "../core/host/use_native_bridge_subscription";
import { browserHistory } from "../core/routing/history";
import { WEBAPP_REFERRER_KEY } from "../core/routing/navigation";
import { useSearchParameter } from "../core/routing/router";
import { deleteSearchParam } from "../core/routing/routing_utils";
import { tabStorage } from "../core/store/tab_storage";
import { setErrorReportTag } from "../core/tracking/error_reporting";
import { trackUser } from "../core/tracking/user_tracking";
import { fetchScriptsWhenIdle } from "../core/utils/load_on_demand";
import { useI18nDirection } from "../strings";
import { zoomPage } from "./accessibility_zoom";
import type { NativeEntry } from "./entry/native_entry_target";
import { routeNativeEntry } from "./entry/route_native_entry";
import { followUserLanguage, tellFailedAccount } from "./follow_account";
import { keepMessagingConnection } from "./messaging_connection";
import { fetchMissingPictures } from "./missing_pictures";

/** A page that has asked for nothing this long shows its first screen. */
const QUIET_MS = 2000;

/** Everything that the page does by itself, whatever screen it shows. */
export const AppEffects = observer(function AppEffects() {
  useI18nDirection();
  useEffect(followUserLanguage, []);
  useEffect(tellFailedAccount, []);
  // Whoever comes next begins at their own home.
  useEffect(() => followSignIn(goHomeAnew), []);
  useEffect(trackUser, []);
  useEffect(() => setErrorReportTag("kv.product", "webapp"), []);
  useEffect(watchAppInitFlags, []);
  useEffect(keepMessagingConnection, []);
  useEffect(watchPushToken, []);
  useEffect(fetchMissingPictures, []);
  useEffect(fetchOtherScripts, []);
  useTabInFront();
  useConsoleReferrer();
  useNativeBridgeSubscription("pushNotification", enterFromHost);
  useNativeBridgeSubscription("updateAccessibilitySettings", zoomPage);
  return null;
});

/** The browser is idle between the steps to the first screen, too: on a slow tablet they must not wait for this. */
function fetchOtherScripts() {
  const stop = () => {
    clearTimeout(timer);
    requests.disconnect();
  };
  const begin = () => {
    stop();
    void fetchScriptsWhenIdle();
  };
  let timer = setTimeout(begin, QUIET_MS);
  const requests = new PerformanceObserver(() => {
    clearTimeout(timer);
    timer = setTimeout(begin, QUIET_MS);
  });
  requests.observe({ type: "resource" });
  return stop;
}

/** Tabs with different accounts share what a new tab and a download go by, so it follows the tab in front. */
function useTabInFront(): void {
  const hasFocus = useWindowFocus();
  useEffect(() => {
    if (hasFocus) void noteUse();
  }, [hasFocus]);
}

/** A console screen that leads here by address tells where to return; that needn't stay in sight. */
function useConsoleReferrer(): void {
  const referrer = useSearchParameter("webappref");
  useEffect(() => {
    if (!referrer) return;
    tabStorage.set(WEBAPP_REFERRER_KEY, referrer);
    browserHistory.replace(deleteSearchParam(browserHistory.location, "webappref"));
  }, [referrer]);
}

const goHomeAnew = () => window.location.replace(`${buildSettings.routerBasePath}/`);

function enterFromHost({ type, ...entry }: NativeEntry & { type: string }): void {
  if (type === "pushNotification") void routeNativeEntry({ pushNotification: entry.pushNotification });
  if (type === "universalLink") void routeNativeEntry({ universalLink: entry.universalLink });
}

import { observer } from "mobx-react-lite";
import { useEffect } from "react";
import { accountStore } from "../../core/account/account_store";
import { NativeBridge, NativeNamespace } from "../../core/host/native_bridge";
import { queryPreservingHistory } from "../../core/routing/history";
import { FullScreenSpinner } from "../../design/core/full_screen_spinner";
import type { NativeEntry } from "./native_entry_target";
import { routeNativeEntry } from "./route_native_entry";

const HANDLE_ENTRY = { namespace: NativeNamespace.Push, action: "handleNativeEntry" };

/** Asks the phone app what it was opened for, and goes there. */
export const PushNotificationRouter = observer(function PushNotificationRouter() {
  const { status } = accountStore;
  useEffect(() => {
    if (status !== "LOADING") void enter();
  }, [status]);
  return <FullScreenSpinner />;
});

async function enter(): Promise<void> {
  try {
    await routeNativeEntry((await NativeBridge.sendMessage<NativeEntry | null>(HANDLE_ENTRY)) ?? {});
  } catch (error) {
    // Nobody should be left with the spinner, whatever the phone app wanted.
    console.error("The phone app's entry could not be opened:", error);
    queryPreservingHistory.replace("/");
  }
}

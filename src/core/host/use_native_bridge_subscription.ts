import { useEffect } from "react";
import { NativeBridge } from "./native_bridge";

/** Hears a channel of the host while the component is there. Give it a handler that stays the same. */
export function useNativeBridgeSubscription<Payload>(
  channel: string,
  handler: (payload: Payload) => void,
): void {
  useEffect(() => {
    const token = NativeBridge.subscribeToChannel(channel, handler);
    return () => NativeBridge.unsubscribeFromChannel(channel, token);
  }, [channel, handler]);
}

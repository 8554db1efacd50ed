import { findHostHandler } from "../core/host/host_handlers";
import { NativeNamespace, type NativeBridgeEnvelope } from "../core/host/native_bridge";

/**
 * A plain browser has no phone app around the page, but nothing is drawn before a host has answered. This one answers
 * that it can do nothing else, so every feature takes its form for the web.
 */
export function provideWebHost(): void {
  if (findHostHandler(NativeNamespace.Initializer)) return;
  const postMessage = ({ messageId }: NativeBridgeEnvelope) =>
    window.nativeBridgeMessageHandler.respond(messageId, { initializer: ["fetchSupportedHandlers"] });
  Object.assign(window, { webappBridge: { messageHandlers: { initializer: { postMessage } } } });
}

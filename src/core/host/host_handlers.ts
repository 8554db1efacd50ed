import type { NativeBridgeEnvelope } from "./native_messages";

interface MessageHandlers<Message> {
  messageHandlers?: Partial<Record<string, { postMessage(message: Message): void }>>;
}

interface HostGlobals {
  webkit?: MessageHandlers<NativeBridgeEnvelope>;
  webappBridge?: MessageHandlers<NativeBridgeEnvelope>;
  [androidBridge: `androidBridge_${string}`]: { postMessage(message: string): void } | undefined;
}

type PostEnvelope = (envelope: NativeBridgeEnvelope) => void;

/** Finds who takes the messages of a namespace: the iOS app, the Android app or a host in the browser. */
export function findHostHandler(namespace: string): PostEnvelope | undefined {
  const {
    webkit,
    webappBridge,
    [`androidBridge_${namespace}` as const]: android,
  } = window as unknown as HostGlobals;

  const iOS = webkit?.messageHandlers?.[namespace];
  if (iOS?.postMessage) return (envelope) => iOS.postMessage(envelope);

  // Android takes texts only.
  if (android?.postMessage) return (envelope) => android.postMessage(JSON.stringify(envelope));

  const web = webappBridge?.messageHandlers?.[namespace];
  if (web?.postMessage) return (envelope) => web.postMessage(envelope);
  return undefined;
}

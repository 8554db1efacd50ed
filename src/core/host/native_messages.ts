/** The names under which a host registers its handlers. */
export const NativeNamespace = {
  Initializer: "initializer",
  Audio: "audio",
  Auth: "auth",
  Debug: "debug",
  DrawAndRecord: "drawAndRecord",
  File: "file",
  Camera: "camera",
  Modal: "modal",
  Navigation: "navigation",
  Alert: "alert",
  Push: "push",
  LocalStorage: "localStorage",
} as const;
export type NativeNamespace = (typeof NativeNamespace)[keyof typeof NativeNamespace];

export interface NativeMessage {
  namespace: NativeNamespace;
  action: string;
  parameters?: Record<string, unknown>;
  /** The host anchors its popover here. */
  boundingElement?: Element | null;
  /** Stops here when the message is sent; its target stands in for a missing `boundingElement`. */
  event?: { target: unknown; stopPropagation(): void };
}

/** A message as the host gets it: an object on iOS and the web, its JSON text on Android. */
export interface NativeBridgeEnvelope {
  action: string;
  messageId: string;
  parameters: Record<string, unknown>;
  x?: number;
  y?: number;
  width?: number;
  height?: number;
}

/** The actions that the host takes, by namespace. */
export type SupportedHandlers = Partial<Record<string, string[]>>;

/** How the host says that it failed. */
export interface NativeError {
  kind: "error";
  /** "userCancelled" when the person dismissed the host's screen: no failure to speak of. */
  errorCode: string;
  namespace: NativeNamespace;
  action: string;
  /** Values for the alert's text. */
  parameters?: Record<string, unknown> & { skip_logging?: boolean };
}

export function isNativeError(reply: unknown): reply is NativeError {
  return typeof reply === "object" && reply !== null && "kind" in reply && reply.kind === "error";
}

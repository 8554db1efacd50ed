import { isIOSWebviewApp, isMobileWebviewApp } from "../environment/environment";
import { loggingService } from "../logging/logging_service";
import { findHostHandler } from "./host_handlers";
import {
  isNativeError,
  NativeNamespace,
  type NativeBridgeEnvelope,
  type NativeError,
  type NativeMessage,
  type SupportedHandlers,
} from "./native_messages";

export { isAndroidWebviewApp } from "../environment/environment";
export * from "./native_messages";

interface PendingMessage {
  resolve(reply: unknown): void;
  reject(reason: unknown): void;
}

type ChannelHandler<Payload> = (payload: Payload) => void;

interface Subscription {
  token: string;
  // The channel's name alone tells what its payload is.
  handler: ChannelHandler<never>;
}

const messagePrefix = `${Math.random()}_`;
let messageCount = 0;
const pendingMessages = new Map<string, PendingMessage>();
const channels = new Map<string, Subscription[]>();
let supportedHandlers: SupportedHandlers | undefined;
let hasFinishedLoading = false;

/** The page's way to the phone app that shows it. Ask `canSendMessage` first and have another way when it says no. */
export const NativeBridge = {
  /** Learns what the host can do. Nothing is drawn before that. */
  async fetchSupportedHandlers(): Promise<void> {
    const message = { namespace: NativeNamespace.Initializer, action: "fetchSupportedHandlers" };
    register({ [message.namespace]: [message.action] });
    register(await NativeBridge.sendMessage<SupportedHandlers>(message));
  },

  canSendMessage({ namespace, action }: NativeMessage): boolean {
    const actions = supportedHandlers?.[namespace];
    if (actions?.includes(action)) return true;
    // A browser lacks most of them, and only developers use the debug actions.
    if (isMobileWebviewApp() && namespace !== NativeNamespace.Debug) {
      loggingService.warn("Can't send message to NativeBridge", {
        namespace,
        action,
        initialized: supportedHandlers !== undefined,
        hasNamespace: actions !== undefined,
        hasAction: false,
      });
    }
    return false;
  },

  /** Rejects with a `NativeError` when the host fails. A host that never answers leaves the promise pending. */
  sendMessage<Reply = unknown>(message: NativeMessage): Promise<Reply> {
    const { namespace, action } = message;
    if (!NativeBridge.canSendMessage(message)) {
      throw new Error(
        `Attempt to send an unsupported native message ${action}.` +
          "Check that the message is supported first by using canSendMessage",
      );
    }
    message.event?.stopPropagation();
    return new Promise((resolve, reject) => {
      const messageId = `${messagePrefix}${++messageCount}`;
      pendingMessages.set(messageId, { resolve: resolve as PendingMessage["resolve"], reject });
      const post = findHostHandler(namespace);
      if (!post) {
        throw new Error(
          `Attempt to send native message ${action}.but no handler for the namespace ${namespace} is available.` +
            "This is a native app bug: every namespace it registers should exist as a global on the window",
        );
      }
      post(
        toPlainJson({ action, messageId, parameters: message.parameters ?? {}, ...getRectangle(message) }),
      );
    });
  },

  /** Gives the token that ends the subscription. */
  subscribeToChannel<Payload>(channel: string, handler: ChannelHandler<Payload>): string {
    const token = String(Math.random());
    channels.set(channel, [...(channels.get(channel) ?? []), { token, handler }]);
    return token;
  },

  unsubscribeFromChannel(channel: string, token: string): void {
    const subscriptions = channels.get(channel) ?? [];
    channels.set(
      channel,
      subscriptions.filter((subscription) => subscription.token !== token),
    );
  },

  /** The host takes its own loading screen away; the first screen that is ready says so. */
  notifyFinishedLoadingScreen(): void {
    if (hasFinishedLoading) return;
    hasFinishedLoading = true;
    const message = { namespace: NativeNamespace.Initializer, action: "finishedLoadingApp" };
    if (NativeBridge.canSendMessage(message)) void NativeBridge.sendMessage(message);
  },
};

function getRectangle({ boundingElement, event }: NativeMessage) {
  const element = boundingElement ?? (event?.target instanceof Element ? event.target : undefined);
  if (!element) return undefined;
  const { left, top, width, height } = element.getBoundingClientRect();
  return { x: left, y: top, width, height };
}

/** Hosts can't read the numbers that JSON can't write, and Infinity would arrive as null. */
function toPlainJson(envelope: NativeBridgeEnvelope): NativeBridgeEnvelope {
  const text = JSON.stringify(envelope, (_key, value: unknown) => {
    if (Number.isNaN(value)) return 0;
    if (value === Infinity) return Number.MAX_VALUE;
    return value === -Infinity ? Number.MIN_VALUE : value;
  });
  return JSON.parse(text) as NativeBridgeEnvelope;
}

function register(handlers: SupportedHandlers): void {
  supportedHandlers = handlers;
}

function respond(messageId: string, reply: unknown): void {
  const pending = pendingMessages.get(messageId);
  if (!pending) {
    // The reply itself stays out of the log: it may hold a stored token.
    const { kind, errorCode } = isNativeError(reply) ? reply : {};
    loggingService.error("Attempted to respond to unknown Native Message", { messageId, kind, errorCode });
    throw new Error(`Attempt to respond to an unknown message id: ${messageId}`);
  }
  if (isNativeError(reply)) {
    logNativeError(reply);
    pending.reject(reply);
  } else {
    // Android has no other way to send these two.
    pending.resolve(reply === "null" ? null : reply === "undefined" ? undefined : reply);
  }
}

function logNativeError({ errorCode, namespace, action, parameters }: NativeError): void {
  if (errorCode === "userCancelled" || parameters?.skip_logging) return;
  loggingService.error("hubkit_native_error", {
    error_code: errorCode,
    namespace,
    action,
    client: isIOSWebviewApp() ? "ios" : "android",
    ...parameters,
  });
}

/** One failing handler must not keep the others from hearing; the host still learns of it. */
function broadcast(channel: string, payload: unknown): void {
  const failures: unknown[] = [];
  for (const { handler } of channels.get(channel) ?? []) {
    try {
      (handler as ChannelHandler<unknown>)(payload);
    } catch (failure) {
      failures.push(failure);
    }
  }
  if (failures.length) throw failures[0];
}

/** What the host calls. */
const nativeBridgeMessageHandler = { register, respond, broadcast, status: () => "runningApp" };

declare global {
  var nativeBridgeMessageHandler: {
    register(handlers: SupportedHandlers): void;
    respond(messageId: string, reply: unknown): void;
    broadcast(channel: string, payload?: unknown): void;
    status(): string;
  };
}

globalThis.nativeBridgeMessageHandler = nativeBridgeMessageHandler;

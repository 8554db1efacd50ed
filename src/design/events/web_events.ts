import type { RefObject } from "react";
import type { NativeError } from "../../core/host/native_messages";

/** Signals between parts of the page that know nothing of each other, with what each carries. */
export interface WebEventPayloads {
  "audio:playback:stop": undefined;
  /** With what went wrong on the phone, if something did. */
  "audio:recording:cancel": NativeError | undefined;
  "audio:recording:pause": undefined;
  "canvas:recordingstate:changed": { previousState: object; newState: object; action: string };
  /** This and the next four are raised on the document, where the browser extension listens. */
  canvasLoaded: undefined;
  canvasLoadedInResponseToQuery: undefined;
  canvasUnloaded: undefined;
  canvasUpdate: {
    action: "add_image";
    siteURL?: string;
    imageURL?: string;
    file?: Blob;
    bounds?: unknown;
    mimeType?: string;
    animation?: unknown;
  };
  "createItem:finishAlbumUpload": undefined;
  "drawing:thumbnail:changed": { cropped: unknown; uncropped: unknown; scale: number };
}

/** An element or window, or what holds one. */
type WebEventTarget = EventTarget | RefObject<EventTarget | null>;

/** What the event carries, else the event itself. */
type First<Name extends string> = Name extends keyof WebEventPayloads
  ? Exclude<WebEventPayloads[Name], undefined> | (undefined extends WebEventPayloads[Name] ? Event : never)
  : Name extends keyof WindowEventMap
    ? WindowEventMap[Name]
    : unknown;

export type WebEventHandler<Name extends string> = (first: First<Name>, event: Event) => void;

type AnyHandler = (first: never, event: Event) => void;
type TargetAnd<Rest extends unknown[]> = Rest | [target: WebEventTarget, ...Rest];

/** The listener that stands for each handler, so that it can be taken away again. */
const listeners = new WeakMap<AnyHandler, (event: Event) => void>();

function listenerOf(handler: AnyHandler): (event: Event) => void {
  let listener = listeners.get(handler);
  if (!listener) {
    listener = (event) => {
      // Any page that shows ours in a frame can post messages to it.
      if (event instanceof MessageEvent && event.origin !== location.origin) return;
      handler(((event instanceof CustomEvent && event.detail) || event) as never, event);
    };
    listeners.set(handler, listener);
  }
  return listener;
}

function readTarget<Rest extends unknown[]>(args: TargetAnd<Rest>): [EventTarget | null, ...Rest] {
  if (typeof args[0] === "string") return [window, ...(args as Rest)];
  const [target, ...rest] = args as [WebEventTarget, ...Rest];
  return ["current" in target ? target.current : target, ...rest];
}

/** Raises and hears events on the window, or on the target that is named first. Without its element nothing happens. */
export const WebEvents = {
  addListener<Name extends string>(...args: TargetAnd<[name: Name, handler: WebEventHandler<Name>]>): void {
    const [target, name, handler] = readTarget(args);
    target?.addEventListener(name, listenerOf(handler));
  },

  removeListener<Name extends string>(
    ...args: TargetAnd<[name: Name, handler: WebEventHandler<Name>]>
  ): void {
    const [target, name, handler] = readTarget(args);
    target?.removeEventListener(name, listeners.get(handler) ?? (handler as EventListener));
  },

  /** Everyone has heard it when this returns; only a "message" to the window arrives later. */
  dispatch<Name extends string>(
    ...args: TargetAnd<
      [name: Name, payload?: Name extends keyof WebEventPayloads ? WebEventPayloads[Name] : unknown]
    >
  ): void {
    const [target, name, payload] = readTarget(args);
    if (target === window && name === "message") window.postMessage(payload, location.origin);
    else target?.dispatchEvent(new CustomEvent(name, { detail: payload }));
  },
};

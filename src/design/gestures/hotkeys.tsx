import { useEffect, useRef, type ReactNode } from "react";
import { useEventTracking } from "../../core/tracking/tracking_context";
import { bindHotkey, type HotkeyBinding } from "./hotkey_bindings";

type HotkeyHandler = (shortcut: string, event: KeyboardEvent, binding: HotkeyBinding) => void;

interface HotkeysProps {
  /** One or more shortcuts, like "ctrl+z,cmd+z" or "esc". */
  keyName: string;
  onKeyDown?: HotkeyHandler;
  onKeyUp?: HotkeyHandler;
  instrument?: string;
  eventProperties?: Record<string, unknown>;
  preventDefault?: boolean;
  /** Decides for this component alone. Without it, shortcuts rest in fields and in overlays. */
  filter?: (event: KeyboardEvent) => boolean;
  /** Keeps the shortcuts from others, but does nothing. */
  disabled?: boolean;
  /** A key that is held down calls again and again. */
  allowRepeat?: boolean;
  /** Stands between modifiers and key, if "+" doesn't. */
  splitKey?: string;
  children?: ReactNode;
}

/** Binds shortcuts of the whole page while it is mounted. Of several with the same shortcut the newest fires. */
export function Hotkeys(props: HotkeysProps) {
  const { keyName, splitKey, children } = props;
  const tracking = useEventTracking();
  const latest = useRef({ ...props, tracking });
  useEffect(() => {
    latest.current = { ...props, tracking };
  });

  useEffect(() => {
    const call = (handler: HotkeyHandler | undefined, event: KeyboardEvent, binding: HotkeyBinding) => {
      const { disabled, preventDefault, allowRepeat, instrument, eventProperties } = latest.current;
      if (disabled) return;
      // Also for a key that is held: the page would scroll on otherwise.
      if (preventDefault) event.preventDefault();
      if (!handler || (event.repeat && !allowRepeat)) return;
      if (instrument) {
        latest.current.tracking.trackEvent(instrument, { ...eventProperties, isKeyboardShortcut: true });
      }
      handler(binding.shortcut, event, binding);
    };
    const unbind = keyName.split(",").map((shortcut) => {
      const binding: HotkeyBinding = {
        shortcut,
        onKeyDown: (event) => call(latest.current.onKeyDown, event, binding),
        onKeyUp: (event) => call(latest.current.onKeyUp, event, binding),
        get filter() {
          return latest.current.filter;
        },
      };
      return bindHotkey(binding, splitKey);
    });
    return () => unbind.forEach((each) => each());
  }, [keyName, splitKey]);

  return children;
}

/*
 * Runs one invisible reCAPTCHA check for as long as the component is mounted, and reports the
 * outcome through the callbacks in its props. On mounting it starts to watch the document for the
 * challenge's frame, loads the script, renders a widget and executes it at once. The token and the
 * widget's errors come from the provider's callbacks, whereas the opening and closing of the
 * challenge are read from changes to the page. Unmounting ends the watching and keeps a script
 * that arrives late from starting a widget.
 */
import { useEffect, useRef } from "react";
import { buildSettings } from "../../core/build_settings";
import { loadScript } from "../../core/utils/load_script";

interface Grecaptcha {
  ready(done: () => void): void;
  render(element: HTMLElement, options: object): number;
  execute(widget: number): void;
}

declare global {
  var grecaptcha: Grecaptcha | undefined;
  /** Read by the provider's script: some schools can't reach its main domain. */
  var recaptchaOptions: { useRecaptchaNet: boolean } | undefined;
}

/**
 * Shared by all mounts, so that the script is requested once, even if a second check starts while
 * it loads.
 */
let loading: Promise<void> | undefined;

async function loadRecaptcha(): Promise<Grecaptcha> {
  // Has to be set before the script runs, since the script reads it.
  globalThis.recaptchaOptions = { useRecaptchaNet: true };
  loading ??= loadScript(`${buildSettings.recaptcha.script}?render=explicit`);
  try {
    await loading;
  } catch (error) {
    // A rejected promise kept here would fail every later check as well; without it the next one
    // loads the script anew.
    loading = undefined;
    throw error;
  }
  // The script's load alone is not enough: `render` may be called only after `ready` has called
  // back.
  await new Promise<void>((done) => globalThis.grecaptcha!.ready(done));
  return globalThis.grecaptcha!;
}

interface InvisibleRecaptchaProps {
  siteKey: string;
  onSuccess: (token: string) => void;
  onErrored: (reason: "unreachable" | "recaptchaErrored" | "recaptchaExpired" | "outsideClick") => void;
  /** The provider wants to see more: pictures cover the page. */
  onChallenge: () => void;
}

export function InvisibleRecaptcha(props: InvisibleRecaptchaProps) {
  const element = useRef<HTMLDivElement>(null);
  // Keeps the props of the first render. The effect runs on mounting only, so callbacks or a
  // `siteKey` that change later have no effect on a running check.
  const given = useRef(props);
  useEffect(() => {
    const { siteKey, onSuccess, onErrored, onChallenge } = given.current;
    let isGone = false;
    const stopWatching = watchChallenge(onChallenge, () => onErrored("outsideClick"));
    loadRecaptcha().then(
      (recaptcha) => {
        // After unmounting, `element.current` is null, and nobody waits for a token.
        if (isGone) return;
        // The provider refuses an element that has been used, as by React's second start in development.
        const place = element.current!.appendChild(document.createElement("div"));
        const widget = recaptcha.render(place, {
          sitekey: siteKey,
          size: "invisible",
          callback: onSuccess,
          "error-callback": () => onErrored("recaptchaErrored"),
          "expired-callback": () => onErrored("recaptchaExpired"),
        });
        recaptcha.execute(widget);
      },
      () => !isGone && onErrored("unreachable"),
    );
    return () => {
      isGone = true;
      stopWatching();
    };
  }, []);
  return <div ref={element} />;
}

const CHALLENGE_FRAME = 'iframe[src*="/recaptcha/api2/bframe"]';
/** A solved challenge hides, too: its token comes first. */
const HIDDEN_FOR_MS = 500;

/** The provider tells nothing of its challenge, so its frame is watched. */
function watchChallenge(onShown: () => void, onHidden: () => void): () => void {
  // The layer may exist before it is shown, so hiding counts only after a showing. Each watch
  // reports at most one of each.
  let hasShown = false;
  let timer: ReturnType<typeof setTimeout>;
  const watchLook = (layer: HTMLElement) => {
    const look = new MutationObserver(() => {
      // All three values must hold together. If only `opacity` goes from "1" to "0" after a
      // showing, that counts as hidden, and `onHidden` follows 500 ms later unless the cleanup
      // clears the timer first.
      const { visibility, opacity, top } = layer.style;
      const isVisible = visibility === "visible" && opacity === "1" && top === "10px";
      if (isVisible && !hasShown) {
        hasShown = true;
        onShown();
      } else if (!isVisible && hasShown) {
        look.disconnect();
        timer = setTimeout(onHidden, HIDDEN_FOR_MS);
      }
    });
    look.observe(layer, { attributeFilter: ["style"] });
    return look;
  };
  let look: MutationObserver | undefined;
  // The provider adds its frame at a time of its own, so the whole body is watched until the frame
  // is there; then only the style of the layer two levels above it matters.
  const frames = new MutationObserver(() => {
    const layer = document.querySelector(CHALLENGE_FRAME)?.parentElement?.parentElement;
    if (!layer) return;
    frames.disconnect();
    look = watchLook(layer);
  });
  frames.observe(document.body, { childList: true, subtree: true });
  return () => {
    frames.disconnect();
    look?.disconnect();
    clearTimeout(timer);
  };
}

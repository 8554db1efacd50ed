import { whenIdle } from "../core/utils/when_idle";
import { ImageAssets } from "../design/pictures/image_assets";
import { SHAPES } from "../canvas";

const AT_ONCE = 10;

/**
 * Gets the small pictures of menus and pickers while nobody waits for them: on a phone they are all that a tool shows, and
 * the connection may have gone when the menu opens. They only come to the browser's store: to draw each takes time.
 */
export function loadEditorPictures(signal: AbortSignal): void {
  const pictures = Object.values(ImageAssets).flatMap((group) => Object.values<string>(group));
  const addresses = [...new Set([...pictures, ...SHAPES.map(({ src }) => src)])];
  const load = async (address: string) => (await fetch(address, { signal, priority: "low" })).blob();
  const loadSome = async () => {
    await Promise.allSettled(addresses.splice(0, AT_ONCE).map(load));
    if (addresses.length && !signal.aborted) whenIdle(() => void loadSome());
  };
  whenIdle(() => void loadSome());
}

import { whenIdle } from "../core/utils/when_idle";
import { ImageAssets } from "../design/pictures/image_assets";
import { SHAPES } from "../canvas";

const AT_ONCE = 10;

/**
 * Gets the small pictures of menus and pickers while nobody waits for them: on a phone they are all that a tool shows, and
 * the connection may have gone when the menu opens.
 */
export function loadEditorPictures(signal: AbortSignal): void {
  const pictures = Object.values(ImageAssets).flatMap((group) => Object.values<string>(group));
  const addresses = [...new Set([...pictures, ...SHAPES.map(({ src }) => src)])];
  const loadSome = () => {
    if (signal.aborted) return;
    for (const src of addresses.splice(0, AT_ONCE)) Object.assign(new Image(), { fetchPriority: "low", src });
    if (addresses.length) whenIdle(loadSome);
  };
  whenIdle(loadSome);
}

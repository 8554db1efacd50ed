import { Group, InteractiveFabricObject, config } from "fabric";
import { registerMissingObject, replaceMissingObject } from "../page_format/missing_object";
import "../page_format/object_classes";
import { registerSavedProperties } from "../page_format/saved_properties";
import { SELECTION_CONTROL_PROPS } from "../objects/selection_control_props";
import {
  customGroupGetCacheCanvasDimensions,
  customObjectShouldCache,
  keepCachesForThumbnails,
  registerMaxCacheCanvasSizes,
  type PerformanceSettings,
} from "./caching";
import { addBetterBounds, addBetterClipping } from "./clip_paths";
import { installControls } from "./controls";
import { installLabels } from "./labels";
import { repeatPixelsOfPapers } from "./papers";
import { customPathBounds } from "./path_bounds";
import { customObjectRotate } from "./rotating";

let isInitialized = false;

/**
 * Teaches the library how pages of Kivora look, behave and are saved. Runs once, before the first canvas is made; the
 * settings of the first call hold for the life of the page.
 */
export function customizeCanvas(settings: PerformanceSettings = { minimizeCacheCanvasMemory: false }): void {
  if (isInitialized) return;
  isInitialized = true;

  Object.assign(InteractiveFabricObject.ownDefaults, SELECTION_CONTROL_PROPS);
  // No two strokes have the same curves, so what the library notes of each would never be of use.
  config.configure({ disableStyleCopyPaste: true, cachesBoundsOfCurve: false });
  registerMaxCacheCanvasSizes(settings);
  registerSavedProperties();
  registerMissingObject();
  keepMissingObjectsOfGroups();

  repeatPixelsOfPapers();
  addBetterClipping();
  addBetterBounds();
  customPathBounds();
  customObjectShouldCache(settings);
  customGroupGetCacheCanvasDimensions();
  keepCachesForThumbnails();
  installControls();
  customObjectRotate();
  installLabels();
}

function keepMissingObjectsOfGroups(): void {
  const fromObject = Group.fromObject;
  Group.fromObject = function (this: typeof Group, record: object, options?: object) {
    return fromObject.call(this, record, { ...options, reviver: replaceMissingObject } as never);
  } as typeof fromObject;
}

import type { CompositeImageHotspot, CompositeImageMap, HotspotAction, Size } from "../../core/records/item";
import { canvasLinkUtils, geometryUtils, type CanvasSceneData, type SavedObject } from "../../canvas";

/** Where a page's picture can be pressed, and what happens then. `scale` is in picture units per page unit. */
export function compositeImageMapOf(page: CanvasSceneData, size: Size, scale: number): CompositeImageMap {
  return page.objects.flatMap((object) => {
    const actions = actionsOf(object);
    return actions.length ? [{ actions, ...placeOf(object, size, scale) }] : [];
  });
}

function actionsOf(object: SavedObject): HotspotAction[] {
  const { type, kivoraLink, videoSrc_S3id, audioSrc_S3id, captions } = object;
  const actions: HotspotAction[] = [];
  if (canvasLinkUtils.isObjectLinked(object)) {
    actions.push({ action: "link", payload: kivoraLink as (HotspotAction & { action: "link" })["payload"] });
  }
  if (type === "kivoraVideo" && videoSrc_S3id) {
    const captionFiles = (captions ?? []).map(({ languageCode, captionSrc_S3id }) => ({
      languageCode,
      captionSrc_S3id,
    }));
    actions.push({ action: "video", payload: { videoSrc_S3id, captions: captionFiles } });
  }
  if (audioSrc_S3id) actions.push({ action: "audio", payload: { audioSrc_S3id } });
  return actions;
}

function placeOf(object: SavedObject, size: Size, scale: number): Omit<CompositeImageHotspot, "actions"> {
  const { width = 0, height = 0, scaleX = 1, scaleY = 1, angle = 0 } = object;
  const [ownWidth, ownHeight] = [width * scaleX * scale, height * scaleY * scale];
  const center = centerOf(object, scale, ownWidth, ownHeight);
  // The page's origin is its middle, that of a picture its corner.
  const onPicture = { x: center.x + size.width / 2, y: center.y + size.height / 2 };
  return {
    coords: geometryUtils.calculateRectangularCoordsAroundCenter(onPicture, ownWidth, ownHeight, angle),
    angle,
  };
}

const TO_CENTER: Record<string, number> = { left: 0.5, top: 0.5, center: 0, right: -0.5, bottom: -0.5 };

/** An object is turned around the point by which it is placed. */
function centerOf(
  object: SavedObject,
  scale: number,
  width: number,
  height: number,
): { x: number; y: number } {
  const { left = 0, top = 0, angle = 0, originX = "left", originY = "top" } = object;
  const origin = { x: left * scale, y: top * scale };
  const unturned = {
    x: origin.x + shareToCenter(originX) * width,
    y: origin.y + shareToCenter(originY) * height,
  };
  return geometryUtils.rotatePointAroundCenter(unturned, origin, angle);
}

/** Origins may also be given as a share of the side. */
function shareToCenter(origin: string | number): number {
  return typeof origin === "number" ? 0.5 - origin : (TO_CENTER[origin] ?? 0);
}

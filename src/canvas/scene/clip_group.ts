import { FixedLayout, Group, LayoutManager, Point, type FabricObject } from "fabric";
import { KIVORA_GROUP_TYPE, type KivoraGroupType } from "../page_format/group_types";

/** A group for clip paths. It stays at its place, so that its parts keep the coordinates that they were given. */
export function makeClipGroup(type: KivoraGroupType, ...parts: FabricObject[]): Group {
  const group = new Group([], {
    objectCaching: false,
    layoutManager: new LayoutManager(new FixedLayout()),
    originX: "center",
    originY: "center",
    left: 0,
    top: 0,
  });
  group.kivoraGroupType = type;
  group.add(...parts);
  return group;
}

/** Whether each part of the group clips for itself. */
export function isClipGroup(clipPath: FabricObject | undefined): clipPath is Group {
  return clipPath instanceof Group && !clipPath.objectCaching;
}

/** Earlier versions moved the page's edges along with a drawing that grew, and hid the other half of it. */
export function putClipGroupBack(clipPath: FabricObject | undefined): void {
  const { x, y } = clipPath?.getCenterPoint() ?? {};
  if (!isClipGroup(clipPath) || (!x && !y)) return;
  for (const part of clipPath.getObjects()) {
    const isEdge = part.absolutePositioned;
    part.set(isEdge ? { left: 0, top: 0 } : { left: part.left + x!, top: part.top + y! });
  }
  clipPath.setPositionByOrigin(new Point(), "center", "center");
}

/** The object's clip path, ready for more parts. One that was a single shape becomes the first of them. */
export function clipGroupOf(object: FabricObject): Group | undefined {
  const clipPath = object.clipPath as FabricObject | undefined;
  if (!clipPath || isClipGroup(clipPath)) return clipPath;
  const group = makeClipGroup(KIVORA_GROUP_TYPE.VIEWPORT_CLIPPING, clipPath);
  object.set({ clipPath: group });
  return group;
}

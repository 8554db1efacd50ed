/*
 * Sets what the library's classes write when a page is saved and which custom properties come back
 * when it is loaded. registerSavedProperties first fixes the type names, then lays defaults on the
 * prototypes and wraps toObject, the base class before the special ones. Keys of a derived class
 * are put over those of its base. It has to run before pages are built, since
 * deserializeKivoraProperties restores only names that were registered.
 */
import {
  Circle,
  Ellipse,
  FabricImage,
  FabricObject,
  FabricText,
  Group,
  IText,
  Line,
  Path,
  Pattern,
  Polygon,
  Polyline,
  Rect,
  Textbox,
  Triangle,
  config,
} from "fabric";
import { LOCK_STATUS, objectIsActionable } from "../objects/lock_status";
import { extendSerialization, registerCustomProperties } from "./custom_properties";
import { KIVORA_GROUP_TYPE } from "./group_types";
import { extendMethod } from "../scene/extend_method";

// The names under which pages are saved. The library would write "Textbox" and "Image".
const savedTypes: [{ type: string }, string][] = [
  [Textbox, "textbox"],
  [IText, "i-text"],
  [FabricText, "text"],
  [FabricImage, "image"],
  [Group, "group"],
  [Path, "path"],
  [Rect, "rect"],
  [Circle, "circle"],
  [Ellipse, "ellipse"],
  [Triangle, "triangle"],
  [Polygon, "polygon"],
  [Polyline, "polyline"],
  [Line, "line"],
];

// Defaults are shared by all objects of a class: what is frozen can't be filled by accident.
const NONE: readonly never[] = Object.freeze([]);

/** What a page keeps of its objects besides the library's own properties. */
export function registerSavedProperties(): void {
  for (const [objectClass, type] of savedTypes) objectClass.type = type;
  // Gives the static name of the object's class unchanged. The empty setter is needed: the library
  // copies a record's keys, type among them, onto the object, and in strict mode assigning to an
  // accessor without a setter throws.
  Object.defineProperty(FabricObject.prototype, "type", {
    get(this: FabricObject) {
      return (this.constructor as typeof FabricObject).type;
    },
    set() {},
    configurable: true,
  });

  // A default of undefined still registers the name, so a saved value is restored, but toObject
  // leaves the key out until one is set. A null is written.
  registerCustomProperties(FabricObject, {
    erasable: false,
    kivoraLockStatus: LOCK_STATUS.NOT_APPLICABLE,
    kivoraLink: null,
    audioSrc_S3id: null,
    audioSrc: null,
    kivoraAltText: null,
    kivoraIsAccessible: true,
    kivoraInstructions: "",
    infiniteClone: false,
    responseForQuestionId: null,
    // Only on an object made from a response frame.
    stylePreset: undefined,
    shortcutColor: undefined,
    originalWidth: undefined,
    originalHeight: undefined,
  });
  // These keys are written but not registered, so deserializeKivoraProperties doesn't touch them.
  // Spreading undefined, false or an empty text adds no key, which leaves the optional ones out.
  extendSerialization(FabricObject, (object) => ({
    inverted: object.inverted,
    absolutePositioned: object.absolutePositioned,
    snapAngle: object.snapAngle,
    lockUniScaling: object.lockUniScaling,
    minScaleLimit: object.minScaleLimit,
    selectable: object.selectable,
    evented: object.evented,
    lockMovementX: object.lockMovementX,
    lockMovementY: object.lockMovementY,
    ...(object.hoverCursor && { hoverCursor: object.hoverCursor }),
    ...(object.kivoraImplicitBounds !== undefined && { kivoraImplicitBounds: object.kivoraImplicitBounds }),
    // The lock comes back from its status.
    ...(!objectIsActionable(object) && UNLOCKED_FLAGS),
  }));

  registerCustomProperties(Rect, { maintainFillColor: false });
  // Shadows the base default: a path whose erasable was never set saves true, a rectangle false.
  registerCustomProperties(Path, { erasable: true });
  // The two cache limits are read from config once, here; changing config later doesn't move these
  // defaults.
  registerCustomProperties(Group, {
    kivoraGroupType: KIVORA_GROUP_TYPE.OTHER,
    isOfWorksheet: undefined,
    minCacheSideLimit: config.minCacheSideLimit,
    maxCacheSideLimit: config.maxCacheSideLimit,
    kivoraIsComplexShape: undefined,
    createdFromShortcutToolTypes: NONE,
    kivoraShapeId: null,
  });
  extendSerialization(Group, ({ objectCaching }) => ({ objectCaching }));
  registerCustomProperties(FabricImage, {
    src_S3id: null,
    crossOrigin: "anonymous",
    originalSource: null,
    siteURL: null,
    createdFromShortcutToolTypes: NONE,
  });
  // An address without a server stays one: the page may be opened on another.
  FabricImage.ownDefaults.srcFromAttribute = true;
  extendMethod(
    Pattern,
    "sourceToString",
    (original) =>
      function (this: Pattern) {
        // The attribute holds the address as it was written, while the element's src property
        // would give it resolved against the current page.
        return this.isImageSource()
          ? (this.source.getAttribute("src") ?? "")
          : (original.call(this) as string);
      },
  );
  registerCustomProperties(Textbox, {
    textboxBorderRadius: null,
    textboxBorderColor: null,
    textboxBorderWidth: null,
    kivoraTextboxIsModified: false,
    ownScale: undefined,
    ownWidth: undefined,
    createdFromShortcutToolTypes: NONE,
    labelForQuestionId: null,
  });
  // Put over the base record, so a textbox is saved as selectable even while the live one isn't.
  extendSerialization(Textbox, (label) => ({
    minHeight: label.minHeight,
    editable: label.editable,
    lockRotation: label.lockRotation,
    lockScalingX: label.lockScalingX,
    lockScalingY: label.lockScalingY,
    minHorizontalTextPadding: label.minHorizontalTextPadding,
    minVerticalTextPadding: label.minVerticalTextPadding,
    selectable: true,
  }));
}

/**
 * Spread last into the base record when objectIsActionable answers false, so a live lockMovementX
 * of true is saved there as false.
 */
const UNLOCKED_FLAGS = {
  lockMovementX: false,
  lockMovementY: false,
  lockScalingX: false,
  lockScalingY: false,
  lockRotation: false,
  selectable: true,
  evented: true,
  hoverCursor: "move",
};

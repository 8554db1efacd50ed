/*
 * Makes canvas objects from rows of the shape picker and applies styles to shapes of every kind. A
 * row becomes either an instance of a class that draws itself or a group loaded from an SVG; it is
 * then styled, scaled to the row's size and marked with the row's id. Styling is also exported by
 * itself, and picks its way by the kind of object.
 */
import { Group, Rect, loadSVGFromURL, type FabricObject } from "fabric";
import type { KivoraShortcut } from "../frames/kivora_shortcut";
import { KIVORA_GROUP_TYPE } from "../page_format/group_types";
import { StylePreset, type StyleRecord } from "../styles/style_preset";
import { KivoraArrow } from "./kivora_arrow";
import { KivoraLine } from "./kivora_line";
import { KivoraRoundedRect } from "./kivora_rounded_rect";
import type { KivoraQuestionDropZone } from "../questions/question_drop_zone";
import { isQuestionDropZone, isQuestionWidget } from "../questions/question_object_types";
import { isResponseFrame } from "./object_types";
import type { ShapeDescriptor } from "./shapes";

/**
 * The keys must equal row ids in SHAPES. A row listed here never loads its drawing.
 */
const shapeClasses: Record<string, new (options: object) => FabricObject> = {
  arrow: KivoraArrow,
  line: KivoraLine,
  "rounded-rect": KivoraRoundedRect,
};

/** The row of the shape picker that it was made from. Only drawings save it: of the others their class says it. */
export function shapeIdOf(shape: FabricObject): string | undefined {
  // An arrow without a kivoraShapeId gives "arrow"; an object of none of these classes gives
  // undefined.
  return shape.kivoraShapeId ?? Object.keys(shapeClasses).find((id) => shape instanceof shapeClasses[id]);
}

function applyStylePropsToShape(style: StyleRecord, shape: FabricObject): void {
  if (shape instanceof Group && shape.kivoraGroupType === KIVORA_GROUP_TYPE.SHAPE) {
    // A part with maintainFillColor is passed over entirely, so it gets no stroke from the style
    // either.
    for (const part of shape.getObjects()) if (!part.maintainFillColor) part.set(style);
    // The layout measures the group afresh, so the border added below doesn't pile up when styles
    // are applied repeatedly. A stroke width of 4 adds 8 to both width and height.
    shape.triggerLayout();
    const border = 2 * Number(style.strokeWidth ?? 0);
    shape.set({ width: shape.width + border, height: shape.height + border, dirty: true });
  } else if (isResponseFrame(shape)) {
    (shape as KivoraShortcut).updateStylePreset(style);
  } else if (isQuestionDropZone(shape)) {
    (shape as KivoraQuestionDropZone).setStylePreset(style);
  } else if (!isQuestionWidget(shape)) {
    shape.set(style);
  }
  // Fabric keeps the corner coordinates until told to work them out again. Question widgets get
  // here too, though they take no style.
  shape.setCoords();
}

/** Builds the shape of a row of the shape picker. The row's own style goes before the given one. */
async function getShapeFromShapeDescriptor(
  row: ShapeDescriptor,
  preset: StylePreset,
): Promise<{ shape: FabricObject; stylePreset: StylePreset }> {
  const stylePreset =
    row.defaultPresetIdentifier && row.defaultColor
      ? new StylePreset(row.defaultPresetIdentifier, row.defaultColor)
      : preset;
  // A setting that the row lacks is left out instead of being passed as undefined, which would
  // overwrite the default of the class.
  const options = {
    ...(row.lockNonUniformScaling && { lockUniScaling: true }),
    ...(row.snapAngle && { snapAngle: row.snapAngle }),
    ...(row.isComplexShape && { kivoraIsComplexShape: true }),
    minScaleLimit: row.id === "ones" ? 0.1 : 0.25,
  };
  const ShapeClass = shapeClasses[row.id];
  const shape = ShapeClass
    ? new ShapeClass({ ...options, width: row.width, height: row.height })
    : await loadDrawing(row, options);

  // The style goes first because strokes change the measured size, which the scaling then fits to
  // the row.
  applyStylePropsToShape(stylePreset.getStyle(), shape);
  if (row.width) shape.scaleToWidth(row.width);
  // Both calls scale the two axes alike, so where a row gives both sizes the height has the last
  // word.
  if (row.height) shape.scaleToHeight(row.height);
  shape.kivoraShapeId = row.id;
  return { shape, stylePreset };
}

async function loadDrawing({ src, backgroundColor }: ShapeDescriptor, options: object): Promise<Group> {
  const { objects, options: drawing } = await loadSVGFromURL(src);
  // Fabric leaves null for elements it could not turn into objects, and a group can't hold those.
  const parts = objects.filter((part) => part !== null);
  if (!parts.length) throw new Error(`The drawing of a shape could not be loaded: ${src}`);
  if (backgroundColor) {
    const block = new Rect({
      originX: "left",
      originY: "top",
      left: 0,
      top: 0,
      width: drawing.width,
      height: drawing.height,
      strokeWidth: 0,
      fill: backgroundColor,
      maintainFillColor: true,
    });
    // The first part lies lowest, so the block ends up behind the drawing.
    parts.unshift(block);
  }
  const shape = new Group(parts, options);
  // Without this mark, applyStylePropsToShape would set the style on the group instead of its
  // parts.
  shape.kivoraGroupType = KIVORA_GROUP_TYPE.SHAPE;
  return shape;
}

export const shapeUtils = {
  applyStylePropsToShape,
  getShapeFromShapeDescriptor,
};

/*
 * Replaces the library's per-object handles with one shared set and decides when each handle
 * shows, where it lies and how it is drawn. Corner and side handles pass drags to `resizing`, the
 * one above the object passes them to `rotating`. As the handles are shared, they keep nothing
 * about an object: lock status, canvas and colour are read from the object handed to each call.
 * `installControls` has to run before objects are created, because the library asks
 * `createControls` in their constructor.
 */
import {
  Control,
  FabricObject,
  InteractiveFabricObject,
  Point,
  Textbox,
  controlsUtils,
  type ControlRenderingStyleOverride,
  type TDegree,
  type TMat2D,
  type TransformActionHandler,
} from "fabric";
import { Colors } from "../../design/theme/colors";
import { objectCanRotate, objectIsActionable } from "../objects/lock_status";
import { resizing } from "./resizing";
import { rotating } from "./rotating";

/**
 * A diameter in pixels: the circle is drawn with radius 30 / 2 - 1 = 14, and its outline reaches
 * 14.5.
 */
export const ROTATE_CONTROL_SIZE = 30;
/** Pixels between the object's edge and the middle of its rotation control. */
export const ROTATING_POINT_OFFSET = 27;

/** Handles are drawn small and caught by fingers. */
const HIT_SIZE = 36;

/**
 * Hides the global type only. The value `Object` is still the built-in one, as `Object.assign`
 * below needs.
 */
type Object = InteractiveFabricObject;

class Handle extends Control {
  override getVisibility(object: Object, key: string): boolean {
    return super.getVisibility(object, key) && this.isAllowed(object as FabricObject);
  }

  /**
   * Sides have one coordinate at 0, corners have none. The rotation handle also has x = 0, so its
   * override must not fall back on this.
   */
  protected isAllowed(object: FabricObject): boolean {
    const isSide = this.x === 0 || this.y === 0;
    return objectIsActionable(object) && !(isSide && object.lockUniScaling);
  }

  override calcCornerCoords(
    angle: TDegree,
    _size: number,
    x: number,
    y: number,
    isTouch: boolean,
    object: Object,
  ) {
    // The given size is ignored: the area reaches 18 pixels from the middle, however small the
    // handle is drawn.
    return super.calcCornerCoords(angle, HIT_SIZE, x, y, isTouch, object);
  }

  override render(
    context: CanvasRenderingContext2D,
    left: number,
    top: number,
    style: ControlRenderingStyleOverride | undefined,
    object: Object,
  ): void {
    context.save();
    context.lineWidth = 1;
    context.shadowColor = Colors.transparentBlack30;
    // A canvas doesn't scale blur with its transform, so at a pixel ratio of 2 it has to be 12.
    context.shadowBlur = 6 * object.getCanvasRetinaScaling();
    this.draw(context, left, top, style, object);
    context.restore();
  }

  /**
   * Runs between `save` and `restore` of `render`, so an override may move the origin without
   * undoing it.
   */
  protected draw(...[context, left, top, style, object]: Parameters<Control["render"]>): void {
    super.render(context, left, top, style, object);
  }
}

/** Stands above the object, or inside a tall one whose top is at the edge of the canvas. */
class RotationHandle extends Handle {
  protected override isAllowed(object: FabricObject): boolean {
    return objectCanRotate(object);
  }

  override positionHandler(size: Point, matrix: TMat2D, object: Object): Point {
    const top = new Point(0, -size.y / 2).transform(matrix);
    const bottom = new Point(0, size.y / 2).transform(matrix);
    // The offset is added before the matrix turns the point, so it follows the object's own axis.
    // An upright object 100 high with its middle at y = 200 gets its handle at 123, or at 177 when
    // it goes inside.
    return new Point(0, -size.y / 2 + rotationHandleOffset(object, top, bottom)).transform(matrix);
  }

  protected override draw(...[context, left, top, , object]: Parameters<Control["render"]>): void {
    context.translate(left, top);
    context.beginPath();
    context.arc(0, 0, ROTATE_CONTROL_SIZE / 2 - 1, 0, 2 * Math.PI);
    context.fillStyle = object.cornerColor;
    context.strokeStyle = Colors.border;
    context.fill();
    context.stroke();
    context.shadowColor = Colors.transparent;
    drawTurnArrow(context);
  }
}

/** An arrow that runs counter-clockwise: that is where a tap turns the object. */
function drawTurnArrow(context: CanvasRenderingContext2D): void {
  context.strokeStyle = Colors.black;
  context.lineWidth = 2;
  context.lineCap = context.lineJoin = "round";
  context.beginPath();
  // The arc begins at -135 degrees, about (-4.2, -3.7), which is the corner of the arrow's head.
  context.arc(0, 0.5, 6, -0.75 * Math.PI, 0.9 * Math.PI);
  context.moveTo(-4.2, -8);
  context.lineTo(-4.2, -3.7);
  context.lineTo(0, -3.7);
  context.stroke();
}

/**
 * Negative means outside. An edge also leaves room when the bottom lies beyond it: turned by 180
 * degrees with its top at y = 10, the object has its handle at 37. Upright with top 10 and bottom
 * 300 it lacks room and is longer than 108, so the handle goes inside; with bottom 100 it stays
 * outside.
 */
function rotationHandleOffset(object: Object, top: Point, bottom: Point): number {
  const { canvas } = object;
  if (!canvas) return -ROTATING_POINT_OFFSET;
  const hasRoom =
    (top.y > ROTATING_POINT_OFFSET || bottom.y < 0) &&
    (top.y < canvas.height - ROTATING_POINT_OFFSET || bottom.y > canvas.height) &&
    (top.x > ROTATING_POINT_OFFSET || bottom.x < 0) &&
    (top.x < canvas.width - ROTATING_POINT_OFFSET || bottom.x > canvas.width);
  const isTall = top.distanceFrom(bottom) > 4 * ROTATING_POINT_OFFSET;
  return hasRoom || !isTall ? -ROTATING_POINT_OFFSET : ROTATING_POINT_OFFSET;
}

/** The rotation control is there and stands outside the object. */
export function isRotateControlProtruding(object: FabricObject): boolean {
  // These are the positions of the last `setCoords`, so the answer is only as fresh as they are.
  const { mt, mb } = object.oCoords;
  return object.isControlVisible("mtr") && rotationHandleOffset(object, mt, mb) < 0;
}

const corner = (x: number, y: number): Handle =>
  new Handle({
    x,
    y,
    cursorStyleHandler: controlsUtils.scaleCursorStyleHandler,
    actionHandler: resizing("equally", controlsUtils.scalingEqually),
  });

/**
 * A side may skew instead of scale, depending on a modifier key, so the action's name is asked for
 * at the event.
 */
const side = (x: number, y: number, by: "x" | "y", scale: TransformActionHandler): Handle =>
  new Handle({
    x,
    y,
    cursorStyleHandler: controlsUtils.scaleSkewCursorStyleHandler,
    actionHandler: resizing(by, scale),
    getActionName: controlsUtils.scaleOrSkewActionName,
  });

/** One set for all objects: the library would make nine controls for each. */
export function installControls(): void {
  const controls = {
    ml: side(-0.5, 0, "x", controlsUtils.scalingXOrSkewingY),
    mr: side(0.5, 0, "x", controlsUtils.scalingXOrSkewingY),
    mb: side(0, 0.5, "y", controlsUtils.scalingYOrSkewingX),
    mt: side(0, -0.5, "y", controlsUtils.scalingYOrSkewingX),
    tl: corner(-0.5, -0.5),
    tr: corner(0.5, -0.5),
    bl: corner(-0.5, 0.5),
    br: corner(0.5, 0.5),
    mtr: new RotationHandle({
      x: 0,
      y: -0.5,
      actionName: "rotate",
      actionHandler: rotating,
      cursorStyle: "pointer",
    }),
  };
  // `Textbox` has a `createControls` of its own and must be replaced too. Changing a handle
  // changes it for all objects that share the set.
  InteractiveFabricObject.createControls = Textbox.createControls = () => ({ controls });
  Object.assign(InteractiveFabricObject.ownDefaults, { borderOpacityWhenMoving: 0 });
}

/*
 * Draws a placeholder box with tool icons and a label on a Fabric canvas, and decides what a
 * pointer or a dragged object can do with it. Once added to a canvas, the frame listens for drags
 * there and keeps the dragged object in `_draggedObject`. The highlight is computed from that
 * field on demand, and it affects the cache size, the box shadow and the icon brightness. Drawing
 * goes through a cache canvas, so a change shows only after `dirty` is set and the canvas renders
 * again. Starting a tool is left to whoever handles the event fired on the canvas.
 */
import {
  FabricObject,
  classRegistry,
  type Canvas,
  type FabricObjectProps,
  type StaticCanvas,
  type TCacheCanvasDimensions,
  type TPointerEvent,
  type XY,
} from "fabric";
import { Colors } from "../../design/theme/colors";
import { VideoOrigin } from "../../media";
import { traceCentredBox } from "../objects/draw_box";
import { objectIsMovable } from "../objects/lock_status";
import { isLabel, isResponseFrame, isVideo } from "../objects/object_types";
import { registerCustomProperties } from "../page_format/custom_properties";
import { rotatePointAroundCenter } from "../scene/geometry_utils";
import { FramePresetIdentifiers, type FramePresetIdentifier } from "../styles/style_preset";
import { drawFrameLabel } from "./draw_frame_label";
import { defaultFrameLabel, toolTypeDetails, type ToolType } from "./tool_types";

interface FrameProps {
  toolTypes?: ToolType[];
  /** Absent shows a default label, empty shows none. */
  customInstructions?: string;
  stylePreset?: FramePresetIdentifier;
  /** Absent means the theme's primary colour. */
  shortcutColor?: string;
  guid?: number | null;
}

const MIN_WIDTH = 220;
const MIN_HEIGHT = 70;
const CORNER_RADIUS = 16;
/**
 * Used both as the shadow's blur and as the extra room in the cache, so that the two stay in step.
 */
const HIGHLIGHT_BLUR = 25;
/**
 * Must match the box in which the paths of `toolTypeDetails` are drawn, or the icons get the wrong
 * size.
 */
const ICON_BOX = 64;
const ICON_GAP = 10;

/**
 * A look without `fill` is filled with the frame's own colour, and a `lineWidth` of 0 means no
 * outline.
 */
const boxLooks: Record<FramePresetIdentifier, { fill?: string; dash: number[]; lineWidth: number }> = {
  [FramePresetIdentifiers.PRESET_1]: { fill: "rgba(255, 255, 255, 0.5)", dash: [5, 4.5], lineWidth: 2 },
  [FramePresetIdentifiers.PRESET_2]: { fill: "rgba(255, 255, 255, 0.0)", dash: [], lineWidth: 2 },
  [FramePresetIdentifiers.PRESET_3]: { dash: [], lineWidth: 0 },
};

/**
 * A response frame: shows students where and how to respond. A press on its middle starts the tool, the rest of it is
 * for dragging. What the tool makes takes the frame's place.
 */
export class KivoraShortcut extends FabricObject {
  static override type = "kivoraShortcut";

  static override ownDefaults = {
    width: 480,
    height: 270,
    hoverCursor: "pointer",
    noScaleCache: false,
    kivoraScaleChangesSize: true,
  };

  /**
   * `declare` emits no field. A plain field would be initialised after `super()` and show up as
   * undefined on the instance.
   */
  declare toolTypes?: ToolType[];
  declare customInstructions?: string;
  declare stylePreset?: FramePresetIdentifier;
  declare guid: number;

  _firstRenderCompleted = false;
  _draggedObject: FabricObject | undefined;

  constructor(options: Partial<FabricObjectProps> & FrameProps = {}) {
    super();
    // The defaults are assigned before `setOptions`, so that given options win over them.
    Object.assign(this, KivoraShortcut.ownDefaults, {
      stylePreset: FramePresetIdentifiers.PRESET_1,
      toolTypes: [],
    });
    this.setOptions(options);
    this.setGuid(options.guid);
    this.on("added", ({ target }) => this.#watchDrags(target as StaticCanvas));
    this.on("removed", ({ target }) => this.#stopWatchingDrags(target as StaticCanvas));
  }

  /** Also called for each frame that is loaded: one that was copied with its page has no identity of its own yet. */
  setGuid(guid: number | null | undefined): void {
    // A missing identity keeps the one the frame has. If there is none either, a random whole
    // number from 1 to `MAX_SAFE_INTEGER` is drawn, so a new identity is never 0, which would
    // count as missing here.
    this.guid = guid || (this.guid ?? 1 + Math.floor(Math.random() * Number.MAX_SAFE_INTEGER));
  }

  getUserManipulationMinWidth(): number {
    return MIN_WIDTH;
  }

  getUserManipulationMinHeight(): number {
    return MIN_HEIGHT;
  }

  override needsItsOwnCache(): boolean {
    // With a cache of its own the frame isn't redrawn at each canvas render, which is why the
    // methods that change its looks set `dirty`.
    return true;
  }

  /** The shadow of a highlighted frame reaches beyond it. */
  override _getCacheCanvasDimensions(): TCacheCanvasDimensions {
    const dimensions = super._getCacheCanvasDimensions();
    if (this.#isHighlighted) {
      // The blur can reach out on both sides, so 25 adds 50 to the width and 50 to the height.
      dimensions.width += 2 * HIGHLIGHT_BLUR;
      dimensions.height += 2 * HIGHLIGHT_BLUR;
    }
    return dimensions;
  }

  /** Called while the pointer moves over the frame. */
  onMouseMove(event: Event, isBeingMoved: boolean): void {
    // During a move the cursor stays as it is. Without a canvas the event can't be turned into a
    // scene point.
    if (isBeingMoved || !this.canvas) return;
    const point = (this.canvas as Canvas).getScenePoint(event as TPointerEvent);
    if (this.isPointInClickArea(point)) this.hoverCursor = "pointer";
    else this.hoverCursor = objectIsMovable(this) ? "move" : "default";
  }

  isPointInClickArea(point: XY): boolean {
    const { width, height } = this;
    const center = this.getCenterPoint();
    // Turning the point back by the frame's angle lets the rest compare it with an upright box: at
    // an angle of 30 the point is turned by 330.
    const turned = rotatePointAroundCenter(point, center, 360 - this.angle);
    const x = Math.abs(turned.x - center.x);
    const y = Math.abs(turned.y - center.y);
    // Distances count from the centre, so a frame of 480 by 270 reacts within 160 sideways and 90
    // up or down. A low frame gets more of its height instead: at 480 by 150 the limits are 160
    // and 65. This test comes first, so it also decides for frames that are both low and narrow.
    if (height < 200) return x < width / 3 && y < height / 2 - 10;
    // A narrow frame gets more of its width: at 300 by 240 the limits are 130 sideways and 80 up
    // or down.
    if (width < 320) return y < height / 3 && x < width / 2 - 20;
    return x < width / 3 && y < height / 3;
  }

  /** Starts the frame's tool. When it offers several, `openChooser` lets the student choose. */
  activateFrame(openChooser: (frame: KivoraShortcut) => void): void {
    // A frame without tools goes to the chooser as well, since `toolType` is then undefined.
    const [toolType, ...others] = this.toolTypes ?? [];
    if (toolType && others.length === 0) this.startTool(toolType);
    else openChooser(this);
  }

  /** What the tool makes takes the place of the frame. */
  startTool(toolType: ToolType): void {
    // Pages of others may name tools that don't exist.
    if (Object.hasOwn(toolTypeDetails, toolType)) {
      this.canvas?.fire("kivoraShortcuts:start", { frame: this, toolType });
    }
  }

  /** Without a text the frame says its default words again. */
  updateInstructions(text?: string): void {
    this.customInstructions = text;
    this.#redraw();
  }

  /** Takes over the preset or, when that stays, the colour. */
  updateStylePreset({ preset, color }: { preset?: FramePresetIdentifier; color?: string }): void {
    // Until the frame has been drawn once, changes are ignored. That includes the time in which
    // `_render` returns early because access is "OFF".
    if (!preset || !this._firstRenderCompleted) return;
    // One call changes one thing: with a new preset the given colour is not taken over. An
    // undefined colour brings back the primary one.
    if (preset !== this.stylePreset) this.stylePreset = preset;
    else if (color !== this.shortcutColor) this.shortcutColor = color;
    else return;
    // No render is requested here, so the new look appears the next time the canvas renders.
    this.dirty = true;
  }

  objectCanBeDroppedHere(object: FabricObject | null | undefined): boolean {
    // Nothing dragged means nothing to accept, which is how `#isHighlighted` turns false after a
    // drag. Frames don't take other frames.
    if (!object || isResponseFrame(object)) return false;
    const accepting = acceptingToolTypes(object);
    return (this.toolTypes ?? []).some((toolType) => accepting.includes(toolType));
  }

  override _render(context: CanvasRenderingContext2D): void {
    if (this.canvas?.kivoraShortcutsAccess === "OFF") return;
    this._renderBox(context);
    this._drawShortcutDetails(context);
    this._firstRenderCompleted = true;
  }

  _renderBox(context: CanvasRenderingContext2D): void {
    this.stylePreset ??= FramePresetIdentifiers.PRESET_1;
    // A preset that isn't in the table is drawn like the first one, but its value stays on the
    // frame.
    const { fill, dash, lineWidth } = boxLooks[this.stylePreset] ?? boxLooks[FramePresetIdentifiers.PRESET_1];
    context.save();
    if (this.#isHighlighted) {
      context.shadowColor = Colors.transparentBlack30;
      context.shadowBlur = HIGHLIGHT_BLUR;
    }
    traceCentredBox(context, this.width, this.height, CORNER_RADIUS);
    // Canvas ignores a `lineWidth` of 0 and keeps the previous width, so stroking has to be
    // skipped altogether.
    if (lineWidth) {
      context.lineWidth = lineWidth;
      context.strokeStyle = this.#color;
      context.setLineDash(dash);
      context.stroke();
    }
    context.fillStyle = fill ?? this.#color;
    // Filling after the stroke lays the fill over the inner half of the outline.
    context.fill();
    context.restore();
  }

  _drawShortcutDetails(context: CanvasRenderingContext2D): void {
    if (!this.toolTypes) return;
    context.save();
    // The third preset fills the box with the frame's colour, so details in that colour would
    // vanish on it.
    context.fillStyle = this.stylePreset === FramePresetIdentifiers.PRESET_3 ? Colors.white : this.#color;
    if (this.#isHighlighted) context.filter = "brightness(80%)";
    // The label is drawn first, as the argument, because its result decides how high the icons
    // stand.
    this._drawToolTypeIcons(context, this._drawLabelText(context));
    context.restore();
  }

  /** Tells whether there is a label: the icons make room for it. */
  _drawLabelText(context: CanvasRenderingContext2D): boolean {
    if (this._isSmallUI()) return false;
    // `??` lets an empty text through, and the next line then leaves out the label. With `||` the
    // default words would come back.
    const text = this.customInstructions ?? defaultFrameLabel(this.toolTypes);
    if (!text.trim()) return false;
    drawFrameLabel(context, text, this.width, this.height);
    return true;
  }

  _drawToolTypeIcons(context: CanvasRenderingContext2D, labelDrawn: boolean): void {
    // Names without an entry are dropped before counting, so they leave no gap in the row and the
    // path lookup below can't fail.
    const toolTypes = (this.toolTypes ?? []).filter((toolType) => Object.hasOwn(toolTypeDetails, toolType));
    const count = toolTypes.length;
    // The shorter side counts as at least 378, so icons don't shrink with small frames. At 480 by
    // 270 the first factor is 27: one icon is 54 wide, three are 43.2 each. Six are 27 each and
    // take 212 with their gaps, which still fits into `MIN_WIDTH`.
    const size = (Math.max(Math.min(this.height, this.width), 378) / 14) * (2 - (count - 1) / 5);
    // Centres the row on the origin, the middle of the frame: three icons of 43.2 with two gaps
    // take 149.6, so the row starts at -74.8.
    const left = -(count * size + ICON_GAP * (count - 1)) / 2;
    // With a label the icons end 5 above the middle; otherwise they are centred on it.
    const top = labelDrawn ? -size - 5 : -size / 2;

    const icons = new Path2D();
    toolTypes.forEach((toolType, index) => {
      // The move comes before the scaling, so that it is measured in the frame's units and not in
      // those of the icon's box.
      const place = new DOMMatrix().translate(left + index * (size + ICON_GAP), top).scale(size / ICON_BOX);
      icons.addPath(new Path2D(toolTypeDetails[toolType].svgPath), place);
    });
    context.fill(icons, "evenodd");
  }

  _isSmallUI(): boolean {
    return (this.width || 0) < 320 || (this.height || 0) < 180;
  }

  get #color(): string {
    return this.shortcutColor ?? Colors.primary;
  }

  /** While something is dragged, all frames that would take it say so. */
  get #isHighlighted(): boolean {
    return this.objectCanBeDroppedHere(this._draggedObject);
  }

  #redraw(): void {
    this.dirty = true;
    this.canvas?.requestRenderAll();
  }

  /** When the canvas shows another page its objects go without being removed. */
  override dispose(): void {
    // The listeners sit on the canvas and would keep this frame alive there. They have to go while
    // `canvas` is still set, so before `super.dispose()`.
    if (this.canvas) this.#stopWatchingDrags(this.canvas);
    super.dispose();
  }

  /**
   * An arrow function held in a field is one and the same function for `on` and `off`, and keeps
   * its `this`.
   */
  readonly #startDrag = ({ target }: { target: FabricObject }): void => {
    // "object:moving" fires again and again during a drag; only the first one needs a redraw.
    if (this._draggedObject) return;
    this._draggedObject = target;
    this.#redraw();
  };

  readonly #endDrag = (): void => {
    // "mouse:up" also follows plain clicks, which should cost no redraw.
    if (!this._draggedObject) return;
    this._draggedObject = undefined;
    this.#redraw();
  };

  #watchDrags(canvas: StaticCanvas): void {
    (canvas as Canvas).on("object:moving", this.#startDrag);
    (canvas as Canvas).on("mouse:up", this.#endDrag);
  }

  #stopWatchingDrags(canvas: StaticCanvas): void {
    (canvas as Canvas).off("object:moving", this.#startDrag);
    (canvas as Canvas).off("mouse:up", this.#endDrag);
  }
}

/**
 * The tools whose result the object could be. The tests add up: a screen recording counts for
 * "video", "upload" and "drawAndRecord".
 */
function acceptingToolTypes(object: FabricObject): ToolType[] {
  const toolTypes: ToolType[] = [];
  if (object.type === "image") toolTypes.push("camera", "upload");
  if (isVideo(object)) toolTypes.push("video", "upload");
  if (isVideo(object) && "origin" in object && object.origin === VideoOrigin.SCREEN_RECORDING) {
    toolTypes.push("drawAndRecord");
  }
  if (isLabel(object)) toolTypes.push("text");
  if (object.audioSrc) toolTypes.push("voice");
  return toolTypes;
}

registerCustomProperties(KivoraShortcut, {
  toolTypes: undefined,
  customInstructions: undefined,
  guid: undefined,
});
// Fabric looks up classes by their type when it loads saved objects, and throws for one that isn't
// registered.
classRegistry.setClass(KivoraShortcut);

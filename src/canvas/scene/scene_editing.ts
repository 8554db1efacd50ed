import { Gradient, Pattern, Textbox, util, type FabricObject, type Point, type TBBox, type XY } from "fabric";
import { LatestOnly } from "../../core/utils/latest_only";
import { KivoraShortcut } from "../frames/kivora_shortcut";
import { KivoraVideo } from "../objects/kivora_video";
import { objectIsActionable, objectIsMovable } from "../objects/lock_status";
import { isDrawingLayer, isLabel, isPictureOrVideo } from "../objects/object_types";
import { shapeUtils } from "../objects/shape_utils";
import type { PageSettings } from "../page_format/canvas_scene_data";
import { KivoraQuestionDropZone } from "../questions/question_drop_zone";
import type { StylePreset } from "../styles/style_preset";
import { duplicateInfiniteCloner, getCanUseInfiniteClone, isAlike } from "./infinite_clone";
import {
  doBoxesOverlap,
  doObjectsOverlap,
  isBackgroundImage,
  isObjectFitToCanvas,
  isPointOnObject,
} from "./object_geometry";
import { restoreShortcut } from "./restore_shortcut";
import { rotateObject, type RotationDirection } from "./rotation_utils";
import type { SceneCanvas } from "./scene_canvas";

type BackgroundKind = "color" | "pattern" | "gradient";
export type NudgeDirection = "left" | "right" | "up" | "down";

const NUDGE = 5;

const nudges: Record<NudgeDirection, XY> = {
  left: { x: -1, y: 0 },
  right: { x: 1, y: 0 },
  up: { x: 0, y: -1 },
  down: { x: 0, y: 1 },
};

/** Changes what is on the page. Each change is reported, here or when the canvas tells of it. */
export class SceneEditing {
  readonly #backgrounds = new LatestOnly();

  constructor(private readonly scene: SceneCanvas) {}

  /** To be called after an object was changed: the page is saved and drawn with it. */
  changed(object: FabricObject): void {
    this.scene.canvas.fire("object:modified", { target: object });
    this.scene.canvas.requestRenderAll();
  }

  remove(...objects: FabricObject[]): void {
    this.scene.canvas.remove(...objects);
  }

  // The selected object

  deleteActiveObject(): void {
    const object = this.scene.selection.getActiveObject();
    if (!object || !this.scene.selection.activeObjectIsActionable()) return;
    this.scene.canvas.remove(object);
    if (!this.#putFrameBack(object)) this.scene.canvas.fire("object:modified", { target: object });
    this.scene.canvas.requestRenderAll();
  }

  async nudgeActiveObject(direction: NudgeDirection, distance = NUDGE): Promise<void> {
    const object = this.scene.selection.getActiveObject();
    if (!object) return;
    if (!objectIsMovable(object)) {
      this.scene.canvas.fire("kivoraLock:editBlocked", {
        target: object,
        action: "nudge",
        isSignificant: true,
      });
      return;
    }
    if (this.leavesCopies(object)) {
      const release = this.scene.gate.hold();
      await duplicateInfiniteCloner(object, { x: object.left, y: object.top }).finally(release);
      if (object.canvas !== this.scene.canvas) return;
    }
    const { x, y } = nudges[direction];
    object.set({ left: object.left + x * distance, top: object.top + y * distance });
    object.setCoords();
    this.changed(object);
  }

  leavesCopies(object: FabricObject): boolean {
    return (
      Boolean(object.infiniteClone) &&
      getCanUseInfiniteClone(this.scene.flags.value("canvas-object-infinite-clone"))
    );
  }

  /** One more like it can be taken at any time. */
  canBeHadAgain(object: FabricObject): boolean {
    return this.scene.canvas
      .getObjects()
      .some((source) => this.leavesCopies(source) && isAlike(source, object));
  }

  rotateObject(object: FabricObject, direction?: RotationDirection): void {
    rotateObject(object, this.scene.canvas, () => this.scene.view.recreateImplicitBounds(), direction);
    this.scene.view.fitViewportToBounds();
  }

  /** A locked picture that fills the page can still be turned. */
  get canRotateBackground(): boolean {
    const object = this.scene.selection.activeObject;
    const { zoom } = this.scene.view.viewport.getVirtualDimensions();
    return (
      object !== null &&
      isPictureOrVideo(object) &&
      !objectIsActionable(object) &&
      isObjectFitToCanvas(object, this.scene.inputs.dimensions, zoom)
    );
  }

  /** No press would reach a text beneath a locked picture that fills its sheet, and nobody see it: it stays above. */
  lowestPlaceOf(object: FabricObject): number {
    const objects = this.scene.canvas.getObjects();
    const below = isLabel(object) ? objects.slice(0, objects.indexOf(object)) : [];
    return below.findLastIndex((other) => this.#isLockedSheet(other)) + 1;
  }

  #isLockedSheet(object: FabricObject): boolean {
    if (!isPictureOrVideo(object) || objectIsMovable(object)) return false;
    return isBackgroundImage(object, this.scene.view.viewport.getSheetAt(object.getCenterPoint()));
  }

  restyleLabel(preset: StylePreset): void {
    const label = this.scene.selection.getActiveLabel();
    if (!label) return;
    this.scene.page.tellWords();
    this.#restyle(label, preset, () => this.scene.events.labels.restyle(label, preset.getStyle()));
  }

  restyleShape(preset: StylePreset): void {
    const shape = this.scene.selection.getActiveShape();
    if (shape)
      this.#restyle(shape, preset, () => shapeUtils.applyStylePropsToShape(preset.getStyle(), shape));
  }

  #restyle(object: FabricObject, preset: StylePreset, apply: () => void): void {
    apply();
    this.scene.canvas.requestRenderAll();
    if (!preset.getIsPreviewMode()) this.scene.canvas.fire("object:modified", { target: object });
  }

  // Drawings, videos and response frames

  /** Pictures, shapes and labels stay, and what a teacher has drawn on the worksheet. */
  eraseAll(): void {
    const { canvas } = this.scene;
    canvas.remove(...canvas.getObjects().filter((object) => isDrawingLayer(object) && !object.isOfWorksheet));
    canvas.requestRenderAll();
  }

  /** Returns the frame that comes back in the place of the video. */
  removeVideo(origin: string, videoId?: string): KivoraShortcut | undefined {
    const video = this.scene.canvas
      .getObjects()
      .findLast(
        (object) =>
          object instanceof KivoraVideo &&
          object.origin === origin &&
          (!videoId || object.videoId === videoId),
      );
    if (!video) return undefined;
    this.scene.canvas.remove(video);
    // If it comes back, all that is drawn until then lies above it.
    this.scene.canvas.shouldStartNewDrawingLayer = true;
    const frame = this.#putFrameBack(video);
    // A video made from a frame is otherwise reported by whoever replaces it.
    this.scene.page.onFabricDataChanged();
    this.scene.canvas.requestRenderAll();
    return frame;
  }

  #putFrameBack(object: FabricObject): KivoraShortcut | undefined {
    if (
      !this.scene.flags.isOn("creative-tools-frames-replace-on-delete") ||
      !object.createdFromShortcutToolTypes?.length
    ) {
      return undefined;
    }
    const frame = restoreShortcut(object);
    this.scene.canvas.add(frame);
    return frame;
  }

  get #frames(): KivoraShortcut[] {
    return this.scene.canvas.getObjects().filter((object) => object instanceof KivoraShortcut);
  }

  getShortcutAtPosition(point: XY): KivoraShortcut | undefined {
    return this.#frames.find((frame) => isPointOnObject(frame, point));
  }

  removeShortcut({ guid }: { guid: number }): KivoraShortcut | undefined {
    const frame = this.#frames.find((candidate) => candidate.guid === guid);
    if (frame) this.scene.canvas.remove(frame);
    return frame;
  }

  findVideoShortcut(): KivoraShortcut | undefined {
    return this.#frames.find((frame) => frame.toolTypes?.includes("video"));
  }

  /** Answers a question with the labels that lie on its drop zone. */
  updateDropZones(): void {
    const objects = this.scene.canvas.getObjects();
    const answers = objects.filter((object) => object.responseForQuestionId);
    for (const zone of objects) {
      if (!(zone instanceof KivoraQuestionDropZone)) continue;
      const dropped = answers.filter((answer) => doObjectsOverlap(zone, answer));
      zone.updateResponses(dropped.map((answer) => (answer as Textbox).text));
    }
  }

  // What is on the page

  getNumAudioObjects(): number {
    return this.scene.inputs.fabricData?.objects.filter(({ audioSrc }) => audioSrc).length ?? 0;
  }

  /** Whether something that can be touched reaches into an area at the middle of the bottom, where the pens stand. */
  getCanvasObjectOverlapsBottomSafeArea(width: number, height: number): boolean {
    const { canvas, inputs } = this.scene;
    const left = (canvas.width - width) / 2;
    const top = canvas.height - height + (inputs.dimensions.inset?.y ?? 0);
    return canvas.getObjects().some((object) => {
      if (!object.evented) return false;
      const bounds = util.makeBoundingBoxFromPoints(cornersOnCanvas(object));
      return bounds.left + bounds.width >= left && bounds.left < left + width && bounds.top >= top;
    });
  }

  /** Whether the text that somebody types on a worksheet lies in an area of the canvas. */
  isTypingOnSheet(area: TBBox): boolean {
    const { isWorksheet, selection, timers } = this.scene;
    const label = selection.getActiveLabel();
    // A press has ended it, and a second one would begin the next line there: the menu waits for that, too.
    const isTyped = label?.isEditing || timers.isRunning("menu");
    if (!isWorksheet || !isTyped || !label) return false;
    const line = label.getHeightOfLine(0);
    // What fills a response frame is as high as that, however few its words are.
    const words = Math.min(label.textLines.length * line + 2 * label.minVerticalTextPadding, label.height);
    // An enlarged page moves until the cursor is free, and not all that is around it.
    const share = (words - line / 2) / label.height;
    const [tl, tr, br, bl] = cornersOnCanvas(label);
    const box = util.makeBoundingBoxFromPoints([tl, tr, tr.lerp(br, share), tl.lerp(bl, share)]);
    return doBoxesOverlap(box, area);
  }

  // Settings and background

  updatePageSettings(settings: PageSettings): void {
    this.scene.canvas.kivoraPageSettings = settings;
    this.scene.page.onFabricDataChanged();
  }

  /** The value is a colour, the address of a picture that repeats, or the colours of a gradient. */
  async changeBackground(
    value: string | { color: string; offset: number }[],
    kind: BackgroundKind,
  ): Promise<void> {
    const { canvas, page } = this.scene;
    const { pageNumber } = page;
    const isLatest = this.#backgrounds.start();
    let background: typeof canvas.backgroundColor = value as string;
    if (kind === "pattern") {
      const done = this.scene.page.expectPicture();
      const source = await util.loadImage(value as string, { crossOrigin: "anonymous" }).finally(done);
      background = new Pattern({ source, repeat: "repeat", crossOrigin: "anonymous" });
    } else if (kind === "gradient") {
      const { top, bottom } = this.scene.view.viewport.getVirtualDimensions();
      background = new Gradient({
        type: "linear",
        coords: { x1: 0, y1: top, x2: 0, y2: bottom },
        colorStops: value as { color: string; offset: number }[],
      });
    }
    if (!isLatest() || pageNumber !== this.scene.page.pageNumber) return;
    this.scene.page.tellWords();
    canvas.backgroundColor = background;
    this.scene.page.onFabricDataChanged();
    canvas.requestRenderAll();
  }
}

function cornersOnCanvas(object: FabricObject): Point[] {
  return object.getCoords().map((corner) => corner.transform(object.getViewportTransform()));
}

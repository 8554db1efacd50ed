import { Textbox, type FabricObject } from "fabric";
import { runInAction } from "mobx";
import { ObjectLocking } from "../objects/object_locking";
import { isLabel } from "../objects/object_types";
import type { CanvasSceneData } from "../page_format/canvas_scene_data";
import { buildPage, type BuiltPage, type KnownObjects } from "../page_format/page_builder";
import { PageRecords } from "../page_format/page_records";
import { generateCompositeImageData } from "./composite_image";
import type { SceneCanvas } from "./scene_canvas";
import { swapPage } from "./swap_page";
import { UpdateGate } from "./update_gate";

/** A page rendered for upload. */
export interface SerializedCanvasPage {
  /** A JPEG data URL. */
  canvasData: string;
  objectData: CanvasSceneData;
  width: number;
  height: number;
  /** Canvas pixels per page unit while the whole page is shown. */
  scale: number;
}

interface PageLoad {
  ending: AbortController;
  /** What its page can take over from the one on the canvas. */
  known: KnownObjects | undefined;
}

const REPORT_AFTER_MS = 200;
const THUMBNAIL_AFTER_MS = 500;

/** The live canvas of one page: loads it, reports what changes and renders it. */
export class ScenePage {
  /** What was last loaded or reported; the very same object needs no loading. */
  shownPage: CanvasSceneData | undefined;

  /** Counts the pages shown, so that late work can tell that its page has gone. */
  pageNumber = 0;

  #records!: PageRecords;
  /** What changed since the last report; nothing is said when that may be anything. */
  #changed: Set<FabricObject> | undefined;
  #isReportDue = false;
  /** Closed while a step goes on. */
  readonly #steps = new UpdateGate(() => this.reportIfDue());
  #newestLoad: PageLoad | undefined;
  /** Set until the canvas shows the page that the editor has. */
  #releaseLoad: (() => void) | undefined;
  #picturesToCome = 0;
  #isBusy = false;

  constructor(private readonly scene: SceneCanvas) {}

  open(): void {
    this.#records = new PageRecords(this.scene.canvas);
    this.#openGate();
  }

  close(): void {
    // Whoever still reports a change would replace the page by an empty one.
    this.#closeGate();
    this.#newestLoad?.ending.abort();
    this.#newestLoad = undefined;
    this.shownPage = undefined;
    this.pageNumber++;
  }

  // Loading

  /** Shows the page that was handed in, unless it is there already. */
  async loadPage({ isRetry = false } = {}): Promise<void> {
    const { fabricData } = this.scene.inputs;
    if (!fabricData || (fabricData === this.shownPage && !isRetry)) return;
    const earlier = this.#newestLoad;
    earlier?.ending.abort();
    const isOther = !this.shownPage || isRetry || this.#isChanging;
    // The canvas is still as an earlier load has found it.
    const known = earlier ? earlier.known : isOther ? undefined : this.#records.known;
    this.shownPage = fabricData;
    this.#newestLoad = { ending: new AbortController(), known };
    await this.#deserialize(fabricData, isRetry, this.#newestLoad);
  }

  /** Resolves also when another load took the place of this one, which then has changed nothing. */
  async #deserialize(data: CanvasSceneData, isRetry: boolean, { ending, known }: PageLoad): Promise<void> {
    const { inputs } = this.scene;
    const { signal } = ending;
    this.#startLoad();
    try {
      const building = buildPage(data, {
        signal,
        known,
        onObject(record, isBuilt) {
          if (isBuilt) inputs.onSucceededObjectDeserialization?.(record);
          else inputs.onFailedObjectDeserialization?.(record);
        },
      });
      const takesLong = building instanceof Promise;
      if (takesLong) {
        // Keys would still change what is selected, which may stay on the page.
        this.scene.selection.deselectActiveObjects();
        runInAction(() => this.scene.selection.forget());
        this.#followLoad();
      }
      const page = takesLong ? await building : building;
      if (signal.aborted) return;
      this.#showPage(page, data);
    } catch (error) {
      if (signal.aborted) return;
      // What the canvas shows isn't the page that the editor has: nothing is reported until a load succeeds.
      this.#newestLoad = undefined;
      inputs.onDeserialize?.(error);
      this.#followLoad();
      return;
    }
    this.#newestLoad = undefined;
    inputs.onCompletedDeserialization?.(isRetry);
    this.#openGate();
    inputs.onDeserialize?.(null);
    this.scheduleThumbnail();
    this.#followLoad();
    inputs.onDeserializingAndImageLoadingDone?.();
  }

  #followLoad(): void {
    this.applyDisabled();
    this.#tellBusy();
  }

  /** Something on the page isn't finished or reported, so its objects are no longer what their records say. */
  get #isChanging(): boolean {
    return (
      this.#isHeldBack ||
      this.scene.timers.isRunning("report") ||
      this.scene.timers.isRunning("wheel") ||
      this.scene.view.isTouched ||
      this.scene.selection.activeLabelIsEditing()
    );
  }

  #startLoad(): void {
    // What isn't reported yet belongs to the page that is being left.
    this.scene.timers.cancel("wheel");
    this.scene.timers.cancel("report");
    this.#closeGate();
    this.scene.canvas.cancelStroke();
  }

  #closeGate(): void {
    this.#isReportDue = false;
    this.#releaseLoad ??= this.scene.gate.hold();
  }

  #openGate(): void {
    this.#releaseLoad?.();
    this.#releaseLoad = undefined;
  }

  #showPage(page: BuiltPage, data: CanvasSceneData): void {
    const { canvas } = this.scene;
    swapPage(canvas, page, (newObjects) => {
      canvas.kivoraNumberOfLabels = page.objects.filter(isLabel).length;
      // A new stroke would be cut by what was erased from an old one.
      canvas.shouldStartNewDrawingLayer = true;
      this.scene.view.resize();
      this.scene.view.fitViewportToBounds();
      newObjects.forEach((object) => this.#prepareObject(object));
    });
    this.#records.noteShown(page, data);
    this.#changed = new Set();
    this.pageNumber++;
    runInAction(() => {
      this.scene.selection.forget();
      this.scene.view.touch();
    });
  }

  #prepareObject(object: FabricObject): void {
    if (object instanceof Textbox && object.kivoraGetAllowsMovingWhileEditing()) {
      this.scene.canvas.remove(object);
      return;
    }
    const area = this.scene.view.viewport.getVirtualDimensions();
    ObjectLocking.setLockStatusForObject(object, ObjectLocking.defaultLockStatusForObject(object, area));
    if (isLabel(object)) object.set({ visible: true });
  }

  /** A picture on its way counts as a load: the page can't be left before it is there. Returns what to call then. */
  expectPicture(): () => void {
    this.#picturesToCome++;
    this.#tellBusy();
    return () => {
      this.#picturesToCome--;
      this.#tellBusy();
    };
  }

  #tellBusy(): void {
    const isBusy = this.#newestLoad !== undefined || this.#picturesToCome > 0;
    if (isBusy === this.#isBusy) return;
    this.#isBusy = isBusy;
    this.scene.inputs.setDeserializing?.(isBusy);
  }

  // Reporting changes

  /** The page in its saved form, as it is now. */
  serializeJSONOnly(): CanvasSceneData {
    return this.#records.save();
  }

  /**
   * Tells of a change, of one object if nothing else is different. The editor gets the page once in a while, not at each
   * change.
   */
  onFabricDataChanged(only?: FabricObject): void {
    if (only) this.#changed?.add(only);
    else this.#changed = undefined;
    // What changes during a load is the page that is being left.
    if (this.#releaseLoad || this.scene.timers.isRunning("report")) return;
    this.scene.timers.restart("report", REPORT_AFTER_MS, () => this.#report());
  }

  /** For changes that aren't worth a report of their own: they go with the next. */
  noteQuietChanges(): void {
    this.#changed = undefined;
  }

  /** To be called before the page is left, after label editing was ended: the last change would be lost. */
  flushThrottledChanges(): void {
    this.scene.timers.finish("wheel");
    this.scene.timers.finish("report");
  }

  /**
   * To be called before anything else changes the page while somebody may write. Their text is told when it is finished, and
   * whoever takes back a photo would lose the words from before it.
   */
  tellWords(): void {
    const { selection, events } = this.scene;
    const label = selection.getActiveLabel() as { text: string; _textBeforeEdit?: string } | null;
    const isInPlace = selection.activeLabelIsEditing() && !events.labels.isLifted;
    if (isInPlace && label!.text !== label!._textBeforeEdit) {
      this.onFabricDataChanged();
      // Now its end is a change only if there are more words: else the next Undo would do nothing.
      label!._textBeforeEdit = label!.text;
      this.flushThrottledChanges();
    }
  }

  /** All that changes until the answered function is called is one step back. */
  beginStep(): () => void {
    const release = this.#steps.hold();
    return () => {
      this.flushThrottledChanges();
      release();
    };
  }

  get #isHeldBack(): boolean {
    return this.scene.gate.isClosed || this.#steps.isClosed;
  }

  #report(): void {
    if (this.#isHeldBack) {
      this.#isReportDue = true;
      return;
    }
    this.#isReportDue = false;
    this.shownPage = this.#records.save(this.#changed);
    this.#changed = new Set();
    this.scene.inputs.onFabricDataChanged(this.shownPage);
    this.scheduleThumbnail();
  }

  reportIfDue(): void {
    if (this.#isReportDue) this.#report();
  }

  // Rendering the page

  /** Everything up to now: what is being typed, and changes that weren't reported yet. */
  serialize(): SerializedCanvasPage {
    this.scene.selection.exitEditingModeOnActiveLabel();
    this.flushThrottledChanges();
    this.scene.view.fitViewportToBounds();
    const { cropped, scale } = generateCompositeImageData(this.scene.canvas, this.scene.view.viewport);
    const isReported = this.shownPage && !this.#isReportDue;
    const objectData = isReported ? this.shownPage! : this.serializeJSONOnly();
    return { canvasData: cropped.imageUrl, objectData, width: cropped.width, height: cropped.height, scale };
  }

  /** Who has just opened a page, or presses Undo again and again, doesn't wait for it. */
  scheduleThumbnail(): void {
    this.scene.timers.restart("thumbnail", THUMBNAIL_AFTER_MS, () => {
      const { canvas, inputs } = this.scene;
      const isResizing =
        canvas.width !== inputs.dimensions.width || canvas.height !== inputs.dimensions.height;
      if (!canvas.isCurrentlyDrawing && !this.scene.selection.activeLabelIsEditing() && !isResizing)
        this.#announceThumbnail();
    });
  }

  #announceThumbnail(): void {
    this.scene.view.fitViewportToBounds();
    const detail = generateCompositeImageData(this.scene.canvas, this.scene.view.viewport, true);
    window.dispatchEvent(new CustomEvent("drawing:thumbnail:changed", { detail }));
  }

  /** Also while a page loads: what is drawn on the old one would vanish. */
  applyDisabled(): void {
    const isDisabled = Boolean(this.scene.inputs.isCanvasDisabled) || this.#releaseLoad !== undefined;
    this.scene.canvas.wrapperEl.style.pointerEvents = isDisabled ? "none" : "";
    this.scene.canvas.setCursor(isDisabled ? "default" : "crosshair");
  }
}

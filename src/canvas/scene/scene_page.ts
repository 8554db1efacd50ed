import { Textbox, type FabricObject } from "fabric";
import { runInAction } from "mobx";
import { ObjectLocking } from "../objects/object_locking";
import { isLabel } from "../objects/object_types";
import type { CanvasSceneData } from "../page_format/canvas_scene_data";
import { buildPage, type BuiltPage } from "../page_format/page_builder";
import { PageRecords, type KnownObjects } from "../page_format/page_records";
import { generateCompositeImageData } from "./composite_image";
import { ContextMenuMode } from "./scene_state";
import { SceneView } from "./scene_view";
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

const REPORT_AFTER_MS = 200;
const THUMBNAIL_AFTER_MS = 500;

/** The live canvas of one page: loads it, reports what changes and renders it. */
export class ScenePage extends SceneView {
  /** What was last loaded or reported; the very same object needs no loading. */
  shownPage: CanvasSceneData | undefined;

  readonly gate = new UpdateGate(() => this.#reportIfDue());
  /** Counts the pages shown, so that late work can tell that its page has gone. */
  pageNumber = 0;

  #records!: PageRecords;
  /** What changed since the last report; nothing is said when that may be anything. */
  #changed: Set<FabricObject> | undefined;
  #isReportDue = false;
  #newestLoad: AbortController | undefined;
  #loading: Promise<void> = Promise.resolve();
  /** Set until the canvas shows the page that the editor has. */
  #releaseLoad: (() => void) | undefined;
  #releaseEditor: (() => void) | undefined;
  #picturesToCome = 0;
  #isBusy = false;

  protected override createCanvas(parent: HTMLElement): void {
    super.createCanvas(parent);
    this.#records = new PageRecords(this._canvas);
    this.#openGate();
  }

  protected override removeCanvas(): void {
    this.timers.cancelAll();
    // Whoever still reports a change would replace the page by an empty one.
    this.#closeGate();
    this.#newestLoad?.abort();
    this.#newestLoad = undefined;
    this.shownPage = undefined;
    this.pageNumber++;
    super.removeCanvas();
  }

  // Loading

  /** Shows the page that was handed in, unless it is there already. */
  async loadPage({ isRetry = false } = {}): Promise<void> {
    const { fabricData } = this.inputs;
    if (!fabricData || (fabricData === this.shownPage && !isRetry)) return;
    const isOther = !this.shownPage || isRetry || this.#isChanging;
    const known = isOther ? undefined : this.#records.known;
    this.shownPage = fabricData;
    this.#newestLoad?.abort();
    this.#newestLoad = new AbortController();
    this.#loading = this.#deserialize(fabricData, isRetry, this.#newestLoad.signal, known);
    await this.#loading;
  }

  /** Resolves also when another load took the place of this one, which then has changed nothing. */
  async #deserialize(
    data: CanvasSceneData,
    isRetry: boolean,
    signal: AbortSignal,
    known?: KnownObjects,
  ): Promise<void> {
    const { inputs } = this;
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
      const page = building instanceof Promise ? await building : building;
      if (signal.aborted) return;
      this.#showPage(page, data);
    } catch (error) {
      if (signal.aborted) return;
      // What the canvas shows isn't the page that the editor has: nothing is reported until a load succeeds.
      this.#newestLoad = undefined;
      inputs.onDeserialize?.(error);
      this.#tellBusy();
      return;
    }
    this.#newestLoad = undefined;
    inputs.onCompletedDeserialization?.(isRetry);
    this.#openGate();
    this.applyDisabled();
    inputs.onDeserialize?.(null, () => this.announceThumbnail());
    this.#tellBusy();
    inputs.onDeserializingAndImageLoadingDone?.();
  }

  /** Something on the page isn't finished or reported, so its objects are no longer what their records say. */
  get #isChanging(): boolean {
    return (
      this.gate.isClosed ||
      this.timers.isRunning("report") ||
      this.timers.isRunning("wheel") ||
      this.isTouched ||
      this.activeLabelIsEditing()
    );
  }

  #startLoad(): void {
    // What isn't reported yet belongs to the page that is being left.
    this.timers.cancel("wheel");
    this.timers.cancel("report");
    this.#closeGate();
    this._canvas.cancelStroke();
    this.applyDisabled();
    this.#tellBusy();
  }

  #closeGate(): void {
    this.#isReportDue = false;
    this.#releaseLoad ??= this.gate.hold();
  }

  #openGate(): void {
    this.#releaseLoad?.();
    this.#releaseLoad = undefined;
  }

  #showPage(page: BuiltPage, data: CanvasSceneData): void {
    const { _canvas: canvas } = this;
    swapPage(canvas, page, (newObjects) => {
      canvas.kivoraNumberOfLabels = page.objects.filter(isLabel).length;
      // A new stroke would be cut by what was erased from an old one.
      canvas.shouldStartNewDrawingLayer = true;
      this.resize();
      this.fitViewportToBounds();
      newObjects.forEach((object) => this.#prepareObject(object));
    });
    this.#records.noteShown(page, data);
    this.#changed = new Set();
    this.pageNumber++;
    runInAction(() => {
      this.activeObject = null;
      this.focusedObject = null;
      this.objectContextMenuMode = ContextMenuMode.COLLAPSED;
      this.canvasRevision++;
    });
  }

  #prepareObject(object: FabricObject): void {
    if (object instanceof Textbox && object.kivoraGetAllowsMovingWhileEditing()) {
      this._canvas.remove(object);
      return;
    }
    const area = this._canvasViewportManager.getVirtualDimensions();
    ObjectLocking.setLockStatusForObject(object, ObjectLocking.defaultLockStatusForObject(object, area));
    if (isLabel(object)) object.set({ visible: true });
  }

  /** A picture on its way counts as a load: the page can't be left before it is there. Returns what to call then. */
  protected expectPicture(): () => void {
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
    this.inputs.setDeserializing?.(isBusy);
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
    if (this.#releaseLoad || this.timers.isRunning("report")) return;
    this.timers.restart("report", REPORT_AFTER_MS, () => this.#report());
  }

  /** For changes that aren't worth a report of their own: they go with the next. */
  protected noteQuietChanges(): void {
    this.#changed = undefined;
  }

  /** To be called before the page is left, after label editing was ended: the last change would be lost. */
  flushThrottledChanges(): void {
    this.timers.finish("wheel");
    this.timers.finish("report");
  }

  /** Holds back reports while several changes are made that belong together. */
  setDisableFabricUpdates(isDisabled: boolean): void {
    if (isDisabled) this.#releaseEditor ??= this.gate.hold();
    else {
      this.#releaseEditor?.();
      this.#releaseEditor = undefined;
    }
  }

  #report(): void {
    if (this.gate.isClosed) {
      this.#isReportDue = true;
      return;
    }
    this.#isReportDue = false;
    this.shownPage = this.#records.save(this.#changed);
    this.#changed = new Set();
    this.inputs.onFabricDataChanged(this.shownPage);
    this.scheduleThumbnail();
  }

  #reportIfDue(): void {
    if (this.#isReportDue) this.#report();
  }

  // Rendering the page

  /** Everything up to now: what is being typed, and changes that weren't reported yet. */
  serialize(): SerializedCanvasPage {
    this.exitEditingModeOnActiveLabel();
    this.flushThrottledChanges();
    this.fitViewportToBounds();
    const { cropped, scale } = generateCompositeImageData(this._canvas, this._canvasViewportManager);
    const isReported = this.shownPage && !this.#isReportDue;
    const objectData = isReported ? this.shownPage! : this.serializeJSONOnly();
    return { canvasData: cropped.imageUrl, objectData, width: cropped.width, height: cropped.height, scale };
  }

  async safeSerialize(): Promise<SerializedCanvasPage> {
    while (this.#newestLoad) await this.#loading;
    return this.serialize();
  }

  protected override scheduleThumbnail(): void {
    this.timers.restart("thumbnail", THUMBNAIL_AFTER_MS, () => {
      const { _canvas: canvas, inputs } = this;
      const isResizing =
        canvas.width !== inputs.dimensions.width || canvas.height !== inputs.dimensions.height;
      if (!canvas.isCurrentlyDrawing && !this.activeLabelIsEditing() && !isResizing) this.announceThumbnail();
    });
  }

  announceThumbnail(): void {
    this.fitViewportToBounds();
    const detail = generateCompositeImageData(this._canvas, this._canvasViewportManager, true);
    window.dispatchEvent(new CustomEvent("drawing:thumbnail:changed", { detail }));
  }

  /** Also while a page loads: what is drawn on the old one would vanish. */
  protected applyDisabled(): void {
    const isDisabled = Boolean(this.inputs.isCanvasDisabled) || this.#releaseLoad !== undefined;
    this._canvas.wrapperEl.style.pointerEvents = isDisabled ? "none" : "";
    this._canvas.setCursor(isDisabled ? "default" : "crosshair");
  }
}

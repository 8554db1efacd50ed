import type { Flags } from "../../core/flags/flags";
import { NativeBridge } from "../../core/host/native_bridge";
import { Colors } from "../../design/theme/colors";
import { KivoraVideo } from "../objects/kivora_video";
import { LOCK_STATUS } from "../objects/lock_status";
import type { StylePreset } from "../styles/style_preset";
import { releaseCaches } from "./caching";
import { customizeCanvas } from "./canvas_customizations";
import { KivoraCanvas } from "./kivora_canvas";
import { Pinch } from "./pinch";
import { SceneAdding } from "./scene_adding";
import { SceneEditing } from "./scene_editing";
import { SceneEvents } from "./scene_events";
import type { SceneInputs } from "./scene_inputs";
import { ScenePage } from "./scene_page";
import { SceneSelection } from "./scene_selection";
import { SceneView } from "./scene_view";
import { Timers } from "./timers";
import { UpdateGate } from "./update_gate";

interface RecordingChange {
  newState: { isActive(): boolean; _status: string };
}

const LOCK_MESSAGE_MS = 2000;
const BACK_AFTER_PAN_MS = 500;
const BACK_AFTER_ZOOM_MS = 1;

/** The page on screen, ready to be edited. A component mounts it and hands on its inputs. */
export class SceneCanvas {
  /** The scene graph, from `mount` to `unmount`. */
  canvas!: KivoraCanvas;
  readonly timers = new Timers();
  /**
   * Closed while the canvas changes for reasons that aren't changes of the page, such as a load or a resize. What people
   * do isn't heard then: where they go on working, `page.beginStep` holds back reports alone.
   */
  readonly gate = new UpdateGate(() => this.page.reportIfDue());

  readonly view = new SceneView(this);
  readonly page = new ScenePage(this);
  readonly selection = new SceneSelection(this);
  readonly editing = new SceneEditing(this);
  readonly adding = new SceneAdding(this);
  readonly events = new SceneEvents(this);
  #labelStylePreset: StylePreset | undefined;
  #shapeStylePreset: StylePreset | undefined;
  #mounted: AbortController | undefined;

  constructor(public inputs: SceneInputs) {}

  /** The page is a teacher's template with room for answers, and not one that somebody has added to it. */
  get isWorksheet(): boolean {
    return Boolean(this.inputs.isWorksheet) && !this.canvas.kivoraPageSettings?.isAdded;
  }

  get flags(): Flags {
    return this.inputs.flags;
  }

  /** Tab walks through the objects of the page and their buttons. */
  get hasKeyboard(): boolean {
    return this.flags.isOn("canvas-keyboard-navigation");
  }

  async mount(parent: HTMLElement): Promise<void> {
    const { signal } = (this.#mounted = new AbortController());
    this.canvas = this.#createCanvas();
    parent.append(this.canvas.wrapperEl);
    this.view.open();
    this.page.open();
    // An earlier editor may have gone in the middle of a recording.
    KivoraVideo.disablePlayButtons = Boolean(this.inputs.screenRecordingState?.isActive());
    KivoraVideo.hideAllPlayButtons = false;
    this.inputs.onCanvasInitialized?.(this.canvas);
    this.events.bind();
    this.#listen(signal);
    this.page.applyDisabled();
    this.view.resize();
    this.view.fitViewportToBounds();
    this.view.applyPen();
    await this.page.loadPage();
    if (signal.aborted) return;
    this.inputs.addExternalAssetsToCanvas?.();
    document.dispatchEvent(new CustomEvent("canvasLoaded"));
  }

  unmount(): void {
    document.dispatchEvent(new CustomEvent("canvasUnloaded"));
    this.#mounted?.abort();
    this.timers.cancelAll();
    this.page.close();
    this.view.close();
    this.canvas.wrapperEl.remove();
    releaseCaches(this.canvas);
    void this.canvas.dispose();
  }

  #createCanvas(): KivoraCanvas {
    const { performanceSettings, dimensions, kivoraShortcutsAccess, testID } = this.inputs;
    customizeCanvas(performanceSettings);
    const canvas = new KivoraCanvas({
      width: dimensions.width,
      height: dimensions.height,
      backgroundColor: Colors.white,
      isDrawingMode: true,
      selection: false,
    });
    canvas.kivoraNumberOfLabels = 0;
    canvas.kivoraShortcutsAccess = kivoraShortcutsAccess;
    if (testID) canvas.upperCanvasEl.dataset.testid = testID;
    new Pinch(canvas);
    return canvas;
  }

  /** After each change of the inputs. */
  update(inputs: SceneInputs): void {
    const previous = this.inputs;
    this.inputs = inputs;
    const { dimensions, isCanvasDisabled, labelStylePreset, shapeStylePreset } = inputs;
    const isResized =
      dimensions.width !== previous.dimensions.width || dimensions.height !== previous.dimensions.height;
    if (isResized) this.view.resizeSoon();
    void this.page.loadPage();
    this.view.applyPen(previous.drawingMode);
    if (
      labelStylePreset !== previous.labelStylePreset &&
      !labelStylePreset?.isEqual(this.#labelStylePreset)
    ) {
      this.#labelStylePreset = labelStylePreset;
      if (labelStylePreset) this.editing.restyleLabel(labelStylePreset);
    }
    if (
      shapeStylePreset !== previous.shapeStylePreset &&
      !shapeStylePreset?.isEqual(this.#shapeStylePreset)
    ) {
      this.#shapeStylePreset = shapeStylePreset;
      if (shapeStylePreset) this.editing.restyleShape(shapeStylePreset);
    }
    if (isCanvasDisabled !== previous.isCanvasDisabled) this.page.applyDisabled();
  }

  /** The style of what was just selected comes back as an input, and must not be applied to it. */
  rememberPreset(preset: StylePreset | null, isOfLabel: boolean): void {
    if (preset && isOfLabel) this.#labelStylePreset = preset;
    else if (preset) this.#shapeStylePreset = preset;
  }

  /** The menu has changed the lock of the shown object. */
  onLockStatusChanged(status: string): void {
    if (status === LOCK_STATUS.LOCKED) this.selection.showStatusMessage("Locked", LOCK_MESSAGE_MS);
    else if (status === LOCK_STATUS.UNLOCKED) this.selection.showStatusMessage("Unlocked", LOCK_MESSAGE_MS);
    else this.selection.clearStatusMessage();
    this.inputs.onActiveObjectLockStatusChanged?.();
  }

  #listen(signal: AbortSignal): void {
    const followRecording = (event: Event) => {
      const { newState } = (event as CustomEvent<RecordingChange>).detail;
      KivoraVideo.disablePlayButtons = newState.isActive() || newState._status === "STARTING";
    };
    window.addEventListener("canvas:recordingstate:changed", followRecording, { signal });
    // The browser extension asks whether there is a canvas for its pictures.
    window.addEventListener(
      "message",
      ({ data, source, origin }) => {
        if (data !== "query_canvas_loaded" || source !== window || origin !== location.origin) return;
        document.dispatchEvent(new CustomEvent("canvasLoadedInResponseToQuery"));
      },
      { signal },
    );
    const keyboard = NativeBridge.subscribeToChannel("keyboard", (change: { type: string }) =>
      this.events.labels.onKeyboard(change),
    );
    signal.addEventListener("abort", () => NativeBridge.unsubscribeFromChannel("keyboard", keyboard));
  }

  onZoom(oldZoom: number): void {
    this.hideOverlays();
    this.view.applyPen();
    if (this.view.showsWholePage && oldZoom !== 1) {
      for (const object of this.canvas.getObjects()) this.view.clip(object);
      this.page.noteQuietChanges();
    }
    this.timers.restart("overlays", BACK_AFTER_ZOOM_MS, () => this.showOverlays());
  }

  hideOverlays(): void {
    this.selection.exitEditingModeOnActiveLabel();
    this.selection.hideMenuOf(this.selection.activeObject);
    this.selection.hideButtons();
  }

  /** The wheel and the keys pan without telling when it ends. */
  onPan(event: Event | undefined): void {
    if (event?.type !== "wheel" && event?.type !== "keydown") return;
    this.selection.hideMenuOf(this.selection.activeObject);
    this.selection.hideButtons();
    this.timers.restart("overlays", BACK_AFTER_PAN_MS, () => this.showOverlays());
  }

  showOverlays(): void {
    this.selection.showMenu();
    this.selection.showButtons();
  }
}

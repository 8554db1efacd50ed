import { NativeBridge } from "../../core/host/native_bridge";
import { KivoraVideo } from "../objects/kivora_video";
import { LOCK_STATUS } from "../objects/lock_status";
import type { StylePreset } from "../styles/style_preset";
import type { ViewportPanChange, ViewportZoomChange } from "../viewport/canvas_viewport_manager";
import { SceneAdding } from "./scene_adding";
import { SceneEvents } from "./scene_events";
import type { SceneInputs } from "./scene_inputs";

interface RecordingChange {
  newState: { isActive(): boolean; _status: string };
}

const LOCK_MESSAGE_MS = 2000;
const BACK_AFTER_WHEEL_MS = 500;
const BACK_AFTER_ZOOM_MS = 1;

/** The page on screen, ready to be edited. A component mounts it and hands on its inputs. */
export class SceneCanvas extends SceneAdding {
  readonly events = new SceneEvents(this);
  #labelStylePreset: StylePreset | undefined;
  #shapeStylePreset: StylePreset | undefined;
  #mounted: AbortController | undefined;

  async mount(parent: HTMLElement): Promise<void> {
    const { signal } = (this.#mounted = new AbortController());
    this.createCanvas(parent);
    // An earlier editor may have gone in the middle of a recording.
    KivoraVideo.disablePlayButtons = Boolean(this.inputs.screenRecordingState?.isActive());
    KivoraVideo.hideAllPlayButtons = false;
    this.inputs.onCanvasInitialized?.(this._canvas);
    this.events.bind();
    this.#listen(signal);
    this.applyDisabled();
    this.resize();
    this.fitViewportToBounds();
    this.applyPen();
    await this.loadPage();
    if (signal.aborted) return;
    this.inputs.addExternalAssetsToCanvas?.();
    document.dispatchEvent(new CustomEvent("canvasLoaded"));
  }

  unmount(): void {
    document.dispatchEvent(new CustomEvent("canvasUnloaded"));
    this.#mounted?.abort();
    this.removeCanvas();
  }

  /** After each change of the inputs. */
  update(inputs: SceneInputs): void {
    const previous = this.inputs;
    this.inputs = inputs;
    const { dimensions, isCanvasDisabled, labelStylePreset, shapeStylePreset } = inputs;
    const isResized =
      dimensions.width !== previous.dimensions.width || dimensions.height !== previous.dimensions.height;
    if (isResized) this.resizeSoon();
    void this.loadPage();
    this.applyPen(previous.drawingMode);
    if (
      labelStylePreset !== previous.labelStylePreset &&
      !labelStylePreset?.isEqual(this.#labelStylePreset)
    ) {
      this.#labelStylePreset = labelStylePreset;
      if (labelStylePreset) this.restyleLabel(labelStylePreset);
    }
    if (
      shapeStylePreset !== previous.shapeStylePreset &&
      !shapeStylePreset?.isEqual(this.#shapeStylePreset)
    ) {
      this.#shapeStylePreset = shapeStylePreset;
      if (shapeStylePreset) this.restyleShape(shapeStylePreset);
    }
    if (isCanvasDisabled !== previous.isCanvasDisabled) this.applyDisabled();
  }

  /** The style of what was just selected comes back as an input, and must not be applied to it. */
  rememberPreset(preset: StylePreset | null, isOfLabel: boolean): void {
    if (preset && isOfLabel) this.#labelStylePreset = preset;
    else if (preset) this.#shapeStylePreset = preset;
  }

  /** The menu has changed the lock of the shown object. */
  onLockStatusChanged(status: string): void {
    if (status === LOCK_STATUS.LOCKED) this.showStatusMessage("Locked", LOCK_MESSAGE_MS);
    else if (status === LOCK_STATUS.UNLOCKED) this.showStatusMessage("Unlocked", LOCK_MESSAGE_MS);
    else this.clearStatusMessage();
    this.inputs.onActiveObjectLockStatusChanged?.();
  }

  #listen(signal: AbortSignal): void {
    const listen = <Detail>(name: string, react: (detail: Detail) => void) =>
      window.addEventListener(name, (event) => react((event as CustomEvent<Detail>).detail), { signal });
    listen<ViewportZoomChange>("viewport:zoom:changed", (change) => this.#onZoom(change));
    listen("viewport:pan:start", () => this.#onPanStart());
    listen<ViewportPanChange>("viewport:pan:changed", (change) => this.#onPan(change));
    listen("viewport:pan:end", () => this.#showOverlays());
    listen<RecordingChange>("canvas:recordingstate:changed", ({ newState }) => {
      KivoraVideo.disablePlayButtons = newState.isActive() || newState._status === "STARTING";
    });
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

  #onZoom({ oldZoom, zoom }: ViewportZoomChange): void {
    this.#onPanStart();
    this.applyPen();
    if (zoom === 1 && oldZoom !== 1) {
      for (const object of this._canvas.getObjects()) this._clipObjectToBounds(object);
      this.noteQuietChanges();
    }
    this.timers.restart("overlays", BACK_AFTER_ZOOM_MS, () => this.#showOverlays());
  }

  #onPanStart(): void {
    this.exitEditingModeOnActiveLabel();
    this._hideContextMenuFor(this.activeObject);
    this._hideActionButtons();
  }

  /** The wheel pans without telling when it ends. */
  #onPan({ originatingEvent }: ViewportPanChange): void {
    if (originatingEvent?.type !== "wheel") return;
    this._hideContextMenuFor(this.activeObject);
    this._hideActionButtons();
    this.timers.restart("overlays", BACK_AFTER_WHEEL_MS, () => this.#showOverlays());
  }

  #showOverlays(): void {
    this._showContextMenu();
    this._showActionButtons();
  }
}

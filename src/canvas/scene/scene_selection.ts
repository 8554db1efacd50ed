import { Textbox, type FabricObject } from "fabric";
import { runInAction } from "mobx";
import { objectIsActionable, objectIsMovable } from "../objects/lock_status";
import { isShape } from "../objects/object_types";
import { isObjectSelectable, selectionPadding } from "./object_geometry";
import { ScenePage } from "./scene_page";
import { ContextMenuMode } from "./scene_state";

/** Which object is selected, and which one's menu and buttons are shown. */
export class SceneSelection extends ScenePage {
  /** What is on the page, the lowest first. */
  objects(): FabricObject[] {
    return this._canvas.getObjects();
  }

  select(object: FabricObject): void {
    this._canvas.setActiveObject(object);
    this._canvas.requestRenderAll();
  }

  getActiveObject(): FabricObject | undefined {
    return this._canvas.getActiveObject();
  }

  getActiveLabel(): Textbox | null {
    const object = this.getActiveObject();
    return object instanceof Textbox ? object : null;
  }

  getActiveShape(): FabricObject | null {
    const object = this.getActiveObject();
    return object && isShape(object) ? object : null;
  }

  activeObjectIsActionable(): boolean {
    const object = this.getActiveObject();
    return object !== undefined && objectIsActionable(object) && !this.activeLabelIsEditing();
  }

  activeObjectIsMovable(): boolean {
    const object = this.getActiveObject();
    return object !== undefined && objectIsMovable(object) && !this.activeLabelIsEditing();
  }

  deselectActiveObjects(): void {
    // Each press beside the page asks for it, and nothing needs to be drawn for that.
    if (!this.getActiveObject()) return;
    this.exitEditingModeOnActiveLabel();
    this._canvas.discardActiveObject();
    this._canvas.requestRenderAll();
  }

  setMoveableObjectAsActive(): void {
    this.#selectTopmost((object) => isObjectSelectable(object, { includeLocked: true }));
  }

  selectLastShape(): void {
    if (!this._canvas.isDrawingMode) this.#selectTopmost(isShape);
  }

  /** Response frames are shapes. */
  selectLastShortcut(): void {
    this.selectLastShape();
  }

  #selectTopmost(isWanted: (object: FabricObject) => boolean): void {
    const object = this.objects().findLast(isWanted);
    if (object) this.select(object);
  }

  /** Small objects keep handles that can be caught. */
  applySelectionPadding(): void {
    const object = this.getActiveObject();
    if (!object) return;
    object.padding = selectionPadding(object);
    object.setCoords();
    this._canvas.requestRenderAll();
  }

  // The shown object

  _showContextMenu(): void {
    runInAction(() => {
      this.activeObject = this.getActiveObject() ?? null;
      this.canvasRevision++;
    });
  }

  _hideContextMenuFor(object: FabricObject | null | undefined): void {
    if (!object || object !== this.activeObject) return;
    runInAction(() => {
      this.activeObject = null;
      this.objectContextMenuMode = ContextMenuMode.COLLAPSED;
    });
  }

  changeObjectContextMenuMode(mode: ContextMenuMode, event?: Event): void {
    if (event && this.activeObject instanceof Textbox) refocusLabel(this.activeObject);
    runInAction(() => {
      this.objectContextMenuMode = mode;
      this.startVoiceRecorderOnMount = undefined;
    });
  }

  openObjectAudioEditor(startRecording: boolean): void {
    runInAction(() => {
      this.objectContextMenuMode = ContextMenuMode.AUDIO_OPEN;
      this.startVoiceRecorderOnMount = startRecording;
    });
  }

  _showActionButtons(): void {
    runInAction(() => {
      this.shouldActionButtonsShow = true;
      this.canvasRevision++;
    });
    this.inputs.setInteractingWithCanvas?.(false);
  }

  _hideActionButtons(): void {
    runInAction(() => (this.shouldActionButtonsShow = false));
  }

  exitAudioPlayback(): void {
    this.setPlaybackAudioObject(null);
  }

  setPlaybackAudioObject(object: FabricObject | null): void {
    runInAction(() => (this.playbackAudioObject = object));
  }

  showStatusMessage(text: string, duration: number): void {
    runInAction(() => (this.activeObjectStatusMessage = { text, duration }));
  }

  clearStatusMessage(): void {
    runInAction(() => (this.activeObjectStatusMessage = undefined));
  }
}

/** Some phones open their keyboard only for a field that gains the focus. */
export function refocusLabel({ hiddenTextarea: field }: Textbox): void {
  if (!field) return;
  field.blur();
  setTimeout(() => {
    if (field.isConnected) field.focus({ preventScroll: true });
  });
}

import { Textbox, type FabricObject } from "fabric";
import { observable, observableRef, runInAction } from "mobx";
import type { StatusMessage } from "../../design/kit/fading_status_message";
import { objectIsActionable, objectIsMovable } from "../objects/lock_status";
import { isShape } from "../objects/object_types";
import { isObjectSelectable, isSheetText, selectionPadding } from "./object_geometry";
import { ContextMenuMode } from "./context_menu_mode";
import type { SceneCanvas } from "./scene_canvas";

/** Screen pixels by which a finger misses small words. */
const FINGERTIP = 8;

/** Which object is selected, and which one's menu and buttons are shown. */
export class SceneSelection {
  /** The object whose menu and overlays are shown; none while the selected one is moved, resized or typed into. */
  @observableRef accessor activeObject: FabricObject | null = null;
  @observable accessor objectContextMenuMode: ContextMenuMode = ContextMenuMode.COLLAPSED;
  @observable accessor startVoiceRecorderOnMount: boolean | undefined = undefined;
  @observable accessor shouldActionButtonsShow = true;
  @observableRef accessor playbackAudioObject: FabricObject | null = null;
  @observableRef accessor activeObjectStatusMessage: StatusMessage | undefined = undefined;

  /** The object that the keyboard has reached. */
  @observableRef accessor focusedObject: FabricObject | null = null;
  @observable accessor usingKeyboardNavigation = false;
  @observable accessor accessibilitySettingsChanged = false;

  constructor(private readonly scene: SceneCanvas) {}

  /** What is on the page, the lowest first. */
  objects(): FabricObject[] {
    return this.scene.canvas.getObjects();
  }

  select(object: FabricObject): void {
    this.scene.canvas.setActiveObject(object);
    this.scene.canvas.requestRenderAll();
  }

  /**
   * For what has come onto the page. Whoever writes goes on: their text stays selected, and lies above it. So does whoever
   * speaks, or types an address: recorder and field would go with the selection.
   */
  selectUnlessBusy(object: FabricObject | undefined): void {
    const { AUDIO_OPEN, LINK_INSERT } = ContextMenuMode;
    if (this.activeLabelIsEditing()) this.scene.events.labels.bringToFront();
    else if (this.objectContextMenuMode === AUDIO_OPEN || this.objectContextMenuMode === LINK_INSERT) return;
    else if (object) this.select(object);
    else this.deselectActiveObjects();
  }

  getActiveObject(): FabricObject | undefined {
    return this.scene.canvas.getActiveObject();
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

  activeLabelIsEditing(): boolean {
    const object = this.scene.canvas.getActiveObject();
    return object instanceof Textbox && object.isEditing;
  }

  exitEditingModeOnActiveLabel(): void {
    const object = this.scene.canvas.getActiveObject();
    if (object instanceof Textbox && object.isEditing) object.exitEditing();
  }

  deselectActiveObjects(): void {
    // Each press beside the page asks for it, and nothing needs to be drawn for that.
    if (!this.getActiveObject()) return;
    this.exitEditingModeOnActiveLabel();
    this.scene.canvas.discardActiveObject();
    this.scene.canvas.requestRenderAll();
  }

  setMoveableObjectAsActive(): void {
    this.#selectTopmost((object) => isObjectSelectable(object, { includeLocked: true }));
  }

  /** Or response frame. */
  selectLastShape(): void {
    if (!this.scene.canvas.isDrawingMode) this.#selectTopmost(isShape);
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
    this.scene.canvas.requestRenderAll();
  }

  /** The frame of small words would still catch presses on the next row of a table. */
  releasePadding(deselected: FabricObject[] = []): void {
    for (const object of deselected) {
      if (!isSheetText(object)) continue;
      object.padding = Math.min(object.padding, FINGERTIP);
      object.setCoords();
    }
  }

  // The shown object

  /** For another page. */
  forget(): void {
    this.activeObject = null;
    this.focusedObject = null;
    this.objectContextMenuMode = ContextMenuMode.COLLAPSED;
  }

  showMenu(): void {
    runInAction(() => {
      this.activeObject = this.getActiveObject() ?? null;
      this.scene.view.canvasRevision++;
    });
  }

  hideMenuOf(object: FabricObject | null | undefined): void {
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

  showButtons(): void {
    runInAction(() => {
      this.shouldActionButtonsShow = true;
      this.scene.view.canvasRevision++;
    });
    this.scene.inputs.setInteractingWithCanvas?.(false);
  }

  hideButtons(): void {
    this.shouldActionButtonsShow = false;
  }

  exitAudioPlayback(): void {
    this.setPlaybackAudioObject(null);
  }

  setPlaybackAudioObject(object: FabricObject | null): void {
    this.playbackAudioObject = object;
  }

  showStatusMessage(text: string, duration: number): void {
    this.activeObjectStatusMessage = { text, duration };
  }

  clearStatusMessage(): void {
    this.activeObjectStatusMessage = undefined;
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

import { Textbox, type FabricObject } from "fabric";
import { withScript } from "../../design/dialogs/with_script";
import { toolTypeDetails, type ToolType } from "../frames/tool_types";
import type { KivoraShortcut } from "../frames/kivora_shortcut";
import { canvasLinkUtils } from "../links/canvas_link_utils";
import { isRefused, LINK_STATUS, RELATIVE_LINK_TYPE, type LinkDetails } from "../links/kivora_link";
import { fetchObjectDialogs } from "../object_settings/fetch_object_dialogs";
import type { LockStatus } from "../objects/lock_status";
import { ObjectLocking } from "../objects/object_locking";
import { isResponseFrame } from "../objects/object_types";
import type { SceneCanvas } from "../scene/scene_canvas";
import { refocusLabel } from "../scene/scene_selection";
import { ContextMenuMode } from "../scene/context_menu_mode";
import {
  FramePresetIdentifiers,
  ShapePresetIdentifiers,
  type PresetIdentifier,
  type StylePreset,
} from "../styles/style_preset";
import { ObjectAction } from "./object_action";
import type { ObjectVoice } from "./overlay_inputs";
import { LABEL_STYLE_MENU } from "./style_menus";

/** The mode of the menu afterwards, where it changes. */
type Outcome = ContextMenuMode | undefined;

const { LOCKED, UNLOCKED, ALLOW_MOVE_AND_ROTATE_ONLY } = ObjectLocking.LOCK_STATUS;
const { COLLAPSED, LINK_INSERT, AUDIO_OPEN } = ContextMenuMode;

export type SubmenuMode = Extract<
  ContextMenuMode,
  "order_open" | "style_open" | "tooltype_open" | "lock_open"
>;

/** Rows that open another menu, and the mode that shows it. */
export const SUBMENU_MODES: Partial<Record<string, SubmenuMode>> = {
  [ObjectAction.orderObject]: ContextMenuMode.ORDER_OPEN,
  [ObjectAction.styleObject]: ContextMenuMode.STYLE_OPEN,
  [ObjectAction.setToolTypes]: ContextMenuMode.TOOL_OPEN,
  [ObjectAction.lockObjectMenu]: ContextMenuMode.LOCK_OPEN,
};

const SHAPE_PRESETS: string[] = [
  ...Object.values(ShapePresetIdentifiers),
  ...Object.values(FramePresetIdentifiers),
];

/** Each tells whether the object has another place now. */
const ORDER_CHANGES = {
  bring_to_front: ({ canvas }: SceneCanvas, object: FabricObject) => canvas.bringObjectToFront(object),
  bring_forward: (scene: SceneCanvas, object: FabricObject) => moveBy(1, scene, object),
  send_backward: (scene: SceneCanvas, object: FabricObject) => moveBy(-1, scene, object),
  send_to_back: (scene: SceneCanvas, object: FabricObject) =>
    scene.canvas.moveObjectTo(object, scene.editing.lowestPlaceOf(object)),
};

export type OrderAction = keyof typeof ORDER_CHANGES;

/** Carries out what is chosen in an object's menu, or asked for with the keyboard while the object is selected. */
export class ObjectMenuActions {
  constructor(
    readonly scene: SceneCanvas,
    readonly object: FabricObject,
  ) {}

  _onObjectAction(action: string, event?: { preventDefault(): void }): void {
    const outcome = SUBMENU_MODES[action] ?? this.#carryOut(action);
    if (outcome) this.#setMode(outcome);
    // Whoever writes a label goes on writing, unless there is a field to type into.
    if (outcome !== LINK_INSERT && outcome !== AUDIO_OPEN) refocusTextboxInput(this.object, event);
  }

  #carryOut(action: string): Outcome {
    const { scene, object } = this;
    switch (action) {
      case ObjectAction.delete:
        scene.selection.exitEditingModeOnActiveLabel();
        scene.editing.deleteActiveObject();
        return COLLAPSED;
      case ObjectAction.duplicate:
        this.duplicate();
        return undefined;
      case ObjectAction.editQuestion:
        this.#setMode(COLLAPSED);
        scene.inputs.onEditQuestion?.(object);
        return undefined;
      case ObjectAction.linkObject:
        return LINK_INSERT;
      case ObjectAction.voiceCaption:
        return this.#openRecorder();
      case ObjectAction.showAccessibilitySettings:
        void withScript(fetchObjectDialogs, (dialogs) => dialogs.showAccessibilitySettings(scene, object));
        return COLLAPSED;
      case ObjectAction.addInstructions:
        void withScript(fetchObjectDialogs, (dialogs) =>
          dialogs.showFrameInstructions(scene, object as KivoraShortcut),
        );
        return COLLAPSED;

      case ObjectAction.lockObject:
      case "lock_all":
        this.#setLock(LOCKED);
        return COLLAPSED;
      case "lock_size":
        this.#setLock(ALLOW_MOVE_AND_ROTATE_ONLY);
        return COLLAPSED;
      case ObjectAction.unlockObject:
        this.#setLock(UNLOCKED);
        return COLLAPSED;
      case ObjectAction.infiniteClone:
        object.infiniteClone = true;
        this.#setLock(ALLOW_MOVE_AND_ROTATE_ONLY);
        return COLLAPSED;
      case ObjectAction.disableClone:
        object.infiniteClone = false;
        this.#setLock(UNLOCKED);
        return COLLAPSED;

      default:
        if (action in ORDER_CHANGES) this.changeOrder(action as OrderAction);
        else if (Object.hasOwn(toolTypeDetails, action)) this.#toggleToolType(action as ToolType);
        else this.#restyle(action);
        return undefined;
    }
  }

  #setMode(mode: ContextMenuMode): void {
    // A slow reply must not close the menu of another object.
    if (this.scene.selection.activeObject === this.object)
      this.scene.selection.changeObjectContextMenuMode(mode);
  }

  duplicate(): void {
    const { inputs, canvas } = this.scene;
    inputs.duplicateObject?.(this.object, canvas);
  }

  /** An object that stays in its place adds no step to the history. */
  changeOrder(action: OrderAction): void {
    if (ORDER_CHANGES[action](this.scene, this.object)) this.scene.editing.changed(this.object);
  }

  // Locks

  #setLock(status: LockStatus): void {
    ObjectLocking.setLockStatusForObject(this.object, status);
    this.scene.editing.changed(this.object);
    this.scene.onLockStatusChanged(status);
  }

  toggleLock(): void {
    this.#setLock(this.object.kivoraLockStatus === LOCKED ? UNLOCKED : LOCKED);
  }

  toggleSizeLock(): void {
    const { kivoraLockStatus: status } = this.object;
    if (status !== LOCKED)
      this.#setLock(status === ALLOW_MOVE_AND_ROTATE_ONLY ? UNLOCKED : ALLOW_MOVE_AND_ROTATE_ONLY);
  }

  /** The editor keeps the current style and hands the new one to the canvas. */
  #restyle(action: string): void {
    const { inputs } = this.scene;
    if (SHAPE_PRESETS.includes(action)) {
      const preset = inputs.shapeStylePreset?.withPresetIdentifier(action as PresetIdentifier);
      if (preset) inputs.onShapeStylePresetChange?.(preset);
    } else {
      const preset = inputs.labelStylePreset && restyledLabel(inputs.labelStylePreset, action);
      if (preset) inputs.onLabelStylePresetChange?.(preset);
    }
  }

  /** A response frame keeps at least one. */
  #toggleToolType(toolType: ToolType): void {
    const frame = this.object as KivoraShortcut;
    const toolTypes = frame.toolTypes ?? [];
    const others = toolTypes.filter((other) => other !== toolType);
    const isOffered = others.length < toolTypes.length;
    if (isOffered && !others.length) return;
    frame.set({ toolTypes: isOffered ? others : [...toolTypes, toolType], dirty: true });
    this.scene.editing.changed(frame);
  }

  // Links

  editLink(): void {
    if (this.object.kivoraLockStatus === UNLOCKED) this.#setMode(LINK_INSERT);
  }

  /** To a neighbour of the page, or to a page by its id. Does nothing when that has gone meanwhile. */
  linkToPage(page: string): void {
    if (page === RELATIVE_LINK_TYPE.NEXT_PAGE || page === RELATIVE_LINK_TYPE.PREV_PAGE) {
      canvasLinkUtils.setRelativeLink(this.object, page);
    } else {
      const linkRefId = this.scene.inputs.getLinkRefIdFromPageId?.(page);
      if (!linkRefId) return;
      canvasLinkUtils.setAbsoluteLink(this.object, linkRefId);
    }
    this.#finishLink();
  }

  /** The details tell whether the address may be linked; the editor of the link shows why not. */
  async linkToAddress(address: string): Promise<LinkDetails> {
    const { object, scene } = this;
    const details = await canvasLinkUtils.setExternalLink(object, address, scene.inputs.fetchLinkDetails);
    const isLinked = canvasLinkUtils.getLinkURL(object) === address;
    if (isLinked && !isRefused(details)) this.#finishLink(details.url_status === LINK_STATUS.OK_URL);
    return details;
  }

  #finishLink(hasDetails = true): void {
    this.scene.editing.changed(this.object);
    this.#setMode(COLLAPSED);
    // Beside a label that is being written its link isn't shown.
    this.scene.selection.exitEditingModeOnActiveLabel();
    if (hasDetails) this.scene.inputs.flashLinkDetails?.(this.object);
  }

  unlink(): void {
    canvasLinkUtils.removeLinkFromObject(this.object);
    this.scene.editing.changed(this.object);
  }

  // Voice

  #openRecorder(): ContextMenuMode {
    const { scene, object } = this;
    const isFull =
      scene.editing.getNumAudioObjects() >= Number(scene.flags.value("max-audio-objects-per-page"));
    if (!object.audioSrc && isFull) {
      scene.inputs.showAudioLimitPill?.();
      return COLLAPSED;
    }
    scene.selection.exitAudioPlayback();
    return AUDIO_OPEN;
  }

  async _uploadAudio(voice: ObjectVoice): Promise<void> {
    const { scene, object } = this;
    if (voice.audioUrl === (object.audioSrc ?? undefined)) return;
    if (!voice.audioUrl) {
      object.set({ audioSrc: null, audioSrc_S3id: null });
      scene.editing.changed(object);
      return;
    }
    this.#setMode(COLLAPSED);
    const upload = scene.inputs.uploadAudio?.(voice);
    // A response frame has been replaced by a label by now.
    const isReplaced = isResponseFrame(object) && !object.canvas;
    const target = isReplaced ? scene.selection.getActiveObject() : object;
    const audioSrc = await upload;
    if (!target || !audioSrc) return;
    // The id is that of the earlier recording.
    target.set({ audioSrc, audioSrc_S3id: null });
    scene.editing.changed(target);
  }
}

/** Past a neighbour that can be seen: the rectangle that marks the page's area stands among the objects. */
function moveBy(step: 1 | -1, { canvas, editing }: SceneCanvas, object: FabricObject): boolean {
  const objects = canvas.getObjects();
  let index = objects.indexOf(object) + step;
  if (objects[index]?.kivoraImplicitBounds) index += step;
  const isPlace = objects[index] !== undefined && index >= editing.lowestPlaceOf(object);
  return isPlace && canvas.moveObjectTo(object, index);
}

/** Some phones show their keyboard only for a field that gains the focus. */
export function refocusTextboxInput(object: FabricObject, event?: { preventDefault(): void }): void {
  event?.preventDefault();
  if (object instanceof Textbox) refocusLabel(object);
}

function restyledLabel(preset: StylePreset, action: string): StylePreset | undefined {
  const { fontsLeftColumn = [], fontsRightColumn = [], alignment = [], style } = LABEL_STYLE_MENU;
  const isChosen = (item: { action: string }) => item.action === action;
  const font = [...fontsLeftColumn, ...fontsRightColumn].find(isChosen);
  if (font) return preset.withFont(font.fontFamily);
  const aligned = alignment.find(isChosen);
  if (aligned) return preset.withAlignment(aligned.alignment);
  const pattern = style.find(isChosen)?.pattern;
  return pattern && preset.withPattern(pattern);
}

import { Textbox, type FabricObject } from "fabric";
import { withScript } from "../../design/dialogs/with_script";
import { toolTypeDetails, type ToolType } from "../frames/tool_types";
import type { KivoraShortcut } from "../frames/kivora_shortcut";
import { canvasLinkUtils } from "../links/canvas_link_utils";
import { LINK_STATUS, type LinkDetails, type RelativeLinkType } from "../links/kivora_link";
import { fetchObjectDialogs } from "../object_settings/fetch_object_dialogs";
import type { LockStatus } from "../objects/lock_status";
import { ObjectLocking } from "../objects/object_locking";
import { isResponseFrame } from "../objects/object_types";
import { ROTATION_DIRECTION, type RotationDirection } from "../scene/rotation_utils";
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

/** Rows that open another menu, and the mode that shows it. */
export const SUBMENU_MODES: Record<string, ContextMenuMode> = {
  [ObjectAction.orderObject]: ContextMenuMode.ORDER_OPEN,
  [ObjectAction.styleObject]: ContextMenuMode.STYLE_OPEN,
  [ObjectAction.setToolTypes]: ContextMenuMode.TOOL_OPEN,
  [ObjectAction.lockObjectMenu]: ContextMenuMode.LOCK_OPEN,
};

const SHAPE_PRESETS: string[] = [
  ...Object.values(ShapePresetIdentifiers),
  ...Object.values(FramePresetIdentifiers),
];

/** With these answers the object stays as it was. */
const REFUSED_LINKS: string[] = [
  LINK_STATUS.BAD_WORDS_URL,
  LINK_STATUS.NETWORK_ERROR,
  LINK_STATUS.LINKS_DISABLED_OVERRIDE,
];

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
        this._deleteActiveObject();
        return COLLAPSED;
      case ObjectAction.duplicate:
        this._duplicateObject();
        return undefined;
      case ObjectAction.editQuestion:
        this._editQuestion();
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

      case "bring_to_front":
        this._moveActiveObjectToFront();
        return undefined;
      case "bring_forward":
        this._moveActiveObjectForward();
        return undefined;
      case "send_backward":
        this._moveActiveObjectBackward();
        return undefined;
      case "send_to_back":
        this._moveActiveObjectToBack();
        return undefined;

      case ObjectAction.lockObject:
      case "lock_all":
        this._setActiveObjectLockStatus(LOCKED);
        return COLLAPSED;
      case "lock_size":
        this._setActiveObjectLockStatus(ALLOW_MOVE_AND_ROTATE_ONLY);
        return COLLAPSED;
      case ObjectAction.unlockObject:
        this._setActiveObjectLockStatus(UNLOCKED);
        return COLLAPSED;
      case ObjectAction.infiniteClone:
        object.infiniteClone = true;
        this._setActiveObjectLockStatus(ALLOW_MOVE_AND_ROTATE_ONLY);
        return COLLAPSED;
      case ObjectAction.disableClone:
        object.infiniteClone = false;
        this._setActiveObjectLockStatus(UNLOCKED);
        return COLLAPSED;

      default:
        if (Object.hasOwn(toolTypeDetails, action)) this._updateToolTypes(action as ToolType);
        else this.#restyle(action);
        return undefined;
    }
  }

  #setMode(mode: ContextMenuMode): void {
    // A slow reply must not close the menu of another object.
    if (this.scene.selection.activeObject === this.object)
      this.scene.selection.changeObjectContextMenuMode(mode);
  }

  /** Has the page saved, and what is drawn over it brought up to date. */
  #tellOfChange(object = this.object): void {
    const { canvas } = this.scene;
    canvas.fire("object:modified", { target: object });
    canvas.requestRenderAll();
  }

  _deleteActiveObject(): void {
    this.scene.selection.exitEditingModeOnActiveLabel();
    this.scene.editing.deleteActiveObject();
  }

  _duplicateObject(): void {
    const { inputs, canvas } = this.scene;
    inputs.duplicateObject?.(this.object, canvas);
  }

  _editQuestion(): void {
    this.#setMode(COLLAPSED);
    this.scene.inputs.onEditQuestion?.(this.object);
  }

  // Order

  _moveActiveObjectToFront(): void {
    this.scene.canvas.bringObjectToFront(this.object);
    this.#tellOfChange();
  }

  _moveActiveObjectForward(): void {
    this.#moveBy(1);
  }

  _moveActiveObjectBackward(): void {
    this.#moveBy(-1);
  }

  _moveActiveObjectToBack(): void {
    this.scene.canvas.sendObjectToBack(this.object);
    this.#tellOfChange();
  }

  /** Past a neighbour that can be seen: the rectangle that marks the page's area stands among the objects. */
  #moveBy(step: 1 | -1): void {
    const { canvas } = this.scene;
    const objects = canvas.getObjects();
    let index = objects.indexOf(this.object) + step;
    if (objects[index]?.kivoraImplicitBounds) index += step;
    if (!objects[index]) return;
    canvas.moveObjectTo(this.object, index);
    this.#tellOfChange();
  }

  // Locks

  _setActiveObjectLockStatus(status: LockStatus): void {
    ObjectLocking.setLockStatusForObject(this.object, status);
    this.#tellOfChange();
    this.scene.onLockStatusChanged(status);
  }

  _toggleActiveObjectLockStatus(): void {
    this._setActiveObjectLockStatus(this.object.kivoraLockStatus === LOCKED ? UNLOCKED : LOCKED);
  }

  _toggleActiveObjectLockSize(): void {
    const { kivoraLockStatus: status } = this.object;
    if (!this.scene.flags.isOn("enable-lock-size") || status === LOCKED) return;
    this._setActiveObjectLockStatus(
      status === ALLOW_MOVE_AND_ROTATE_ONLY ? UNLOCKED : ALLOW_MOVE_AND_ROTATE_ONLY,
    );
  }

  // Turning

  _processRotateHotkeys(shortcut: string): void {
    this._rotateObject(shortcut.endsWith("right") ? ROTATION_DIRECTION.CW : ROTATION_DIRECTION.CCW);
  }

  _rotateObject(direction: RotationDirection): void {
    this.scene.editing.rotateObject(this.object, direction);
  }

  // Looks. The editor keeps the current style and hands the new one to the canvas.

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

  /** Adds or removes a tool of a response frame, which keeps at least one. */
  _updateToolTypes(toolType: ToolType): void {
    const frame = this.object as KivoraShortcut;
    const toolTypes = frame.toolTypes ?? [];
    const others = toolTypes.filter((other) => other !== toolType);
    const isOffered = others.length < toolTypes.length;
    if (isOffered && !others.length) return;
    frame.set({ toolTypes: isOffered ? others : [...toolTypes, toolType], dirty: true });
    this.#tellOfChange();
  }

  // Links

  _handleLinkHotkey(): void {
    if (this.object.kivoraLockStatus === UNLOCKED) this.#setMode(LINK_INSERT);
  }

  _addRelativeLink(destination: RelativeLinkType): void {
    canvasLinkUtils.setRelativeLink(this.object, destination);
    this.#finishLink();
  }

  /** Does nothing when the page has gone meanwhile. */
  _addAbsoluteLink(pageId: string): void {
    const linkRefId = this.scene.inputs.getLinkRefIdFromPageId?.(pageId);
    if (!linkRefId) return;
    canvasLinkUtils.setAbsoluteLink(this.object, linkRefId);
    this.#finishLink();
  }

  /** The details tell whether the address may be linked; the editor of the link shows why not. */
  async _addExternalLink(address: string): Promise<LinkDetails> {
    const { object, scene } = this;
    const details = await canvasLinkUtils.setExternalLink(object, address, scene.inputs.fetchLinkDetails);
    const isLinked = canvasLinkUtils.getLinkURL(object) === address;
    if (isLinked && !REFUSED_LINKS.includes(details.url_status)) {
      this.#finishLink(details.url_status === LINK_STATUS.OK_URL);
    }
    return details;
  }

  #finishLink(hasDetails = true): void {
    this.#tellOfChange();
    this.#setMode(COLLAPSED);
    // Beside a label that is being written its link isn't shown.
    this.scene.selection.exitEditingModeOnActiveLabel();
    if (hasDetails) this.scene.inputs.flashLinkDetails?.(this.object);
  }

  _unlinkObject(): void {
    canvasLinkUtils.removeLinkFromObject(this.object);
    this.#tellOfChange();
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
      this.#tellOfChange();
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
    this.#tellOfChange(target);
  }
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

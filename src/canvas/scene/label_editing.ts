import { Textbox, type FabricObject } from "fabric";
import { isIOSWebviewApp } from "../../core/environment/environment";
import type { StyleRecord } from "../styles/style_preset";
import { AnswerGrowth } from "./answer_growth";
import { labelEditingData } from "./label_editing_data";
import { LabelGrowth } from "./label_growth";
import { ZERO_WIDTH_SPACE } from "./labels";
import { isSheetText } from "./object_geometry";
import type { SceneCanvas } from "./scene_canvas";
import { ContextMenuMode } from "./context_menu_mode";

/** What an outside editor answers for an empty text. */
const EMPTY_LABEL = "kivora_emptyLabel";

interface KeyboardChange {
  type: string;
  /** Pixels of the page; 0 when the keyboard closed. */
  keyboardHeight?: number;
}

/** What happens around a label while its text is typed. */
export class LabelEditing {
  /** A label that was lifted above the phone's keyboard, and where it belongs. */
  #lifted: { label: Textbox; top: number; index: number } | undefined;
  #growth: LabelGrowth | undefined;

  constructor(private readonly scene: SceneCanvas) {}

  onEntered(label: Textbox): void {
    const { editTextLabel } = this.scene.inputs;
    this.#growth = this.#growthOf(label);
    if (editTextLabel) void this.#editOutside(label, editTextLabel);
    else this.applyLook(label);
  }

  #growthOf(label: Textbox): LabelGrowth {
    // One that was copied from a worksheet is as wide as its words everywhere.
    const Growth = this.scene.isWorksheet || label.ownScale ? AnswerGrowth : LabelGrowth;
    return new Growth(label, this.scene.view);
  }

  /** A text of a worksheet makes room where it is dragged to, or where a response frame was. */
  onPlaced(object: FabricObject): void {
    if (!isSheetText(object)) return;
    const growth = new AnswerGrowth(object, this.scene.view);
    growth.makeRoomElsewhere();
    // Whoever has written something and deleted it drags an empty text, and goes on writing.
    this.#growth = growth;
    this.scene.selection.applySelectionPadding();
  }

  restyle(label: Textbox, style: StyleRecord): void {
    const isAnswer = (this.scene.isWorksheet || label.ownScale) && style.fontFamily !== label.fontFamily;
    const growth = label.isEditing ? this.#growth : isAnswer && this.#growthOf(label);
    label.set(style);
    // Another font has wider letters.
    if (isAnswer && growth) growth.makeRoom();
  }

  onChanged(label: Textbox): void {
    this.applyLook(label);
    if (label.text === "" && label.kivoraTextboxIsModified) {
      // Without a character the cursor would have no height.
      label.text = label.hiddenTextarea!.value = ZERO_WIDTH_SPACE;
      label.initDimensions();
    }
    if (this.#lifted || this.#growth?.label !== label) return;
    this.#growth.makeRoom();
    this.#growth.showCaret();
  }

  onExited(label: Textbox): void {
    this.#putBack();
    if (label.ownScale) this.scene.selection.applySelectionPadding();
    // A key may have ended it, which shows no buttons by itself.
    this.scene.selection.showButtons();
    const text = label.text.replaceAll(ZERO_WIDTH_SPACE, "");
    if (text) {
      if (text !== label.text) label.set({ text });
      this.scene.selection.showMenu();
    } else if (label.kivoraTextboxIsModified) {
      this.scene.selection.deselectActiveObjects();
    } else {
      label.canvas?.remove(label);
    }
    if (this.scene.hasKeyboard) this.scene.canvas.upperCanvasEl.focus();
  }

  /** A label that is still empty can be moved to its place while its cursor blinks. */
  applyLook(label: Textbox): void {
    const { canvas } = this.scene;
    if (!label.kivoraGetAllowsMovingWhileEditing()) {
      label._setEditingProps();
      this.scene.selection.hideMenuOf(label);
      this.scene.selection.hideButtons();
      return;
    }
    const { _savedProps: saved } = label as unknown as { _savedProps?: Record<string, never> };
    if (!saved) return;
    const { defaultCursor, moveCursor, hoverCursor, borderColor, lockMovementX, lockMovementY } = saved;
    Object.assign(canvas, { defaultCursor, moveCursor });
    Object.assign(label, { hoverCursor, borderColor, lockMovementX, lockMovementY, hasControls: true });
  }

  async #editOutside(
    label: Textbox,
    edit: NonNullable<SceneCanvas["inputs"]["editTextLabel"]>,
  ): Promise<void> {
    const { scene } = this;
    const { canvas, text: oldText } = label;
    const show = (isShown: boolean) =>
      label.set({ visible: isShown, hasControls: isShown, hasBorders: isShown });
    scene.selection.hideMenuOf(label);
    show(false);
    canvas?.requestRenderAll();
    const answer = await edit(labelEditingData(label, scene.inputs.dimensions)).catch(() => oldText);
    const text = answer === EMPTY_LABEL ? "" : answer.replaceAll(ZERO_WIDTH_SPACE, "");
    scene.inputs.finishEditTextLabel?.();
    if (!canvas || label.canvas !== canvas) return;
    if (text || label.kivoraTextboxIsModified) {
      show(true);
      label.set({ text: text || ZERO_WIDTH_SPACE });
      this.#growth?.makeRoom();
      if (text !== oldText) canvas.fire("object:modified", { target: label });
    } else {
      canvas.remove(label);
    }
    canvas.requestRenderAll();
  }

  // The phone's keyboard

  onKeyboard({ type, keyboardHeight = 0 }: KeyboardChange): void {
    if (type !== "keyboardHeightChanged") return;
    const { scene } = this;
    if (keyboardHeight === 0) {
      scene.selection.exitEditingModeOnActiveLabel();
      return;
    }
    const label = scene.selection.getActiveLabel();
    if (!label) return;
    if (scene.selection.objectContextMenuMode === ContextMenuMode.COLLAPSED)
      scene.selection.hideMenuOf(label);
    // It can also have opened for a field beside the canvas.
    if (
      isIOSWebviewApp() &&
      label.isEditing &&
      !this.#lifted &&
      isBelow(label, scene.canvas.height - keyboardHeight)
    ) {
      this.#lift(label);
    }
  }

  #lift(label: Textbox): void {
    const { canvas, view, gate } = this.scene;
    this.#lifted = { label, top: label.top, index: canvas.getObjects().indexOf(label) };
    const { left } = label;
    gate.during(() => {
      view.viewport.positionObjectInViewport(label, "top", true);
      label.set({ left });
      label.setCoords();
      canvas.bringObjectToFront(label);
    });
    label.initDelayedCursor(true);
    canvas.requestRenderAll();
  }

  /** It is saved where it stands: until the keyboard has gone, that isn't its place. */
  get isLifted(): boolean {
    return this.#lifted !== undefined;
  }

  /** The label that is being written. If it was lifted, it stays in front when it goes back. */
  bringToFront(): void {
    const { canvas, selection } = this.scene;
    canvas.bringObjectToFront(selection.getActiveLabel()!);
    if (this.#lifted) this.#lifted.index = canvas.getObjects().length - 1;
  }

  #putBack(): void {
    if (!this.#lifted) return;
    const { label, top, index } = this.#lifted;
    this.#lifted = undefined;
    label.set({ top });
    label.setCoords();
    this.#growth?.makeRoom();
    label.canvas?.moveObjectTo(label, index);
  }
}

function isBelow(object: FabricObject, height: number): boolean {
  return object.getCoords().some((corner) => corner.transform(object.getViewportTransform()).y >= height);
}

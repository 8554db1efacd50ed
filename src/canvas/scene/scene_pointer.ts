import { Textbox, type CanvasEvents, type FabricObject, type Transform, type XY } from "fabric";
import { deviceInfo } from "../../core/environment/device_info";
import { withScript } from "../../design/dialogs/with_script";
import { isElsewhere, isSecondPress, SECOND_PRESS_MS } from "../../design/gestures/second_press";
import { KivoraShortcut } from "../frames/kivora_shortcut";
import { KivoraVideo } from "../objects/kivora_video";
import { fetchObjectDialogs } from "../object_settings/fetch_object_dialogs";
import { objectIsActionable } from "../objects/lock_status";
import { isLabel, isResponseFrame, isVideo } from "../objects/object_types";
import { isQuestionDropZone, isQuestionWidget } from "../questions/question_object_types";
import { isClipGroup } from "./clip_group";
import { getLength } from "./geometry_utils";
import { duplicateInfiniteCloner } from "./infinite_clone";
import { putCursorAtEnd } from "./labels";
import { isClick, isPointOnObject } from "./object_geometry";
import type { SceneCanvas } from "./scene_canvas";
import { refocusLabel } from "./scene_selection";
import { ContextMenuMode } from "./context_menu_mode";

interface Drag extends Transform {
  /** Not its first movement. */
  kivoraIsContinuedMove?: boolean;
  /** The object is cut off at the edge of the page, wherever it is dragged. */
  kivoraHasAbsoluteClipPath?: boolean;
  hasLeftCopy?: boolean;
}

/** Milliseconds: a longer press on the rotation control isn't a tap. */
const TAP_MS = 200;
/** Children tap twice or more when they mean once. */
const SAME_TAP_MS = 500;
const WHEEL_ENDS_AFTER_MS = 500;
const HOVER_EVERY_MS = 100;
/** One notch of a mouse wheel reports a hundred, a trackpad only a few. */
const MOST_WHEEL_DELTA = 10;
const LEFT_BUTTON = 0;
const RIGHT_BUTTON = 2;

/** Presses, drags and the wheel. */
export class ScenePointer {
  #pressedAt = -Infinity;
  /** Only then did one see its handles. */
  #wasSelected = false;
  #lastAnswer: { frame?: KivoraShortcut; pressedAt: number } = { pressedAt: -Infinity };
  /** The label that was typed into when the last press began. */
  #typedLabel: Textbox | null = null;
  /** By the press before the last one. */
  #hasEndedTyping = false;
  /** The last press came from a finger or a pen. */
  #isTap = false;
  /** When a press on its handle has last turned an object. */
  #turnedAt = -Infinity;

  constructor(private readonly scene: SceneCanvas) {}

  onPressStart({ e, target, scenePoint }: CanvasEvents["mouse:down:before"]): void {
    const { scene } = this;
    const { canvas, inputs } = scene;
    canvas._playVideoTarget = canvas._clickShortcutTarget = null;
    const isTyping = scene.selection.activeLabelIsEditing();
    this.#hasEndedTyping = this.#typedLabel !== null && !isTyping;
    this.#typedLabel = isTyping ? scene.selection.getActiveLabel() : null;
    this.#isTap = isTap(e);
    if (!isSecondPress()) canvas._labelOpenedByTaps = null;
    if (this.#hasEndedTyping && isSecondPress()) {
      // It means what lies beside the label, and not the handles that have come there.
      scene.selection.deselectActiveObjects();
      canvas._cacheTransformEventData(e);
      ({ target } = canvas.findTarget(e));
    }
    scene.timers.finish("menu");
    if (inputs.pen.mode !== "select") scene.view.setDrawing(true);
    if (target instanceof Textbox) {
      if (!target.isEditing) target.selectable = true;
    } else if (target instanceof KivoraShortcut && target.isPointInClickArea(scenePoint)) {
      canvas._clickShortcutTarget = target;
    } else if (target instanceof KivoraVideo && target.isPointInPlayButton(scenePoint)) {
      canvas._playVideoTarget = target;
    }
    this.#pressedAt = e.timeStamp;
    this.#wasSelected = target !== undefined && target === scene.selection.getActiveObject();
  }

  onPress({ e, target }: CanvasEvents["mouse:down"]): void {
    const { canvas, selection, timers } = this.scene;
    if (this.#typedLabel?.isEditing === false && this.#typedLabel === selection.getActiveObject()) {
      // Its menu would come under the pointer, and take the end of this press or a second one.
      selection.hideMenuOf(this.#typedLabel);
      timers.restart("menu", SECOND_PRESS_MS, () => {
        if (!selection.activeLabelIsEditing()) selection.showMenu();
      });
    }
    const { button, altKey } = e as MouseEvent;
    const opensMenu = button === RIGHT_BUTTON || (button === LEFT_BUTTON && altKey);
    if (canvas.isDrawingMode || !target || !opensMenu) return;
    e.stopPropagation();
    e.preventDefault();
    canvas.setActiveObject(target);
    this.scene.selection.showMenu();
    this.scene.selection.changeObjectContextMenuMode(ContextMenuMode.OPEN);
  }

  onPressEnd({ e, target, transform, scenePoint }: CanvasEvents["mouse:up:before"]): void {
    const { scene } = this;
    scene.selection.showButtons();
    const isTapOnHandle =
      isTap(e) && transform?.corner && !transform.actionPerformed && !this.#hasJustTurned(e);
    // Those of small words lie on the next line.
    const answer = isTapOnHandle && scene.canvas.findOtherAnswer(transform.target, scenePoint);
    if (transform?.corner === "mtr" && this.#wasSelected) {
      if (transform.actionPerformed || e.timeStamp - this.#pressedAt > TAP_MS) return;
      e.stopPropagation();
      this.#pressedAt = -Infinity;
      this.#turnedAt = e.timeStamp;
      scene.editing.rotateObject(transform.target);
    } else if (answer) {
      scene.selection.select(answer);
    } else if (target && (e as MouseEvent).button !== RIGHT_BUTTON) {
      this.activate(target, e, transform);
    }
  }

  /** Its handles have come elsewhere since then. */
  #hasJustTurned({ timeStamp }: Event): boolean {
    return timeStamp - this.#turnedAt < SAME_TAP_MS;
  }

  /** A click or a key on an object: types into labels, plays videos, starts the tools of response frames. */
  activate(target: FabricObject, event: Event, transform: Transform | null = null): void {
    const { canvas } = this.scene;
    const isByKey = event instanceof KeyboardEvent;
    const isClicked = isClick({ target, transform, zoom: canvas.getZoom() });
    if (target instanceof Textbox) {
      this.#activateLabel(target, event, isClicked, isByKey);
    } else if (target instanceof KivoraVideo) {
      const isOnButton = target === canvas._playVideoTarget && isClicked;
      if (isByKey || isOnButton) this.#playVideo(target, event);
    } else if (target instanceof KivoraShortcut && (isByKey || target === canvas._clickShortcutTarget)) {
      this.#activateFrame(target, event, isClicked, isByKey);
    }
  }

  #activateLabel(label: Textbox, event: Event, isClicked: boolean, isByKey: boolean): void {
    const { canvas, inputs } = this.scene;
    const { selected: wasSelected } = label as unknown as { selected?: boolean };
    // To the library a label that can't be edited is never selected.
    if (((this.#wasSelected && isClicked) || isByKey) && !objectIsActionable(label)) {
      canvas.fire("kivoraLock:editBlocked", { target: label, action: "editText", isSignificant: true });
    }
    if (canvas.isDrawingMode || inputs.editTextLabel || !label.editable) return;
    const canEdit = (isClicked || isByKey) && (wasSelected || label.kivoraGetAllowsMovingWhileEditing());
    if (!canEdit) {
      refocusLabel(label);
    } else if (label.isEditing) {
      label.hiddenTextarea?.focus({ preventScroll: true });
      // Children who have just opened it mean no place between its letters, unless they drag over some.
      const isOpening = label === canvas._labelOpenedByTaps;
      if (isOpening && !isElsewhere(event as PointerEvent)) putCursorAtEnd(label);
    } else {
      this.#typeAtEnd(label);
    }
  }

  #typeAtEnd(label: Textbox): void {
    if (this.#isTap) this.scene.canvas._labelOpenedByTaps = label;
    putCursorAtEnd(label);
    label.enterEditing();
  }

  #playVideo(video: KivoraVideo, event: Event): void {
    const { inputs } = this.scene;
    if (KivoraVideo.disablePlayButtons) {
      inputs.showVideoDisabledPill?.();
      event.stopPropagation();
    } else {
      dropLateClick(this.scene, event);
      this.scene.selection.deselectActiveObjects();
      inputs.enterVideoPlayback?.(video.getPlaybackData());
    }
  }

  #activateFrame(frame: KivoraShortcut, event: Event, isClicked: boolean, isByKey: boolean): void {
    if (KivoraVideo.disablePlayButtons) return;
    const { width, height, toolTypes = [] } = frame;
    const toolType = toolTypes.length === 1 ? toolTypes[0] : "studentChoice";
    const { inputs, canvas } = this.scene;
    if (!isByKey && !isClicked) {
      inputs.trackEvent?.("CreativeTools:draggedShortcutFromClickArea", { toolType, width, height });
      return;
    }
    const { frame: lastFrame, pressedAt } = this.#lastAnswer;
    if (frame === lastFrame && event.timeStamp - pressedAt < SAME_TAP_MS) return;
    this.#lastAnswer = { frame, pressedAt: event.timeStamp };
    inputs.trackEvent?.("CreativeTools:triggeredShortcut", {
      action: isByKey ? "keyboard" : "click",
      toolType,
      width,
      height,
      ...(!isByKey && {
        distanceFromCenter: getLength(canvas.getScenePoint(event as MouseEvent), frame.getCenterPoint()),
      }),
    });
    dropLateClick(this.scene, event);
    frame.activateFrame(
      (asking) => void withScript(fetchObjectDialogs, (dialogs) => dialogs.showStudentChoice(asking)),
    );
  }

  /**
   * On an empty place, or on what can't be typed into, a double click adds a label, also while another is typed. Not where
   * a click starts a tool. On a page of their own, and on a response frame, children who tap twice beside a label mean one.
   */
  onDoubleClick({ e, scenePoint, viewportPoint }: CanvasEvents["mouse:dblclick"]): void {
    const { scene } = this;
    const { canvas, selection } = scene;
    const label = selection.getActiveLabel();
    const isSameTap = this.#isTap && (this.#hasEndedTyping || label !== null);
    if (scene.inputs.drawingMode !== "select" || (isSameTap && !scene.isWorksheet)) return;
    // On a worksheet one press close to the selected answer may mean that, but two mean what lies there.
    const isLeft = label && isBesideLine(label, scenePoint) && !this.#hasJustTurned(e);
    if (isLeft) selection.deselectActiveObjects();
    const target = canvas.findExactly(e);
    // Whoever presses a selected one opens it, but not by its handles.
    const isOnHandle = target === label && this.#wasSelected;
    if (target instanceof Textbox && !target.isEditing && !isOnHandle) {
      selection.select(target);
      // Right beside an answer any text opens. A teacher's word further away may be one to drag.
      const opens = target.editable && (target.ownScale || target !== label);
      // In an open text the library would choose a word by this very click.
      if (opens) queueMicrotask(() => this.#typeAtEnd(target));
    } else if (
      target instanceof KivoraShortcut &&
      !canvas._clickShortcutTarget &&
      target.isPointInClickArea(scenePoint)
    ) {
      canvas._clickShortcutTarget = target;
      this.#activateFrame(target, e, true, false);
    }
    const isTaken =
      (isSameTap && isResponseFrame(target)) ||
      canvas._clickShortcutTarget ||
      isLabel(selection.getActiveObject()) ||
      isVideo(target) ||
      isQuestionDropZone(target) ||
      isQuestionWidget(target);
    if (!isTaken) scene.adding.addLabel(viewportPoint);
  }

  /** Videos and response frames choose their cursor by the place under the pointer. */
  onMove({ e, target }: CanvasEvents["mouse:move"]): void {
    // Whoever goes for the menu finds it there.
    if (isElsewhere(e as PointerEvent)) this.scene.timers.finish("menu");
    if (!target?.onMouseMove) return;
    this.scene.timers.throttle("hover", HOVER_EVERY_MS, () => {
      target.onMouseMove?.(e, Boolean(target.isMoving));
    });
  }

  onDrag({ target, transform }: CanvasEvents["object:moving"]): void {
    const { scene } = this;
    const drag = transform as Drag;
    if (scene.editing.leavesCopies(target) && !drag.hasLeftCopy) {
      const { left, top } = drag.original;
      if (isClick({ target, transform, zoom: scene.canvas.getZoom() })) {
        target.set({ left, top });
        return;
      }
      drag.hasLeftCopy = true;
      const release = scene.gate.hold();
      void duplicateInfiniteCloner(target, { x: left, y: top }).finally(release);
    }
    if (!drag.kivoraIsContinuedMove || drag.kivoraHasAbsoluteClipPath) {
      drag.kivoraIsContinuedMove = true;
      scene.view.unclip(target);
      const clipPath = target.clipPath as FabricObject | undefined;
      drag.kivoraHasAbsoluteClipPath =
        isClipGroup(clipPath) && clipPath.getObjects().some((part) => part.absolutePositioned);
      // The clip stays where the page ends, while the object moves on.
      if (drag.kivoraHasAbsoluteClipPath) target.set({ dirty: true });
    }
  }

  onWheel({ e }: CanvasEvents["mouse:wheel"]): void {
    e.preventDefault();
    const { scene } = this;
    const { deltaX, deltaY, ctrlKey } = e;
    if (ctrlKey) {
      this.#scaleByWheel(e, deltaY);
      return;
    }
    const direction = deviceInfo.isMacDevice ? -1 : 1;
    scene.view.panBy(direction * deltaX, direction * deltaY, e);
  }

  /** Two fingers on a trackpad arrive as a wheel with the control key. */
  #scaleByWheel(event: WheelEvent, deltaY: number): void {
    const { scene } = this;
    const object = scene.selection.getActiveObject();
    const canScale =
      object?.selectable &&
      scene.selection.activeObjectIsActionable() &&
      scene.view.viewport.isObjectInViewport(object);
    if (!object || !canScale) return;
    const delta = Math.min(Math.max(deltaY, -MOST_WHEEL_DELTA), MOST_WHEEL_DELTA);
    const smallest = object.minScaleLimit || 0.01;
    object._scaling = true;
    object.set({
      scaleX: Math.max(smallest, object.scaleX - 0.05 * delta),
      scaleY: Math.max(smallest, object.scaleY - 0.05 * delta),
    });
    object.setCoords();
    scene.canvas.fire("object:scaling", {
      e: event,
      target: object,
    } as unknown as CanvasEvents["object:scaling"]);
    scene.canvas.requestRenderAll();
    scene.timers.restart("wheel", WHEEL_ENDS_AFTER_MS, () => {
      object._scaling = false;
      scene.canvas.fire("object:modified", { target: object });
      scene.selection.showButtons();
    });
  }
}

/** What opens under a finger would also get the click with which browsers end a tap: a player would pause at once. */
function dropLateClick({ canvas }: SceneCanvas, event: Event): void {
  if (!isTap(event)) return;
  canvas.upperCanvasEl.addEventListener("touchend", (touch) => touch.preventDefault(), { once: true });
}

/** The line of a worksheet's answer. One that a host edits isn't seen meanwhile. */
function isBesideLine(label: Textbox, point: XY): boolean {
  return Boolean(label.ownScale) && label.visible && !isPointOnObject(label, point, { beside: true });
}

/** By a finger or a pen. */
function isTap(event: Event): boolean {
  return event instanceof PointerEvent && event.pointerType !== "mouse";
}

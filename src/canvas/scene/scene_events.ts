/*
 * Binds listeners to the fabric canvas and passes what they hear to the pointer, label, selection,
 * view and page parts of the scene, and to the callbacks in its inputs. Most events go through one
 * table of handlers that is skipped while the gate is closed; a few listeners are bound directly
 * and hear their event regardless. A gesture first hides the menu and buttons on each step, and
 * the `object:modified` at its end reports the change and settles whether the menu returns. The
 * canvas must exist before `bind` runs, though not when the class is constructed.
 */
import { Textbox, type CanvasEvents, type FabricObject, type Transform } from "fabric";
import { runInAction } from "mobx";
import { ObjectLocking } from "../objects/object_locking";
import { isDrawingLayer, isLabel, isResponseFrame, isShape } from "../objects/object_types";
import { StylePreset } from "../styles/style_preset";
import { LabelEditing } from "./label_editing";
import { boxAround } from "./object_geometry";
import type { SceneCanvas } from "./scene_canvas";
import { ScenePointer } from "./scene_pointer";
import { ContextMenuMode } from "./context_menu_mode";

/**
 * Ties each handler to the payload of its own event, so a misspelt event name or a wrong parameter
 * fails to compile.
 */
type Handlers = { [Name in keyof CanvasEvents]?: (event: CanvasEvents[Name]) => void };

const NOTICE_MS = 3000;
const { ALLOW_MOVE_AND_ROTATE_ONLY } = ObjectLocking.LOCK_STATUS;

/**
 * Searched from the top, and the first match wins. The scale pattern matches anywhere and in
 * either case, so "scaleX" finds it, while the others need the whole word. An action that matches
 * none gives no notice.
 */
const LOCK_NOTICES: [action: RegExp, text: string][] = [
  [/^(drag|nudge)$/, "Unlock to move"],
  [/scale/i, "Unlock to resize"],
  [/^rotate$/, "Unlock to rotate"],
  [/^editText$/, "Unlock to edit"],
];

/** Turns what happens on the canvas into reported changes of the page, and into what is shown over it. */
export class SceneEvents {
  readonly labels: LabelEditing;
  readonly pointer: ScenePointer;

  constructor(private readonly scene: SceneCanvas) {
    this.labels = new LabelEditing(scene);
    this.pointer = new ScenePointer(scene);
  }

  /** While the gate is closed the canvas changes, but not the page. */
  bind(): void {
    const { canvas, editing, gate, flags, view } = this.scene;
    // Whoever drags it needs it where no tools lie. Keys take it as far as the edge. What somebody has taken from an endless
    // source too often is locked, and off the page they are rid of it.
    canvas.on("object:modified", ({ target, transform }) => {
      // Fabric calls listeners in the order they were bound, so this one corrects the position
      // before the table's handler reports it. An object without a canvas has just been deleted,
      // and there is nothing left to place.
      if (!target.canvas || editing.canBeHadAgain(target)) return;
      view.viewport.keepWithinReach(target, transform && view.freeRoom);
    });
    // The gate is asked when an event arrives, not at binding. Events that come while it is closed
    // are dropped for these handlers, not kept for later.
    for (const [name, handler] of Object.entries(this.#handlers)) {
      canvas.on(name as keyof CanvasEvents, (event) => {
        if (!gate.isClosed) (handler as (event: unknown) => void)(event);
      });
    }
    // A finger may be lifted while the gate is closed, and a drag end before the copy is made that it leaves behind.
    canvas.on("mouse:up:before", () => this.scene.view.setDrawing(false));
    // Takes over from `#onModified` when the gate is closed, so the end of a gesture is still
    // reported, and by just one of the two. A change made by code has no transform and stays
    // unreported here.
    canvas.on("object:modified", ({ transform }) => {
      if (gate.isClosed && transform) this.scene.page.onFabricDataChanged();
    });
    if (!flags.isOn("hide-lock-status-notifications")) {
      canvas.on("kivoraLock:editBlocked", (event) => this.#onEditBlocked(event));
    }
    canvas.on("kivoraShortcuts:start", ({ toolType, frame }) =>
      this.scene.inputs.onStartTool?.(toolType, frame),
    );
  }

  readonly #handlers: Handlers = {
    "mouse:wheel": (event) => this.pointer.onWheel(event),
    "mouse:dblclick": (event) => this.pointer.onDoubleClick(event),
    "mouse:down:before": (event) => this.pointer.onPressStart(event),
    "mouse:down": (event) => {
      // The pointer handles the press first, so it can still read whether the keyboard was in use.
      this.pointer.onPress(event);
      this.scene.selection.usingKeyboardNavigation = false;
    },
    "mouse:move": (event) => this.pointer.onMove(event),
    "mouse:up:before": (event) => this.pointer.onPressEnd(event),

    "selection:created": (event) => {
      this.scene.view.stopDrawing();
      this.#onSelected(event);
    },
    "selection:updated": (event) => {
      // The old objects give up their padding before `#onSelected` applies it to the new
      // selection, and the menu mode is reset before the menu is shown.
      this.scene.selection.releasePadding(event.deselected);
      this.scene.selection.objectContextMenuMode = ContextMenuMode.COLLAPSED;
      this.#onSelected(event);
    },
    "selection:cleared": (event) => {
      this.scene.selection.releasePadding(event.deselected);
      this.scene.inputs.onObjectSelectionChanged?.(event);
      this.scene.selection.hideMenuOf(this.scene.selection.activeObject);
    },

    "object:added": (event) => this.#onAdded(event),
    "object:modified": (event) => this.#onModified(event),
    "object:removed": (event) => this.#onRemoved(event),
    "object:moving": (event) => {
      this.pointer.onDrag(event);
      this.scene.inputs.onObjectMoving?.(event);
      this.#whileChanging(event.target);
    },
    "object:scaling": (event) => {
      if (event.target instanceof Textbox) this.#onLabelScaled(event.target, event.transform);
      this.scene.inputs.onObjectScaling?.(event);
      this.scene.selection.applySelectionPadding();
      this.#whileChanging(event.target);
    },
    "object:skewing": ({ target }) => this.#whileChanging(target),
    "object:rotating": (event) => {
      this.scene.inputs.onObjectRotating?.(event);
      this.#whileChanging(event.target);
    },
    "kivora_eraser:erase": () => this.scene.page.onFabricDataChanged(),

    "text:editing:entered": (event) => {
      this.scene.inputs.onTextEditingEntered?.(event);
      this.labels.onEntered(event.target as unknown as Textbox);
      this.scene.view.textRevision++;
    },
    "text:editing:exited": ({ target }) => this.labels.onExited(target as unknown as Textbox),
    "text:changed": ({ target }) => {
      this.labels.onChanged(target as unknown as Textbox);
      this.scene.view.textRevision++;
      this.scene.inputs.onTyping?.();
    },
    "caret:move": (selection) => {
      const label = this.scene.selection.getActiveLabel();
      if (!label) return;
      // Fabric keeps the last cursor offset in this cache. Without emptying it, the cursor would
      // be drawn at its old place.
      Object.assign(label, selection, { cursorOffsetCache: {} });
      label.renderCursorOrSelection();
    },
  };

  /** Two fingers, or the wheel, bring no transform. */
  #onLabelScaled(label: Textbox, transform?: Transform & { liftedBy?: number }): void {
    // Only the handles in the middle of the left and right sides count. Without a transform this
    // is undefined, so the scale is taken over but the lifting below is skipped.
    const isSide = transform && ["ml", "mr"].includes(transform.corner);
    // Whoever drags a side wants lines of that width, and anybody else other letters.
    if (label.ownScale && isSide) label.ownWidth = label.getScaledWidth();
    else if (label.ownScale)
      label.set({ ownScale: label.scaleX, ownWidth: label.ownWidth && label.getScaledWidth() });
    if (!isSide) return;
    // One that gets narrower gets higher. It moves up before its last lines go behind the pens, and back with the handle.
    label.top += transform.liftedBy ?? 0;
    // The last lift has been undone, so the corners are refreshed to measure the label where it
    // would lie without it. Otherwise each move would add to the lift before.
    label.setCoords();
    const { tl, br } = this.scene.view.roomForText;
    const { top, height } = boxAround([label]);
    const isHigher = label.height > transform.height;
    // Lifts by what hangs below the room, but no further than its top edge. With room from 0 to
    // 600, a box at 500 of height 150 rises by 50; one at 20 of height 700 hangs over by 120 but
    // rises only 20. One that fits gives a negative number, hence 0.
    transform.liftedBy = isHigher ? Math.max(0, Math.min(top + height - br.y, top - tl.y)) : 0;
    label.top -= transform.liftedBy;
    label.setCoords();
  }

  #onSelected(event: object): void {
    const { scene } = this;
    const object = scene.selection.getActiveObject();
    const preset =
      object && (isLabel(object) || isShape(object)) ? StylePreset.fromFabricObject(object) : null;
    // Must come before the callback below: the style may return through `update`, which compares
    // it with the remembered one to avoid applying it again.
    scene.rememberPreset(preset, isLabel(object));
    scene.selection.applySelectionPadding();
    scene.selection.showMenu();
    if (scene.hasKeyboard) scene.selection.focusedObject = object ?? null;
    scene.inputs.onObjectSelectionChanged?.(event, preset);
  }

  #onAdded(event: CanvasEvents["object:added"]): void {
    const { scene } = this;
    const target = event.target as FabricObject;
    // A drawing layer is told of by the strokes in it.
    if (isDrawingLayer(target)) return;
    scene.inputs.onObjectModified?.(event);
    if (isLabel(target)) this.#countLabels(1);
    const page = scene.view.viewport.getVirtualDimensions();
    ObjectLocking.setLockStatusForObject(target, ObjectLocking.defaultLockStatusForObject(target, page));
    scene.view.clip(target);
    scene.view.touch();
    // A stroke changes its drawing layer.
    scene.page.onFabricDataChanged(target.group);
  }

  #onModified(event: CanvasEvents["object:modified"]): void {
    const { scene } = this;
    const target = event.target as FabricObject;
    if (isLabel(target)) (target as Textbox).kivoraTextboxIsModified = true;
    if (target.canvas) scene.view.clip(target);
    // A truthy answer from the callback means the page isn't told here; with no callback, it is.
    if (!scene.inputs.onObjectModified?.(event)) scene.page.onFabricDataChanged();
    if (event.transform?.action === "drag") this.labels.onPlaced(target);
    scene.editing.updateDropZones();
    const label = scene.selection.getActiveLabel();
    // The menu stays away while somebody types, but an empty label still gets it.
    if (label?.isEditing && label.text !== "") scene.selection.hideMenuOf(scene.selection.activeObject);
    else scene.selection.showMenu();
  }

  #onRemoved(event: CanvasEvents["object:removed"]): void {
    const { scene } = this;
    const target = event.target as FabricObject;
    scene.inputs.onObjectModified?.(event);
    if (isLabel(target)) this.#countLabels(-1);
    // Whoever replaces these reports it.
    if (!isResponseFrame(target) && !target.createdFromShortcutToolTypes?.length)
      scene.page.onFabricDataChanged();
    scene.selection.hideMenuOf(target);
    // The focused object is written inside a MobX action, and only cleared if it is the one that
    // went.
    runInAction(() => {
      if (scene.selection.focusedObject === target) scene.selection.focusedObject = null;
    });
    scene.view.touch();
    // Fabric has already taken the object off its list, so a removed answer no longer counts for
    // its zone.
    scene.editing.updateDropZones();
  }

  #countLabels(change: 1 | -1): void {
    const { canvas } = this.scene;
    canvas.kivoraNumberOfLabels = (canvas.kivoraNumberOfLabels ?? 0) + change;
  }

  /**
   * Runs on every step of a move, scale, skew or rotation, so it has to bear being repeated.
   */
  #whileChanging(target: FabricObject): void {
    this.scene.selection.hideButtons();
    this.scene.inputs.setInteractingWithCanvas?.(true);
    this.scene.selection.hideMenuOf(target);
  }

  /** Never in the place of a message that is still shown. */
  #onEditBlocked({ target, action, isSignificant }: CanvasEvents["kivoraLock:editBlocked"]): void {
    const { scene } = this;
    const isMoveOnly = target.kivoraLockStatus === ALLOW_MOVE_AND_ROTATE_ONLY;
    const text = LOCK_NOTICES.find(([actions]) => actions.test(action))?.[1];
    // A nudge of a locked object shows "Unlock to move", unless its lock still allows moving and
    // rotating.
    if (isMoveOnly || !isSignificant || !text || scene.selection.activeObjectStatusMessage) return;
    scene.selection.showStatusMessage(text, NOTICE_MS);
  }
}

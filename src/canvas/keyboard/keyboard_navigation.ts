import { Textbox, type FabricObject } from "fabric";
import { runInAction } from "mobx";
import { compareInReadingOrder } from "../../core/shared/reading_order";
import type { ActionButtonRefs } from "../object_buttons/button_group";
import { getFabricObjectIsAccessible } from "../object_settings/accessibility_rules";
import type { SceneCanvas } from "../scene/scene_canvas";
import styles from "./keyboard.module.css";

/** An object of the page, or one of the buttons that belong to it. */
type FocusEntry = FabricObject | HTMLElement;

const HINT = "Press Tab to navigate canvas";

/** Walks with Tab through the objects of a page and their buttons, though the browser sees only one canvas. */
export class KeyboardNavigation {
  readonly menuButton: { current: HTMLElement | null } = { current: null };
  readonly actionButtons: { current: ActionButtonRefs } = { current: new WeakMap() };
  /** Of questions, the options. */
  readonly options: { current: ActionButtonRefs } = { current: new WeakMap() };

  constructor(private readonly scene: SceneCanvas) {}

  /** Lets the keyboard reach the canvas, and tells screen readers what it is. */
  prepareCanvas(): void {
    const { lowerCanvasEl, upperCanvasEl } = this.scene.canvas;
    lowerCanvasEl.setAttribute("role", "none");
    upperCanvasEl.setAttribute("role", "figure");
    upperCanvasEl.tabIndex = 0;
    upperCanvasEl.dataset.labelKeepFocused = "true";
    upperCanvasEl.classList.add(styles.canvas);
    this.#setHint(HINT);
  }

  get isOnCanvas(): boolean {
    return document.activeElement === this.scene.canvas.upperCanvasEl;
  }

  /** Past the last entry Tab leaves the canvas. */
  focusNext(event: KeyboardEvent): void {
    this.#step(event, 1);
  }

  focusPrevious(event: KeyboardEvent): void {
    this.#step(event, -1);
  }

  #step(event: KeyboardEvent, by: 1 | -1): void {
    const entries = this._getSortedFocusableObjects();
    const current = this.isOnCanvas
      ? this.scene.selection.focusedObject
      : (document.activeElement as HTMLElement);
    const index = current ? entries.indexOf(current) : -1;
    if (index >= 0) this.#focus(entries[index + by], event);
    else this.#focus(this.isOnCanvas ? entries.at(by === 1 ? 0 : -1) : undefined, event);
  }

  #focus(entry: FocusEntry | undefined, event: KeyboardEvent): void {
    const { scene } = this;
    const { upperCanvasEl } = scene.canvas;
    const isButton = entry instanceof HTMLElement;
    runInAction(() => {
      scene.selection.usingKeyboardNavigation = true;
      scene.selection.focusedObject = entry && !isButton ? entry : null;
    });
    this.#setHint(entry ? "" : HINT);
    if (!entry) return;
    (isButton ? entry : upperCanvasEl).focus({ preventScroll: true });
    event.preventDefault();
  }

  #setHint(hint: string): void {
    this.scene.canvas.upperCanvasEl.setAttribute("aria-label", hint);
  }

  /** In reading order, each object followed by its menu button, its options and the buttons beside it. */
  _getSortedFocusableObjects(): FocusEntry[] {
    const { canvas, selection } = this.scene;
    const { activeObject } = selection;
    return canvas
      .getObjects()
      .filter((object) => object.selectable && object.evented && getFabricObjectIsAccessible(object))
      .map((object) => ({ object, bounds: object.getBoundingRect() }))
      .sort((a, b) => compareInReadingOrder(a.bounds, b.bounds))
      .flatMap(({ object }) => {
        const { current: menuButton } = this.menuButton;
        return [
          object,
          ...(object === activeObject && menuButton ? [menuButton] : []),
          ...(this.options.current.get(object) ?? []),
          ...(this.actionButtons.current.get(object) ?? []),
        ];
      });
  }

  /** The first time an object is selected, the second time it does what a click on it would do. */
  activate(event: KeyboardEvent): void {
    const { scene } = this;
    const { canvas, selection } = scene;
    const { focusedObject } = selection;
    // Elsewhere these keys press buttons.
    const isElsewhere = !this.isOnCanvas && document.activeElement !== document.body;
    if (!focusedObject || isElsewhere) return;
    event.preventDefault();
    scene.inputs.onRequestSelectionMode?.();
    if (focusedObject instanceof Textbox) Object.assign(focusedObject, { selected: true });
    if (canvas.getActiveObject() === focusedObject) {
      scene.events.pointer.activate(focusedObject, event);
    } else {
      canvas.setActiveObject(focusedObject);
      canvas.requestRenderAll();
    }
  }
}

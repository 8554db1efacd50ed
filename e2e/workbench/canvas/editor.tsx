/*
 * Keeps a `DrawingState` and a set of inputs, and renders the real canvas from both. A change on
 * the canvas comes back through `onFabricDataChanged`, is pushed onto the state and rendered
 * again, so the state always decides what is shown. Steps that replace the page wait until the
 * canvas reports `onDeserialize`. Callbacks are noted in `calls`, where a test can read them.
 */
import * as fabric from "fabric";
import { Fragment, StrictMode, type ComponentType, type ReactNode } from "react";
import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import { KivoraShortcut } from "../../../src/canvas/frames/kivora_shortcut";
import { SHAPES } from "../../../src/canvas/objects/shapes";
import { shapeUtils } from "../../../src/canvas/objects/shape_utils";
import { ObjectLocking } from "../../../src/canvas/objects/object_locking";
import type { CanvasSceneData } from "../../../src/canvas/page_format/canvas_scene_data";
import { DrawingState } from "../../../src/canvas/pages/drawing_state";
import { KivoraQuestionDropZone } from "../../../src/canvas/questions/question_drop_zone";
import { KivoraSceneCanvas } from "../../../src/canvas/scene/kivora_scene_canvas";
import type { SceneCanvas } from "../../../src/canvas/scene/scene_canvas";
import type { SceneInputs } from "../../../src/canvas/scene/scene_inputs";
import { FlagSnapshot } from "../../../src/core/flags/flags";
import { StylePreset } from "../../../src/canvas/styles/style_preset";

/** The smallest editor: pages with their history around the real canvas, steered by a test. */
class Editor {
  readonly #root = createRoot(document.getElementById("root")!);
  readonly #waiting: (() => void)[] = [];
  scene!: SceneCanvas;
  state = DrawingState.empty();
  /** What surrounds the canvas in the real editor. */
  Frame: ComponentType<{ children: ReactNode }> = Fragment;
  readonly pictures: Record<string, Uint8ClampedArray> = {};
  /** What the canvas told, by the names of its inputs. */
  readonly calls: [name: string, ...values: unknown[]][] = [];

  inputs: SceneInputs = {
    drawingMode: "draw",
    pen: { mode: "default", color: "#cc3344", size: 10 },
    dimensions: { width: 800, height: 600 },
    labelStylePreset: new StylePreset("labelPreset2", "#0044cc"),
    shapeStylePreset: new StylePreset("shapePreset3", "#0044cc"),
    kivoraShortcutsAccess: "ON",
    testID: ":drawing-canvas",
    flags: new FlagSnapshot({
      "canvas-object-infinite-clone": "ON",
      "creative-tools-frames-replace-on-delete": true,
    }),
    // Noted without its data, which a test can read from `page` instead.
    onFabricDataChanged: (data) => {
      this.calls.push(["onFabricDataChanged"]);
      this.state = this.state.pushFabricData(data);
      this.render();
    },
    onDeserialize: (error) => {
      this.calls.push(["onDeserialize", error]);
      // `splice(0)` empties the list as it hands it over, so each waiting step resolves once. A
      // failed load resolves them too, and its error stands in `calls`.
      for (const resolve of this.#waiting.splice(0)) resolve();
    },
    ...this.#recorded("setDeserializing", "onFailedObjectDeserialization", "addExternalAssetsToCanvas"),
    ...this.#recorded("enterVideoPlayback", "showVideoDisabledPill", "onStartTool", "trackEvent"),
  };

  /** What the next test finds. */
  inputsAtFirst = this.inputs;

  /**
   * Unmounts the canvas, so nothing of the old one carries over. The calls are cleared after that,
   * which drops those made while closing and keeps those of the new start.
   */
  async beginAnew(): Promise<void> {
    this.close();
    this.state = DrawingState.empty();
    this.inputs = this.inputsAtFirst;
    this.calls.length = 0;
    await this.#show();
  }

  /**
   * Makes one callback for each name, which notes its name and values and returns nothing. `calls`
   * then holds entries such as `["onStartTool", ...values]`.
   */
  #recorded(...names: (keyof SceneInputs)[]): Partial<SceneInputs> {
    return Object.fromEntries(
      names.map((name) => [name, (...values: unknown[]) => void this.calls.push([name, ...values])]),
    );
  }

  render(): void {
    const page = { ...this.inputs, fabricData: this.state.currentFabricData() };
    const { width, height } = page.dimensions;
    // Renders at once instead of later, so `scene` is set when `render` returns and the test can
    // go on with it.
    flushSync(() =>
      this.#root.render(
        <StrictMode>
          <this.Frame>
            <KivoraSceneCanvas
              {...page}
              style={{ width, height }}
              ref={(scene) => {
                // React calls the ref with null when the canvas goes away. The last scene is kept
                // then.
                if (scene) this.scene = scene;
              }}
            />
          </this.Frame>
        </StrictMode>,
      ),
    );
  }

  close(): void {
    flushSync(() => this.#root.render(null));
  }

  /**
   * Merges only the top level: a new `pen` replaces the whole pen, so it needs its mode, color and
   * size.
   */
  set(inputs: Partial<SceneInputs>): void {
    this.inputs = { ...this.inputs, ...inputs };
    this.render();
  }

  /** Puts the whole post aside for one page. */
  async open(page: CanvasSceneData): Promise<void> {
    this.state = DrawingState.fromSingleFabricData(page);
    await this.#show();
  }

  /**
   * Ends the typing in a label and flushes held-back changes first, so that they can reach `state`
   * before `next` builds on it. In another order, the last edit could be missing from the new
   * state.
   */
  async change(next: (state: DrawingState) => DrawingState): Promise<void> {
    this.scene.selection.exitEditingModeOnActiveLabel();
    this.scene.page.flushThrottledChanges();
    this.state = next(this.state);
    await this.#show();
  }

  /** Resolves when the canvas shows the newest page. */
  async #show(): Promise<void> {
    // The wait is registered before rendering, because the canvas might report during the render
    // itself, and that report would then be missed.
    const shown = new Promise<void>((resolve) => this.#waiting.push(resolve));
    this.render();
    await shown;
  }

  get page(): CanvasSceneData {
    return this.state.currentFabricData();
  }
}

const workbench = {
  editor: new Editor(),
  fabric,
  SHAPES,
  StylePreset,
  shapeUtils,
  ObjectLocking,
  KivoraShortcut,
  KivoraQuestionDropZone,
};
export type EditorWorkbench = typeof workbench;
// `beginAnew` is wrapped so that it keeps its editor when called as a plain global.
Object.assign(window, workbench, { beginAnew: () => workbench.editor.beginAnew() });
workbench.editor.render();

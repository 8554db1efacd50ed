import type { Flags } from "../../core/flags/flags";
import type { KivoraShortcut } from "../frames/kivora_shortcut";
import type { ToolType } from "../frames/tool_types";
import type { OverlayInputs } from "../object_menu/overlay_inputs";
import type { VideoPlaybackData } from "../objects/kivora_video";
import type { CanvasSceneData, SavedObject } from "../page_format/canvas_scene_data";
import type { PenMode } from "../pens/pen_definitions";
import type { StylePreset } from "../styles/style_preset";
import type { PerformanceSettings } from "./caching";
import type { KivoraCanvas } from "./kivora_canvas";
import type { LabelEditingData } from "./label_editing_data";
import type { Area, Size } from "./object_geometry";

interface Pen {
  mode: PenMode;
  color: string;
  /** Screen pixels. */
  size: number | null;
  alpha?: number;
}

interface SceneDimensions extends Size {
  margin?: number;
  /** Where the canvas begins in the editor's area, when the page has a fixed shape. */
  inset?: { x: number; y: number };
}

/** What the editor gives the page's canvas, and wants to hear of it. */
export interface SceneInputs extends OverlayInputs {
  fabricData?: CanvasSceneData;
  /** Each change of the page, at most five times a second. To hand it back as `fabricData` loads nothing. */
  onFabricDataChanged(data: CanvasSceneData): void;

  drawingMode: "select" | "draw";
  pen: Pen;
  dimensions: SceneDimensions;
  /** What the tools take beside the canvas. */
  toolsWidth?: number;
  /** The part of the canvas that no control covers. */
  freeCanvasDimensions?: Area;
  /** It lies over the upper left corner. */
  isMapShown?: boolean;
  isCanvasDisabled?: boolean;
  /** The page is a teacher's template, with room on it for answers. */
  isWorksheet?: boolean;
  labelStylePreset?: StylePreset;
  shapeStylePreset?: StylePreset;
  kivoraShortcutsAccess: "ON" | "VIEW_ONLY" | "OFF";
  performanceSettings?: PerformanceSettings;
  flags: Flags;
  testID?: string;

  onCanvasInitialized?(canvas: KivoraCanvas): void;
  setDeserializing?(isLoading: boolean): void;
  onDeserialize?(error: unknown): void;
  onCompletedDeserialization?(isRetry: boolean): void;
  onSucceededObjectDeserialization?(record: SavedObject): void;
  onFailedObjectDeserialization?(record: SavedObject): void;
  onDeserializingAndImageLoadingDone?(): void;
  /** After the first page was loaded. */
  addExternalAssetsToCanvas?(): void;

  /** The style is that of the selected label or shape. */
  onObjectSelectionChanged?(event: object, preset?: StylePreset | null): void;
  /** A true result tells that the change was already reported. */
  onObjectModified?(event: object): unknown;
  onObjectMoving?(event: object): void;
  onObjectScaling?(event: object): void;
  onObjectRotating?(event: object): void;
  onActiveObjectLockStatusChanged?(): void;
  setInteractingWithCanvas?(isInteracting: boolean): void;
  onRequestSelectionMode?(): void;

  enterVideoPlayback?(video: VideoPlaybackData): void;
  showVideoDisabledPill?(): void;

  /** Types the text of a label outside of the canvas, and gives it back. */
  editTextLabel?(label: LabelEditingData): Promise<string>;
  finishEditTextLabel?(): void;
  onTextEditingEntered?(event: object): void;
  /** Words have changed that become part of the page only when somebody has finished them. */
  onTyping?(): void;

  /** A tool of a response frame was chosen: what it makes takes the place of the frame. */
  onStartTool?(toolType: ToolType, frame: KivoraShortcut): void;
  trackEvent?(name: string, properties?: Record<string, unknown>): void;
}

import type { BaseBrush, TBBox } from "fabric";
import type { KivoraShortcut } from "../frames/kivora_shortcut";
import type { ToolType } from "../frames/tool_types";
import type { KivoraLink } from "../links/kivora_link";
import type { PageSettings } from "./canvas_scene_data";
import type { KivoraGroupType } from "./group_types";

// What Kivora's objects carry beyond the library's own properties. An absent one has its default.
declare module "fabric" {
  interface FabricObject {
    // Saved with every object.
    erasable?: boolean;
    kivoraLockStatus?: string;
    kivoraLink?: KivoraLink | null;
    audioSrc?: string | null;
    audioSrc_S3id?: string | null;
    kivoraAltText?: string | null;
    kivoraIsAccessible?: boolean;
    kivoraInstructions?: string;
    /** An endless source: taking from it leaves it in place and moves a copy. */
    infiniteClone?: boolean;
    responseForQuestionId?: string | null;
    /** The invisible rectangle that marks the area of the page. */
    kivoraImplicitBounds?: boolean;
    lockUniScaling?: boolean;

    // Saved with some.
    maintainFillColor?: boolean;
    kivoraGroupType?: KivoraGroupType;
    /** The teacher has drawn it on the template that somebody answers here. */
    isOfWorksheet?: boolean;
    kivoraIsComplexShape?: boolean;
    kivoraShapeId?: string | null;
    createdFromShortcutToolTypes?: string[];
    /** What a response frame hands on to the object that replaces it, so that the frame can come back as it was. */
    stylePreset?: unknown;
    shortcutColor?: string;
    originalWidth?: number;
    originalHeight?: number;
    src_S3id?: string | null;
    originalSource?: string | null;
    siteURL?: string | null;
    questionId?: string | null;
    labelForQuestionId?: string | null;

    // Not saved.
    /** Its page clips were taken out while it is dragged. */
    kivoraIsUnclipped?: boolean;
    /** A resize changes the width and height, not the scale. */
    kivoraScaleChangesSize?: boolean;
    getUserManipulationMinWidth?(): number;
    getUserManipulationMaxWidth?(): number;
    getUserManipulationMinHeight?(): number;
    getUserManipulationMaxHeight?(): number;
    /** Called while the pointer moves over the object; `isBeingMoved` tells a drag from a hover. */
    onMouseMove?(event: Event, isBeingMoved: boolean): void;

    /** The bounding box in page coordinates, without what the clip path cuts off. */
    getClippedBoundingRect(): TBBox;
  }

  interface Textbox {
    minHeight: number;
    initialExtraHorizontalTextPadding: number;
    minHorizontalTextPadding: number;
    minVerticalTextPadding: number;
    textboxBorderRadius: number | null;
    textboxBorderColor: string | null;
    textboxBorderWidth: number | null;
    /** Once changed, a label stays even when it is empty. */
    kivoraTextboxIsModified?: boolean;
    /** The response frame that it replaces. Without words the page is saved with that. */
    replacedFrame?: KivoraShortcut;
    /** Of what somebody has written on a worksheet: its letters may be smaller than that to spare what stands there. */
    ownScale?: number;
    /** That it is wide at least, in units of the page: a response frame has given it that, or whoever has dragged its side. */
    ownWidth?: number;
    kivoraGetAllowsMovingWhileEditing(): boolean;
  }

  interface StaticCanvas {
    kivoraPageSettings?: PageSettings;
    kivoraNumberOfLabels?: number;
    isDrawingThumbnail?: boolean;
    /** Whether response frames are shown, and can be changed. */
    kivoraShortcutsAccess?: "ON" | "VIEW_ONLY" | "OFF";
  }

  interface Canvas {
    /** Text is typed outside of the canvas. */
    implementsCustomTextEditing?: boolean;
    /** The next stroke doesn't join those that are there. */
    shouldStartNewDrawingLayer?: boolean;
    /** The video whose play button was pressed, and the response frame whose middle was. No stroke starts there. */
    _playVideoTarget?: FabricObject | null;
    _clickShortcutTarget?: FabricObject | null;
    /** The label that the quick taps at hand have opened. */
    _labelOpenedByTaps?: Textbox | null;
  }

  interface CanvasEvents {
    "caret:move": { selectionStart: number; selectionEnd: number };
    /** Somebody tried to change what is locked. */
    "kivoraLock:editBlocked": { target: FabricObject; action: string; isSignificant: boolean };
    /** A brush has drawn on the top layer. */
    "kivoraBrush:render": { target: BaseBrush };
    "kivora_eraser:erase": undefined;
    /** Somebody answers in a response frame. */
    "kivoraShortcuts:start": { frame: KivoraShortcut; toolType: ToolType };
  }
}

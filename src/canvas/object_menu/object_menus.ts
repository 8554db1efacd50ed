/*
 * Works out which menus an object gets from its kind, its lock and clone state, the feature flags,
 * the screen recording and whether a template is being written. The main menu starts as a fixed
 * sequence of candidate rows; those that don't apply are dropped, and the rest are then marked as
 * pressable or not. The menus beside it depend only on the kind of object and the flags. Nothing
 * is stored or changed here, so the menus have to be built again once the object or a flag
 * changes.
 */
import type { FabricObject } from "fabric";
import type { Flags } from "../../core/flags/flags";
import type { TestID } from "../../design/layout/test_id";
import type { ToolType } from "../frames/tool_types";
import { getCanEditVideoCaptions } from "../object_settings/accessibility_rules";
import { objectIsActionable } from "../objects/lock_status";
import { ObjectLocking } from "../objects/object_locking";
import { isLabel, isResponseFrame, isShape, isVideo } from "../objects/object_types";
import { isQuestionDropZone, isQuestionWidget } from "../questions/question_object_types";
import { getCanEditInfiniteClone, getCanUseInfiniteClone } from "../scene/infinite_clone";
import { getLockMenuItems, getOrderMenuItems, OBJECT_MENU_ITEMS, type ContextMenuItem } from "./menu_items";
import { FRAME_STYLE_MENU, LABEL_STYLE_MENU, SHAPE_STYLE_MENU, type StyleMenu } from "./style_menus";

/** A way in which a response frame can be answered. */
export interface ToolTypeItem {
  /**
   * The tool type doubles as the action: ObjectMenuActions finds it among the keys of
   * toolTypeDetails and toggles it on the frame.
   */
  action: ToolType;
  testId: TestID;
  text: string;
  accessibilityLabel: string;
}

/**
 * The side menus are filled in whether or not the main menu has a row that can be pressed to open
 * them; a locked object still gets its order menu.
 */
export interface ObjectMenus {
  main_menu: ContextMenuItem[];
  order_menu: ContextMenuItem[];
  /** Empty unless sizes can be locked too. */
  lock_menu: ContextMenuItem[];
  /** Absent where the look can't be chosen. */
  style_menu?: StyleMenu;
  /** Only of response frames. */
  tools_menu?: ToolTypeItem[];
}

/** The state of the editor's screen recording. */
export interface ScreenRecordingState {
  /** It records, or rests between. */
  isActive(): boolean;
  isOff(): boolean;
}

const toolTypeItem = (action: ToolType, testId: TestID, text: string): ToolTypeItem => ({
  action,
  testId,
  text,
  accessibilityLabel: text,
});

const TOOL_TYPE_ITEMS = [
  toolTypeItem("camera", ":set_photo", "Photo"),
  toolTypeItem("video", ":set_video", "Video"),
  toolTypeItem("voice", ":set_voice", "Voice"),
  toolTypeItem("drawAndRecord", ":set_record", "Record"),
  toolTypeItem("text", ":set_text", "Label"),
  toolTypeItem("upload", ":set_upload", "Upload"),
];

function buildMainMenu(
  object: FabricObject,
  flags: Flags,
  screenRecordingState: ScreenRecordingState | undefined,
  isTemplateFlow: boolean,
): ContextMenuItem[] {
  const items = OBJECT_MENU_ITEMS;
  const isFrame = isResponseFrame(object);
  const isCard = isQuestionWidget(object);
  const isDropZone = isQuestionDropZone(object);
  const isQuestion = isCard || isDropZone;
  const isActionable = objectIsActionable(object);
  const cloneFlag = flags.value("canvas-object-infinite-clone");
  const canUseClones = getCanUseInfiniteClone(cloneFlag);
  // The same flag fills lock_menu in buildObjectMenus, so this row and that menu have to change
  // together.
  const lock = flags.isOn("enable-lock-size") ? items.lockObjectWithLockSize : items.lockObject;

  // Cards and drop zones each have a flag of their own, and either needs the template flow as
  // well.
  const canEditQuestion =
    isTemplateFlow &&
    ((isCard && flags.value("enable-quiz-canvas-widget") === "ON") ||
      (isDropZone && flags.value("enable-quiz-drag-and-drop") === "ON"));
  // An object that is a source already is left out, so this row and Disable Clone can't appear
  // together.
  const canBecomeSource =
    getCanEditInfiniteClone(cloneFlag, isTemplateFlow) &&
    !(isVideo(object) || isFrame || isQuestion || object.infiniteClone);
  // The first flag gives the row to objects of every kind, the second only to videos.
  const hasAccessibilitySettings =
    flags.isOn("canvas-custom-alt-text") ||
    (isVideo(object) && getCanEditVideoCaptions(flags.value("video-captions-mode")));

  // The order here is the order on the screen. A condition that fails leaves false, or undefined
  // where infiniteClone was never set, and the filter drops both.
  const rows = [
    (isLabel(object) || (isShape(object) && !isCard)) && items.style,
    items.order,
    ObjectLocking.isObjectLockable(object) && (isActionable ? lock : items.unlockObject),
    !isFrame && items.linkObject,
    isFrame && items.tools,
    isFrame && items.instructions,
    items.voiceCaption,
    (isTemplateFlow || !isQuestion) && items.duplicate,
    canEditQuestion && items.editQuestion,
    canBecomeSource && items.infiniteClone,
    object.infiniteClone && isTemplateFlow && canUseClones && items.disableClone,
    hasAccessibilitySettings && items.accessibilitySettings,
    items.delete,
  ].filter((item) => item !== false && item !== undefined);

  // The clone rule comes before the lock rule, because a source is normally locked too and would
  // otherwise offer Unlock. Items are compared by identity, so this needs the original objects
  // from OBJECT_MENU_ITEMS and not copies.
  const isDisabled = (item: ContextMenuItem): boolean => {
    if (object.infiniteClone && canUseClones) return item !== items.disableClone;
    if (isActionable) return item === items.voiceCaption && Boolean(screenRecordingState?.isActive());
    return item !== items.unlockObject;
  };
  // Each row is copied, because the items are shared by the menus of all objects and the disabled
  // mark belongs to this one.
  return rows.map((item) => ({ ...item, isDisabled: isDisabled(item) }));
}

/**
 * The first match wins: labels and response frames are asked about before shapes.
 */
function styleMenuOf(object: FabricObject): StyleMenu | undefined {
  if (isLabel(object)) return LABEL_STYLE_MENU;
  if (isResponseFrame(object)) return FRAME_STYLE_MENU;
  return isShape(object) ? SHAPE_STYLE_MENU : undefined;
}

/** The menus for an object, by its kind. */
export function buildObjectMenus(
  object: FabricObject,
  flags: Flags,
  screenRecordingState: ScreenRecordingState | undefined,
  /** A teacher writes an activity. */
  isTemplateFlow: boolean,
): ObjectMenus {
  return {
    main_menu: buildMainMenu(object, flags, screenRecordingState, isTemplateFlow),
    order_menu: getOrderMenuItems(flags),
    lock_menu: flags.isOn("enable-lock-size") ? getLockMenuItems() : [],
    style_menu: styleMenuOf(object),
    tools_menu: isResponseFrame(object) ? TOOL_TYPE_ITEMS : undefined,
  };
}

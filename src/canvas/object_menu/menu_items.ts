/*
 * Describes the rows of the object menus as plain data, with no handlers. A row is tied to its
 * effect only by its action string, so whoever receives the chosen action must know the same
 * strings. The main rows are a fixed table to pick from, while the rows of the order and lock
 * submenus come from functions that return a list ready to show.
 */
import type { Flags } from "../../core/flags/flags";
import type { TestID } from "../../design/layout/test_id";
import { ImageAssets } from "../../design/pictures/image_assets";
import { ObjectAction } from "./object_action";

/** A row of a menu on the canvas. */
export interface ContextMenuItem {
  /** What the row asks for when it is chosen. */
  action: string;
  /**
   * Not unique among the rows: those that replace one another, such as Lock and Unlock, share one.
   */
  testId: TestID;
  text: string;
  /** Where it says more than the text. */
  accessibilityLabel?: string;
  iconSrc: string;
  isDanger?: boolean;
  /** Another menu opens beside the row. */
  hasSubMenu?: boolean;
  isDisabled?: boolean;
  /** Recorded each time the row is pressed. */
  instrument?: string;
  eventProperties?: Record<string, unknown>;
}

const { Icons } = ImageAssets;

/**
 * The keys name variants and the actions tell them apart. The two Lock rows look alike, but
 * lockObject asks for the lock itself, while lockObjectWithLockSize asks for a submenu. Using
 * satisfies checks each row against ContextMenuItem and still keeps the exact keys, so a misspelt
 * key fails to compile.
 */
export const OBJECT_MENU_ITEMS = {
  infiniteClone: {
    action: ObjectAction.infiniteClone,
    testId: ":infinite-clone-button",
    text: "Infinite Clone",
    iconSrc: Icons.infinite_clone_black,
  },
  disableClone: {
    action: ObjectAction.disableClone,
    testId: ":infinite-clone-button",
    text: "Disable Clone",
    iconSrc: Icons.infinite_clone_black,
  },
  duplicate: {
    action: ObjectAction.duplicate,
    testId: ":image-duplicate-button",
    text: "Duplicate",
    iconSrc: Icons.duplicate_black,
  },
  delete: {
    action: ObjectAction.delete,
    testId: ":image-delete-button",
    text: "Delete",
    iconSrc: Icons.delete_red,
    isDanger: true,
  },
  lockObject: {
    action: ObjectAction.lockObject,
    testId: ":image-lock-button",
    text: "Lock",
    iconSrc: Icons.lock_black,
  },
  lockObjectWithLockSize: {
    action: ObjectAction.lockObjectMenu,
    testId: ":image-lock-button",
    text: "Lock",
    iconSrc: Icons.lock_black,
    hasSubMenu: true,
  },
  order: {
    action: ObjectAction.orderObject,
    testId: ":image-order-button",
    text: "Order",
    iconSrc: Icons.bring_forward,
    hasSubMenu: true,
  },
  style: {
    action: ObjectAction.styleObject,
    testId: ":image-style-button",
    text: "Style",
    iconSrc: Icons.style_black,
    hasSubMenu: true,
  },
  unlockObject: {
    action: ObjectAction.unlockObject,
    testId: ":image-lock-button",
    text: "Unlock",
    iconSrc: Icons.unlock_black,
  },
  linkObject: {
    action: ObjectAction.linkObject,
    testId: ":image-link-object",
    text: "Link",
    iconSrc: Icons.link_black,
    accessibilityLabel: "Add a Link",
  },
  voiceCaption: {
    action: ObjectAction.voiceCaption,
    testId: ":edit-object-voice-caption",
    text: "Voice",
    iconSrc: Icons.audio_black,
    accessibilityLabel: "Add Voice",
  },
  accessibilitySettings: {
    action: ObjectAction.showAccessibilitySettings,
    testId: ":show-accessibility-settings",
    text: "Accessibility",
    iconSrc: Icons.accessibility_settings_black_small,
    accessibilityLabel: "Accessibility Settings",
  },
  instructions: {
    action: ObjectAction.addInstructions,
    testId: ":add-instructions",
    text: "Instructions",
    iconSrc: Icons.show_tools_black,
  },
  tools: {
    action: ObjectAction.setToolTypes,
    testId: ":set-tooltypes",
    text: "Tools",
    iconSrc: Icons.shortcuts_black,
    hasSubMenu: true,
  },
  editQuestion: {
    action: ObjectAction.editQuestion,
    testId: ":edit-question",
    text: "Edit Question",
    iconSrc: Icons.add_question_tool_black,
  },
} satisfies Record<string, ContextMenuItem>;

/**
 * The order of the keys is the order on the screen, because Object.values returns them as they are
 * written here. The action strings are also the ones that the order shortcuts use as keys, so the
 * two have to change together.
 */
const ORDER_MENU_ITEMS = {
  bringToFront: {
    action: "bring_to_front",
    testId: ":image-bring-to-front",
    text: "Bring to Front",
    iconSrc: Icons.bring_to_front,
  },
  bringForward: {
    action: "bring_forward",
    testId: ":image-bring-forward",
    text: "Bring Forward",
    iconSrc: Icons.bring_forward,
  },
  sendBackward: {
    action: "send_backward",
    testId: ":image-send-backward",
    text: "Send Backward",
    iconSrc: Icons.send_backward,
  },
  sendToBack: {
    action: "send_to_back",
    testId: ":image-send-to-back",
    text: "Send to Back",
    iconSrc: Icons.send_to_back,
  },
} satisfies Record<string, ContextMenuItem>;

/**
 * With the flag on, all four rows are returned, from front to back. With it off, only the two that
 * go the whole way remain, Bring to Front and Send to Back.
 */
export function getOrderMenuItems(flags: Flags): ContextMenuItem[] {
  const { bringToFront, sendToBack } = ORDER_MENU_ITEMS;
  return flags.isOn("show-fine-tuned-order-options")
    ? Object.values(ORDER_MENU_ITEMS)
    : [bringToFront, sendToBack];
}

/**
 * Builds a new list at each call and reads no flag, so the caller decides whether locking the size
 * is offered at all.
 */
export function getLockMenuItems(): ContextMenuItem[] {
  return [
    { action: "lock_all", testId: ":lock-all", text: "Lock All", iconSrc: Icons.lock_black },
    { action: "lock_size", testId: ":lock-size", text: "Lock Size", iconSrc: Icons.lock_size_black },
  ];
}

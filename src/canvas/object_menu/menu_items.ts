import type { TestID } from "../../design/layout/test_id";
import { ImageAssets } from "../../design/pictures/image_assets";
import { ObjectAction } from "./object_action";

/** A row of a menu on the canvas. */
export interface ContextMenuItem {
  /** What the row asks for when it is chosen. */
  action: string;
  testId: TestID;
  text: string;
  accessibilityLabel: string;
  iconSrc: string;
  iconSrcHover: string;
  isDanger?: boolean;
  /** Another menu opens beside the row. */
  hasSubMenu?: boolean;
  isDisabled?: boolean;
  /** Recorded each time the row is pressed. */
  instrument?: string;
  eventProperties?: Record<string, unknown>;
}

const { Icons } = ImageAssets;

function row(
  action: string,
  testId: TestID,
  text: string,
  icon: string,
  details?: Partial<ContextMenuItem>,
): ContextMenuItem {
  return { action, testId, text, accessibilityLabel: text, iconSrc: icon, iconSrcHover: icon, ...details };
}

export const OBJECT_MENU_ITEMS = {
  infiniteClone: row(
    ObjectAction.infiniteClone,
    ":infinite-clone-button",
    "Infinite Clone",
    Icons.infinite_clone_black,
  ),
  disableClone: row(
    ObjectAction.disableClone,
    ":infinite-clone-button",
    "Disable Clone",
    Icons.infinite_clone_black,
  ),
  duplicate: row(ObjectAction.duplicate, ":image-duplicate-button", "Duplicate", Icons.duplicate_black),
  delete: row(ObjectAction.delete, ":image-delete-button", "Delete", Icons.delete_red, { isDanger: true }),
  lockObject: row(ObjectAction.lockObject, ":image-lock-button", "Lock", Icons.lock_black),
  lockObjectWithLockSize: row(ObjectAction.lockObjectMenu, ":image-lock-button", "Lock", Icons.lock_black, {
    hasSubMenu: true,
  }),
  order: row(ObjectAction.orderObject, ":image-order-button", "Order", Icons.bring_forward, {
    hasSubMenu: true,
  }),
  style: row(ObjectAction.styleObject, ":image-style-button", "Style", Icons.style_black, {
    hasSubMenu: true,
  }),
  unlockObject: row(ObjectAction.unlockObject, ":image-lock-button", "Unlock", Icons.unlock_black),
  linkObject: row(ObjectAction.linkObject, ":image-link-object", "Link", Icons.link_black, {
    accessibilityLabel: "Add a Link",
  }),
  voiceCaption: row(ObjectAction.voiceCaption, ":edit-object-voice-caption", "Voice", Icons.audio_black, {
    accessibilityLabel: "Add Voice",
  }),
  accessibilitySettings: row(
    ObjectAction.showAccessibilitySettings,
    ":show-accessibility-settings",
    "Accessibility",
    Icons.accessibility_settings_black_small,
    { accessibilityLabel: "Accessibility Settings" },
  ),
  instructions: row(
    ObjectAction.addInstructions,
    ":add-instructions",
    "Instructions",
    Icons.show_tools_black,
  ),
  tools: row(ObjectAction.setToolTypes, ":set-tooltypes", "Tools", Icons.shortcuts_black, {
    hasSubMenu: true,
  }),
  editQuestion: row(
    ObjectAction.editQuestion,
    ":edit-question",
    "Edit Question",
    Icons.add_question_tool_black,
  ),
};

const ORDER_MENU_ITEMS = {
  bringToFront: row("bring_to_front", ":image-bring-to-front", "Bring to Front", Icons.bring_to_front),
  bringForward: row("bring_forward", ":image-bring-forward", "Bring Forward", Icons.bring_forward),
  sendBackward: row("send_backward", ":image-send-backward", "Send Backward", Icons.send_backward),
  sendToBack: row("send_to_back", ":image-send-to-back", "Send to Back", Icons.send_to_back),
};

export function getOrderMenuItems(featureFlags: Record<string, unknown>): ContextMenuItem[] {
  const { bringToFront, sendToBack } = ORDER_MENU_ITEMS;
  return featureFlags.showFineTunedOrderOptions
    ? Object.values(ORDER_MENU_ITEMS)
    : [bringToFront, sendToBack];
}

export function getLockMenuItems(): ContextMenuItem[] {
  return [
    row("lock_all", ":lock-all", "Lock All", Icons.lock_black),
    row("lock_size", ":lock-size", "Lock Size", Icons.lock_size_black),
  ];
}

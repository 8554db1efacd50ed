/** What the rows of an object's main menu ask for. */
export const ObjectAction = {
  duplicate: "duplicate",
  delete: "delete",
  lockObject: "lock_object",
  lockObjectMenu: "lock_object_menu",
  orderObject: "order_object",
  styleObject: "style_object",
  unlockObject: "unlock_object",
  linkObject: "link_object",
  voiceCaption: "voice_caption",
  showAccessibilitySettings: "show_accessibility_settings",
  addInstructions: "add_instructions",
  setToolTypes: "set_tooltypes",
  infiniteClone: "infinite_clone",
  disableClone: "disable_clone",
  editQuestion: "edit_question",
} as const;

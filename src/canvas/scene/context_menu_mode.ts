/** What the menu of the shown object shows. */
export const ContextMenuMode = {
  OPEN: "open",
  /** Only its round button. */
  COLLAPSED: "collapsed",
  LINK_INSERT: "link_insert",
  AUDIO_OPEN: "audio_open",
  STYLE_OPEN: "style_open",
  TOOL_OPEN: "tooltype_open",
  ORDER_OPEN: "order_open",
  LOCK_OPEN: "lock_open",
  INSTRUCTIONS_OPEN: "instructions_open",
} as const;

export type ContextMenuMode = (typeof ContextMenuMode)[keyof typeof ContextMenuMode];

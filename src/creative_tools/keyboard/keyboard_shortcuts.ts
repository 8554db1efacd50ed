/**
 * Holds display texts for shortcuts, one for macOS and one for PCs, under keys that code can name.
 * Two small builders make the entries: one uses a single text for both platforms, the other takes
 * a pair. The table is checked with satisfies, which keeps its exact property names, so a misspelt
 * lookup fails to compile.
 */
export interface KeyboardShortcut {
  name: string;
  /**
   * Written for reading, not for binding: the table has "⌘+Shift+E" where a key binding would be
   * spelt "cmd+shift+e".
   */
  macOS: string;
  pc: string;
}

/**
 * For keys that read the same on both platforms: everywhere("Hand", "H") gives "H" as macOS and as
 * pc.
 */
const everywhere = (name: string, keys: string): KeyboardShortcut => ({ name, macOS: keys, pc: keys });
/**
 * The macOS text comes before the PC text, as in shortcut("Copy", "⌘C", "Ctrl+C"). Both are
 * strings, so the compiler won't notice when they are swapped.
 */
const shortcut = (name: string, macOS: string, pc: string): KeyboardShortcut => ({ name, macOS, pc });

/** What the help says. The keys themselves are bound where their commands are. */
export const KEYBOARD_SHORTCUTS = {
  duplicateObject: shortcut("Duplicate", "⌘D", "Ctrl+D"),
  bringToFront: shortcut("Bring To Front", "⌘+Shift+↑", "Ctrl+Shift+↑"),
  bringForward: shortcut("Bring Forward", "⌘+↑", "Ctrl+↑"),
  sendBackward: shortcut("Send Backward", "⌘+↓", "Ctrl+↓"),
  sendToBack: shortcut("Send To Back", "⌘+Shift+↓", "Ctrl+Shift+↓"),
  addLink: shortcut("Add Link", "⌘K", "Ctrl+K"),
  lockUnlock: shortcut("Lock/Unlock", "⌘+Shift+L", "Ctrl+Shift+L"),
  lockSize: shortcut("Lock Size / Unlock Size", "⌘+Shift+M", "Ctrl+Shift+M"),
  rotateObject: shortcut("Rotate CW/CCW", "⌘→ / ⌘←", "Alt+→ / Alt+←"),
  move: everywhere("Move", "↑ / ↓ / → / ←"),
  deleteObject: shortcut("Delete Object", "Delete", "Delete or Backspace"),
  copy: shortcut("Copy", "⌘C", "Ctrl+C"),
  cut: shortcut("Cut", "⌘X", "Ctrl+X"),
  paste: shortcut("Paste", "⌘V", "Ctrl+V"),

  addTextLabel: everywhere("Add Text Label", "T"),
  drawAndRecord: everywhere("Draw and Record", "R"),
  takePicture: everywhere("Take Picture", "C"),
  takeVideo: everywhere("Take Video", "V"),
  upload: everywhere("Upload", "U"),
  openShapePicker: everywhere("Open Shape Picker", "S"),
  openShortcutPicker: everywhere("Open Shortcut Picker", "D"),
  openBackgroundPicker: everywhere("Open Background Picker", "B"),
  hand: everywhere("Hand", "H"),
  pen: everywhere("Pen", "M"),
  pencil: everywhere("Pencil", "P"),
  highlighter: everywhere("Highlighter", "L"),
  glowPen: everywhere("Glow Pen", "G"),
  eraser: everywhere("Eraser", "E"),
  eraseAllDrawing: shortcut("Erase All Drawing", "⌘+Shift+E", "Ctrl+Shift+E"),
  increaseDecreasePenSize: everywhere("Increase/Decrease Pen Size", "Shift+↑ / Shift+↓"),

  zoomIn: everywhere("Zoom In", "+ or ="),
  zoomOut: everywhere("Zoom Out", "-"),
  pan: everywhere("Pan", "↑ / ↓ / → / ←"),
  nextPage: everywhere("Next Page", "↓ / →"),
  previousPage: everywhere("Previous Page", "↑ / ←"),
  addNewPage: shortcut("Add New Page", "Control+M", "Ctrl+M"),
  duplicatePage: shortcut("Duplicate Page", "⌘+Shift+D", "Ctrl+Shift+D"),
  copyPage: shortcut("Copy Page (with page focused)", "⌘+C", "Ctrl+C"),
  pastePage: shortcut("Paste Page", "⌘+V", "Ctrl+V"),
  deletePage: shortcut("Delete Page (with page focused)", "Delete", "Delete or Backspace"),
  deletePageNoConfirm: everywhere("Delete Page (No Confirmation)", "Shift+Delete"),
  showHideTools: everywhere("Show/Hide Tools", "`"),
} satisfies Record<string, KeyboardShortcut>;

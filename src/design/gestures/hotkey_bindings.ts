/** One shortcut as a component binds it. */
export interface HotkeyBinding {
  /** As written, like "ctrl+z". */
  shortcut: string;
  onKeyDown: (event: KeyboardEvent) => void;
  onKeyUp: (event: KeyboardEvent) => void;
  /** Whether it may fire for this event. */
  filter?: (event: KeyboardEvent) => boolean;
}

const KEY_NAMES: Record<string, string> = {
  " ": "space",
  escape: "esc",
  return: "enter",
  del: "delete",
  arrowup: "up",
  arrowdown: "down",
  arrowleft: "left",
  arrowright: "right",
};

const MODIFIERS: Record<string, string> = {
  shift: "shift",
  alt: "alt",
  option: "alt",
  ctrl: "ctrl",
  control: "ctrl",
  cmd: "cmd",
  command: "cmd",
};

const MODIFIER_ORDER = ["shift", "alt", "ctrl", "cmd"];

const PUNCTUATION: Record<string, string> = {
  Minus: "-",
  Equal: "=",
  Slash: "/",
  Period: ".",
  Comma: ",",
  Semicolon: ";",
  Quote: "'",
  Backquote: "`",
  Backslash: "\\",
  BracketLeft: "[",
  BracketRight: "]",
};

/** For each combination its bindings, the newest last. Only that one fires, and gives the key back when it goes. */
const bindings = new Map<string, HotkeyBinding[]>();
const held = new Set<HotkeyBinding>();

export function bindHotkey(binding: HotkeyBinding, splitKey = "+"): () => void {
  const combination = readShortcut(binding.shortcut, splitKey);
  if (!bindings.size) {
    document.addEventListener("keydown", onKeyDown);
    document.addEventListener("keyup", onKeyUp);
  }
  bindings.set(combination, [...(bindings.get(combination) ?? []), binding]);
  return () => {
    const others = bindings.get(combination)!.filter((other) => other !== binding);
    if (others.length) bindings.set(combination, others);
    else bindings.delete(combination);
    held.delete(binding);
    if (bindings.size) return;
    document.removeEventListener("keydown", onKeyDown);
    document.removeEventListener("keyup", onKeyUp);
  };
}

function onKeyDown(event: KeyboardEvent): void {
  const binding = pressedCombinations(event)
    .map((combination) => bindings.get(combination)?.at(-1))
    .find(Boolean);
  if (!binding || !(binding.filter ?? isOutsideFieldsAndOverlays)(event)) return;
  held.add(binding);
  binding.onKeyDown(event);
}

function onKeyUp(event: KeyboardEvent): void {
  const released = [...held];
  held.clear();
  for (const binding of released) binding.onKeyUp(event);
}

/** Shortcuts rest while someone types, and while a dialog has the word. */
function isOutsideFieldsAndOverlays({ target }: KeyboardEvent): boolean {
  if (!(target instanceof HTMLElement)) return true;
  return !target.isContentEditable && !target.closest("input, select, textarea, [data-overlay]");
}

function readShortcut(shortcut: string, splitKey: string): string {
  const names = shortcut.trim().toLowerCase().split(splitKey);
  // "ctrl++" means the plus itself.
  const key = names.pop() || splitKey;
  return combinationOf(
    key,
    names.map((name) => MODIFIERS[name.trim()]),
  );
}

function pressedCombinations(event: KeyboardEvent): string[] {
  const modifiers = [
    event.shiftKey && "shift",
    event.altKey && "alt",
    event.ctrlKey && "ctrl",
    event.metaKey && "cmd",
  ];
  return keysOf(event).map((key) => combinationOf(key, modifiers));
}

function combinationOf(key: string, modifiers: (string | false | undefined)[]): string {
  const held = MODIFIER_ORDER.filter((modifier) => modifiers.includes(modifier));
  return [...held, KEY_NAMES[key.trim()] ?? (key.trim() || "space")].join(" ");
}

/** Shift and Alt change the sign that a key gives, and other alphabets give none of ours: then the place counts. */
function keysOf(event: KeyboardEvent): string[] {
  const key = event.key.toLowerCase();
  const isOwnSign = key.length > 1 || /[a-z0-9]/.test(key);
  if (isOwnSign || (key <= "~" && !event.shiftKey && !event.altKey)) return [key];
  return [key, PUNCTUATION[event.code] ?? event.code.replace(/^(Key|Digit)/, "").toLowerCase()];
}

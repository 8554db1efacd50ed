import type { DraftStorageKey } from "./draft_storage";

// The page does this by itself, whatever it shows, so nothing else of messaging is needed here.

/** As they are stored. */
const EMPTY_VALUES: Partial<Record<DraftStorageKey, string>> = {
  "messaging:draftText": '""',
  "messaging:draftItemEditCount": "-1",
  "messaging:draftItemUpdated": "false",
  "messaging:draftPersonRecipients": "[]",
  "messaging:draftClassRoleKeyRecipients": "[]",
};

/** Of everybody who has used this device. */
export function clearAllDrafts(): void {
  removeEach((key) => key.startsWith("messaging:"));
}

/** They are left behind when a page ends at the wrong moment. */
export function cleanUpEmptyDrafts(): void {
  const empty = Object.entries(EMPTY_VALUES);
  removeEach((key, text) => empty.some(([start, value]) => key.startsWith(start) && text === value));
}

/** Where the browser refuses to open its storage, there is nothing to remove. */
function removeEach(isUnwanted: (key: string, text: string | null) => boolean): void {
  try {
    for (const key of Object.keys(localStorage)) {
      if (isUnwanted(key, localStorage.getItem(key))) localStorage.removeItem(key);
    }
  } catch {
    // What could be removed is gone.
  }
}

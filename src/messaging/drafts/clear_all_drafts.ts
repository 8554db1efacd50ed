/** Of everybody who has used this device. Alone in its file, as the page needs nothing else of messaging to do this. */
export function clearAllDrafts(): void {
  try {
    for (const key of Object.keys(localStorage)) {
      if (key.startsWith("messaging:")) localStorage.removeItem(key);
    }
  } catch {
    // Where the browser refuses to open its storage, there is nothing to remove.
  }
}

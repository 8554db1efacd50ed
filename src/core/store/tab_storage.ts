/** What a tab remembers until it is closed; where the browser refuses to store, at least until it is reloaded. */
const unstored = new Map<string, string>();

export const tabStorage = {
  get(key: string): string | null {
    const text = unstored.get(key);
    if (text !== undefined) return text;
    try {
      return sessionStorage.getItem(key);
    } catch {
      return null;
    }
  },

  set(key: string, text: string): void {
    unstored.delete(key);
    try {
      sessionStorage.setItem(key, text);
    } catch {
      unstored.set(key, text);
    }
  },

  remove(key: string): void {
    unstored.delete(key);
    try {
      sessionStorage.removeItem(key);
    } catch {
      // Nothing is stored then.
    }
  },
};

/** Keeps things as long as the page lives. Its entries are its own properties, as with the browser's. */
class PageStorage {
  [key: string]: unknown;

  getItem(key: string): string | null {
    return Object.hasOwn(this, key) ? (this[key] as string) : null;
  }

  setItem(key: string, value: string): void {
    this[key] = String(value);
  }

  removeItem(key: string): void {
    delete this[key];
  }
}

// Framed in another site, as shared posts are, the page may not store anything: many browsers throw at the mere name.
for (const name of ["localStorage", "sessionStorage"] as const) {
  if (!mayUse(name)) Object.defineProperty(globalThis, name, { value: new PageStorage() });
}

function mayUse(name: "localStorage" | "sessionStorage"): boolean {
  try {
    return Boolean(globalThis[name]);
  } catch {
    return false;
  }
}

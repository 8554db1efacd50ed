const SAFE_PROTOCOLS = new Set(["http:", "https:", "mailto:", "tel:", "blob:"]);

/** A link that people typed or another party sent, or nothing when following it could run code on our page. */
export function safeHref(url: string | null | undefined): string | undefined {
  if (!url) return undefined;
  try {
    const { protocol } = new URL(url, globalThis.document?.baseURI ?? "http://localhost");
    return SAFE_PROTOCOLS.has(protocol) ? url : undefined;
  } catch {
    return undefined;
  }
}

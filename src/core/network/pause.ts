/** Ends early when the line comes back. */
export async function pause(milliseconds: number): Promise<void> {
  const end = new AbortController();
  await new Promise<unknown>((done) => {
    setTimeout(done, milliseconds);
    globalThis.window?.addEventListener("online", done, { signal: end.signal });
  });
  end.abort();
}

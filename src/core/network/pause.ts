/** Ends early when the line comes back, or once nobody waits. */
export async function pause(milliseconds: number, signal?: AbortSignal): Promise<void> {
  let end: (event: unknown) => void;
  await new Promise<unknown>((done) => {
    end = done;
    setTimeout(done, milliseconds);
    globalThis.window?.addEventListener("online", done);
    signal?.addEventListener("abort", done);
  });
  globalThis.window?.removeEventListener("online", end!);
  signal?.removeEventListener("abort", end!);
}

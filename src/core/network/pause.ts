/** Ends early when the line comes back. */
export async function pause(milliseconds: number): Promise<void> {
  let end: (event: unknown) => void;
  await new Promise<unknown>((done) => {
    end = done;
    setTimeout(done, milliseconds);
    globalThis.window?.addEventListener("online", done);
  });
  globalThis.window?.removeEventListener("online", end!);
}

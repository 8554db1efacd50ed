/** Hands the browser a file to keep. */
export function saveFile(name: string, content: BlobPart): void {
  const url = URL.createObjectURL(new Blob([content]));
  const link = document.createElement("a");
  link.href = url;
  link.download = name;
  link.click();
  // The browser needs it until it has read it.
  setTimeout(() => URL.revokeObjectURL(url), 60_000);
}

let isComing = false;

/** The browser says that the page is being left, but it stays: what comes is a file. */
export const isFileComing = (): boolean => isComing;

/** Has the browser fetch a file to keep. */
export function saveFileFrom(address: string | URL): void {
  isComing = true;
  // Whoever asks before the page is left has listened for longer, so this comes after them.
  window.addEventListener("beforeunload", () => (isComing = false), { once: true });
  window.location.assign(address);
}

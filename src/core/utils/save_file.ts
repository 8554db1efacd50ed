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

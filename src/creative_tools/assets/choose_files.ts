/** Opens the browser's file chooser. Resolves to an empty list when it is closed without a choice. */
export function chooseFiles(accept: readonly string[], multiple = false): Promise<File[]> {
  const input = Object.assign(document.createElement("input"), {
    type: "file",
    accept: accept.join(", "),
    multiple,
  });
  return new Promise((resolve) => {
    input.addEventListener("change", () => resolve([...input.files!]));
    input.addEventListener("cancel", () => resolve([]));
    input.click();
  });
}

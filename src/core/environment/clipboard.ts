import { deviceInfo } from "./device_info";

export async function copyToClipboard(text: string): Promise<void> {
  if (deviceInfo.isAndroidBrowser) copyThroughSelection(text);
  else await navigator.clipboard.writeText(text);
}

/** Android's web view refuses pages the clipboard, but still copies what is selected. */
function copyThroughSelection(text: string): void {
  const field = document.createElement("textarea");
  field.value = text;
  field.readOnly = true;
  field.style.cssText = "position: fixed; top: 0; opacity: 0";
  // While a dialog is open, nothing outside of it can be selected.
  const dialog = [...document.querySelectorAll("dialog:modal")].at(-1);
  (dialog ?? document.body).append(field);
  field.select();
  document.execCommand("copy");
  getSelection()?.removeAllRanges();
  field.remove();
}

import { deviceInfo } from "../../core/environment/device_info";
import { t } from "../../strings";
import { flash } from "./ask";
import { tellFailure } from "./tell_failure";

/**
 * True once the text is copied, false once somebody has read that it couldn't be. Begin it with the press itself: Safari
 * refuses what comes after a wait.
 */
export async function copyText(text: string): Promise<boolean> {
  try {
    if (deviceInfo.isAndroidBrowser) copyThroughSelection(text);
    else await navigator.clipboard.writeText(text);
    return true;
  } catch {
    await tellFailure({ error_message: "Sorry, this couldn't be copied." });
    return false;
  }
}

/** For buttons that don't show by themselves that it is done. */
export async function copyAndSay(text: string): Promise<void> {
  if (await copyText(text)) void flash(t("loginCode:copied"), 1000);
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
  const isCopied = document.execCommand("copy");
  getSelection()?.removeAllRanges();
  field.remove();
  if (!isCopied) throw new Error("The browser doesn't let the page copy");
}

import type { NativeError } from "../../core/host/native_bridge";
import { getNativeErrorAlertStrings } from "../../core/host/native_texts";
import { tell } from "../../design/dialogs/ask";

/** Whoever closed the phone app's own screen needs no alert. */
export function showHostError(error: unknown): void {
  const { title, message } = getNativeErrorAlertStrings(error as NativeError);
  if (title) void tell({ title, message });
}

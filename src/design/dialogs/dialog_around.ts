import { createContext, use, useLayoutEffect } from "react";
import type { OpenDialog } from "./open_dialog";

/** The dialog in which something is drawn. */
export const DialogAround = createContext<Pick<OpenDialog, "leave" | "beginWork"> | undefined>(undefined);

/** The dialog around it waits as long as this is true: see `leave` of `OpenDialog`. */
export function useWorkInDialog(isBusy: boolean): void {
  const dialog = use(DialogAround);
  useLayoutEffect(() => (isBusy ? dialog?.beginWork() : undefined), [dialog, isBusy]);
}

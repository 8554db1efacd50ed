// @vitest-environment jsdom
import { expect, test, vi } from "vitest";
import { dialogList } from "../dialogs/dialog_list";
import { AlertService } from "./alert_service";

// Leaving out both title and message makes `onOk` run before the call returns, even though a
// cancel button was asked for.
test("an alert without words never opens, and nobody waits for it", () => {
  const goOn = vi.fn<() => void>();
  new AlertService().openAlertModal(undefined, undefined, true, goOn);
  expect(goOn).toHaveBeenCalledOnce();
  expect(dialogList.open).toEqual([]);
});

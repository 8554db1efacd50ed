// @vitest-environment jsdom
import { expect, test } from "vitest";
import { ask, tell } from "./ask";
import { dialogStack } from "./open_dialog";

test("questions go with the screen that is left, news of its work stays", () => {
  void ask({ title: "Delete 1 Page?" });
  void ask({ title: "Exit Recording?", isOverWork: true });
  void tell({ title: "Your video is too long.", isOverWork: true });
  expect(dialogStack.open).toHaveLength(3);
  dialogStack.leave();
  expect(dialogStack.open).toHaveLength(1);
});

import { observable, runInAction } from "mobx";
import { expect, test, vi } from "vitest";
import { startTestConsole } from "../test_console";

const { alerts, answers, address } = await startTestConsole();
const { router } = await import("../router/console_router");
const { dialogStack } = await import("../../design/dialogs/open_dialog");
const { askBeforeLeaving } = await import("./leave_question");

test("the way back takes a dialog with something unsaved away only after a question", async () => {
  const options = { name: "names" };
  const takeAway = vi.fn<() => void>(() => dialogStack.remove(dialog));
  const dialog = { options, isHidden: false, closesOnEscape: true, dismiss: takeAway, takeAway };
  dialogStack.add(dialog);
  const names = observable.box("");
  const end = askBeforeLeaving(dialog, () => names.get() !== "");
  const leave = async (path: string) => {
    router.location.setPath(path);
    await new Promise((done) => setTimeout(done));
    return address();
  };
  expect(await leave("/class/1")).toBe("/class/1");
  runInAction(() => names.set("Ann"));
  answers.push("cancel");
  expect(await leave("/class/2")).toBe("/class/1");
  expect(takeAway).not.toHaveBeenCalled();
  answers.push("ok");
  expect(await leave("/class/2")).toBe("/class/2");
  expect(takeAway).toHaveBeenCalledTimes(1);
  // A closed one leads where it likes.
  expect(await leave("/class/3")).toBe("/class/3");
  expect(alerts).toHaveLength(2);
  end();
});

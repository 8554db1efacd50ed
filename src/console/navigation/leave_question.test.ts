/*
 * Checks that a dialog with unsaved input holds back a change of address as well as its own
 * closing, and that a confirmed question takes the dialog away and lets the navigation through.
 * Prepared answers stand in for the user, one for each question asked.
 */
import { observable } from "mobx";
import { expect, onTestFinished, test } from "vitest";
import { startTestConsole } from "../test_console";

const { alerts, answers, address } = await startTestConsole();
const { router } = await import("../router/console_router");
const { askForDialogs } = await import("./leave_question");
const { dialogStack, openDialog } = await import("../../design/dialogs/open_dialog");

test("who leaves a dialog with something unsaved is asked first, by the cross and by the way back", async () => {
  onTestFinished(askForDialogs());
  const names = observable.box("");
  const open = () => {
    const dialog = openDialog(() => null, { name: "names" });
    dialog.askWhile(() => names.get() !== "");
    return dialog;
  };
  const leave = async (path: string) => {
    router.location.setPath(path);
    // The question is answered asynchronously, so the address is read one timer turn later.
    await new Promise((done) => setTimeout(done));
    return address();
  };
  const dialog = open();
  expect(await leave("/class/1")).toBe("/class/1");
  names.set("Ann");
  answers.push("cancel", "cancel");
  expect(await leave("/class/2")).toBe("/class/1");
  await dialog.leave();
  expect([dialog.isTakenAway, dialogStack.open]).toEqual([false, [dialog]]);
  answers.push("ok");
  expect(await leave("/class/2")).toBe("/class/2");
  expect([dialog.isTakenAway, dialogStack.open]).toEqual([true, []]);
  // A closed one leads where it likes.
  expect(await leave("/class/3")).toBe("/class/3");
  // `names` is still "Ann", so the new dialog holds work from the start. Two cancels and two oks
  // make four alerts.
  answers.push("ok");
  await open().leave();
  expect([alerts.length, dialogStack.open]).toEqual([4, []]);
});

/*
 * Opens each kind of dialog from a button and writes down what it answered. A table maps a
 * button's name to a function that opens something and returns a promise; the component draws one
 * button per entry, awaits that promise and appends the result to a list. With the checkbox set,
 * whatever was opened is taken away again at once, which shows what each kind answers then.
 */
import { useState } from "react";
import { Button } from "../../core/button";
import { ask, choose, flash, tell, withSpinner } from "../../dialogs/ask";
import { chooseWithPicture } from "../../dialogs/choose_with_picture";
import { dialog, dialogStack } from "../../dialogs/open_dialog";
import { Popups } from "../../kit/popups";
import { ImageAssets } from "../../pictures/image_assets";
import { States } from "../states";

const { Graphics, Icons } = ImageAssets;
/**
 * The import sits inside a function, so the script of the dialog isn't fetched when this page
 * loads.
 */
const openColors = dialog(() => import("../color_dialog"), { name: "colors" });
/**
 * The fetch rejects every time, to show what a dialog does when its script doesn't come.
 */
const openMissing = dialog<object>(() => Promise.reject(new Error("No such script")), { name: "missing" });

const wait = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds));
const DELETE = { title: "Permanently Delete Post?", message: "Deleted work cannot be recovered." };
/**
 * The keys name the choices, and `onEscape: "no"` below refers to one of them. `as const` keeps
 * the tones as literal types.
 */
const SAVE = { save: { text: "Save", tone: "SUCCESS" }, no: { text: "Cancel", tone: "CANCEL" } } as const;

/** Each answers what the button then shows. */
const openers: Record<string, () => Promise<unknown>> = {
  tell: () => tell({ title: "Invalid Email", message: "Please enter a valid email address." }),
  "tell nothing": () => tell({}),
  ask: () => ask({ title: "Leave?", message: "Your post\nis kept." }),
  "ask in red": () => ask({ ...DELETE, ok: "Delete", tone: "DANGER" }),
  "ask over work": () => ask({ ...DELETE, isOverWork: true }),
  "tell a code": () => tell({ title: "Unable to Record", errorCode: "NotAllowed", isOverWork: true }),
  choose: () => choose({ title: "Save Draft?", isStacked: true }, SAVE),
  "choose with Escape": () => choose({ title: "Save Draft?", onEscape: "no" }, SAVE),
  flash: () => flash("Changes saved", 300),
  "flash until a key": () => flash("Changes saved", 60_000),
  // The answer of the work is replaced by "pinned". The failing variant below turns its error into
  // text, so it shows "Error: no".
  withSpinner: () => withSpinner("Pinning...", wait(300)).then(() => "pinned"),
  "failure behind a spinner": () =>
    withSpinner(
      "Pinning...",
      wait(300).then(() => Promise.reject(new Error("no"))),
    ).catch(String),
  "larger dialog": () => openColors({ colors: ["red", "green"] }).result,
  "tell as a dialog comes back": async () => {
    // The color dialog hides after 300 ms and comes back after 600 ms, and right then the alert
    // opens. The color dialog's own result is not awaited; it is dismissed once the alert is
    // answered.
    const colors = openColors({ colors: ["red", "green"] });
    for (const isHidden of [true, false]) {
      await wait(300);
      colors.isHidden = isHidden;
    }
    const answer = await tell({ title: "Allow Access" });
    colors.dismiss();
    return answer;
  },
  "missing script": () => openMissing().result,
  "choose with a picture": () =>
    chooseWithPicture(
      {
        title: "Re-Record Your Video?",
        picture: Graphics.video_recording_limit,
        message: "You can have one video per page. Do you want to re-record?",
      },
      {
        no: { text: "Cancel", tone: "CANCEL", testId: ":cancel-re-record" },
        again: { text: "Re-Record", tone: "NEUTRAL", icon: Icons.video_tool_white, testId: ":re-record" },
      },
    ),
  "choose with a picture, in red": () =>
    chooseWithPicture(
      { title: "Delete 2 Pages?", picture: Graphics.delete_post, message: DELETE.message },
      {
        delete: {
          text: "Delete and Start Over",
          tone: "DANGER",
          icon: Icons.delete_white,
          testId: ":delete-post",
        },
      },
    ),
  "Popups.success": async () => {
    // Stays for three seconds, then goes. Nothing is returned, so the list shows "undefined" for
    // it.
    const remove = Popups.success("Invitations Sent", "12 families will hear from you.");
    await wait(3000);
    remove();
  },
};

export default function Dialogs() {
  const [answers, setAnswers] = useState<string[]>([]);
  const run = async (name: string, isTakenAway: boolean) => {
    // Called before the timer is set, so the dialog has begun to open when takeAllAway runs.
    const answer = openers[name]();
    if (isTakenAway) setTimeout(() => dialogStack.takeAllAway());
    const text = `${name}: ${String(await answer)}`;
    // Built on the earlier list, because other dialogs may have answered during the await and
    // `answers` from this render would be out of date.
    setAnswers((earlier) => [...earlier, text]);
  };
  const [isTakenAway, setTakenAway] = useState(false);
  return (
    <States of="Dialogs">
      {Object.keys(openers).map((name) => (
        <Button key={name} variant="outlined" onClick={() => void run(name, isTakenAway)}>
          {name}
        </Button>
      ))}
      <label>
        <input type="checkbox" checked={isTakenAway} onChange={() => setTakenAway(!isTakenAway)} /> The page
        takes it away
      </label>
      <output data-testid="answers">{answers.join(", ")}</output>
    </States>
  );
}

/*
 * Tests ActivityForm by what it sends to saveActivity and by the state in which a save leaves it.
 * The requests are spies, so a test sets the service's reply, saves, and reads the first argument
 * of the last call. Questions that the form asks meanwhile are answered from the shared answers
 * queue, which must be filled before the save. Calls and answers outlive a single form, so tests
 * that count calls clear them first.
 */
import { runInAction } from "mobx";
import { beforeEach, expect, test, vi } from "vitest";
import { startTestConsole } from "../../console/test_console";
import { dayjs, loadi18nNamespaces } from "../../strings";
import { Deferred } from "../../core/utils/deferred";
import type { AudioVars } from "../../media";
import { answers } from "../../design/dialogs/test_alerts";
import { BackendError } from "../../core/api/api_error";
import type { Activity } from "../../core/records/activity";
import type { EditedActivity } from "../requests";

await startTestConsole();
await loadi18nNamespaces();
// Vitest hoists vi.mock above the imports, wherever it stands. With spy the exports keep their
// real code and record their calls, until a test gives one of them another answer.
vi.mock("../../console/data/activities", { spy: true });
vi.mock("../requests", { spy: true });
const saveActivity = vi.mocked((await import("../requests")).saveActivity);
const getActivityById = vi.mocked((await import("../../console/data/activities")).getActivityById);
/**
 * Imported only here, so that this line waits for the console and the texts above.
 */
const { ActivityForm } = await import("./activity_form");

const stored: Activity = { prompt_id: "prompt.sea", name: "Sea" };
// The reset also drops the default answer, so it is set again for each test. The void matters:
// Vitest would take a returned function for a cleanup and call it, and a mock is a function.
beforeEach(() => void saveActivity.mockReset().mockResolvedValue(stored));

/**
 * Each form gets callbacks of its own, so their calls can be counted per form through form.inputs.
 * An activity without a prompt_id stands for a new one.
 */
const formOf = (activity: EditedActivity, more: { longestInstructions?: number; isInClass?: boolean } = {}) =>
  new ActivityForm({
    activity,
    ...more,
    onSaved: vi.fn<(activity: Activity) => void>(),
    onBack: vi.fn<() => void>(),
  });

test("instructions that were stored longer can be shortened, and hinder no other change", () => {
  // The stored text has 30 characters, already 10 beyond the limit of 20.
  const form = formOf({ name: "Sea", text: "a".repeat(30) }, { longestInstructions: 20 });
  form.write("name", "Our sea");
  // One character more is refused as a whole, not cut to the limit. The 25 below are accepted
  // although they are still beyond 20, since they make the text shorter.
  form.write("text", "a".repeat(31));
  expect(form.activity).toMatchObject({ name: "Our sea", text: "a".repeat(30) });
  form.write("text", "a".repeat(25));
  expect(form.activity.text).toHaveLength(25);
});

test("a stored recording is deleted with the next save, unless a new one takes its place", async () => {
  const savedWith = async (voice: AudioVars) => {
    const form = formOf({ name: "Sea", audio_instructions_url: "/files/voice.mp3" });
    // Takes away the address directly, as a removal would leave it. The form still has to know
    // from its start that a recording was stored.
    form.activity.audio_instructions_url = undefined;
    // The voice is observable state, which MobX wants to see changed within an action.
    runInAction(() => Object.assign(form.voice, voice));
    await form.save();
    return saveActivity.mock.lastCall![0];
  };
  expect(await savedWith({})).toMatchObject({ delete_audio_instructions: true });
  // The timer counts milliseconds and the service gets seconds: 12,500 becomes 12.5.
  const saved = await savedWith({ audioFile: new Blob(["voice"]), audioTimer: 12_500 });
  expect(saved).toMatchObject({ audio_duration: 12.5, audio_format: "mp3" });
  expect(saved.delete_audio_instructions).toBeUndefined();
});

test("only what somebody has changed is sent", async () => {
  const form = formOf({ prompt_id: "prompt.sea", name: "Sea", text: "Draw it." });
  form.write("text", "Paint it.");
  await form.save();
  const sent = saveActivity.mock.lastCall![0];
  expect(sent).toMatchObject({ prompt_id: "prompt.sea", text: "Paint it." });
  expect(sent).not.toHaveProperty("name");
});

test("a list is sent with what it was, so that a colleague's entries stay", async () => {
  const form = formOf({ prompt_id: "prompt.sea", name: "Sea" }, { isInClass: true });
  form.choice.folders = ["tag.1", "tag.2"];
  await form.save();
  const sent = saveActivity.mock.lastCall![0];
  // Lists travel as text joined by commas. Next to the new one goes the list as it was on opening,
  // here without entries, so the service can tell what this teacher added. The skills were not
  // touched and are not sent.
  expect([sent.folder_ids, sent.former!.folder_ids]).toEqual(["tag.1,tag.2", ""]);
  expect(sent).not.toHaveProperty("skill_ids");
});

test("two teachers who write at the same time lose nothing of either", async () => {
  const opened = { prompt_id: "prompt.sea", name: "Sea", text: "Draw it.", teacher_notes: "" };
  // The colleague changed the name and the text, the teacher below only the text. So the name can
  // be merged without a question, and only the text is in conflict.
  const theirs = { ...opened, name: "Our sea", text: "Sing it." };
  getActivityById.mockResolvedValue(theirs);
  const refusal = new BackendError({ error_code: 409, error_title: "Changed", is_overwriting: true });
  const saveAfter = async (answer: string) => {
    const form = formOf(opened);
    saveActivity.mockClear();
    // Only the first save is refused. A second one gets the default answer, which mockClear has
    // left in place.
    saveActivity.mockRejectedValueOnce(refusal);
    form.write("text", "Paint it.");
    answers.push(answer);
    await form.save();
    // More than one call means that the form saved again by itself after the answer.
    const saved = saveActivity.mock.calls.length > 1;
    return [saved, form.activity.name, form.activity.text];
  };
  expect(await saveAfter("mine")).toEqual([true, "Our sea", "Paint it."]);
  // They see it before it is saved.
  expect(await saveAfter("theirs")).toEqual([false, "Our sea", "Sing it."]);
});

test("what was written for an activity that has gone begins another one, without the posts that went with it", async () => {
  const opened = { prompt_id: "prompt.sea", name: "Sea", template_item_id: "item.old" };
  const form = formOf(opened);
  const gone = new BackendError({ error_code: 404, error_title: "Gone", is_deleted: true });
  saveActivity.mockRejectedValueOnce(gone);
  form.write("text", "Paint it.");
  await form.save();
  await form.save();
  const saved = saveActivity.mock.lastCall![0];
  // The name goes along although nobody changed it, because a new activity has nothing stored to
  // fall back on. The null drops the old template, and without a prompt_id the service has no
  // activity to look for.
  expect(saved).toMatchObject({ name: "Sea", text: "Paint it.", template_item_id: null });
  expect(saved.prompt_id).toBeUndefined();
});

test("work that goes on later leaves what a colleague has changed beside it", async () => {
  const opened = { prompt_id: "prompt.sea", name: "Sea", text: "Draw it." };
  const begun = formOf(opened);
  begun.write("text", "Paint it.");
  // Opens on what the colleague has saved meanwhile. Restoring then brings back only the text, the
  // one field that was changed in the first form, so the new name stays.
  const later = formOf({ ...opened, name: "Our sea", text: "Sing it." });
  later.restore(begun.unfinished);
  expect(later.activity).toMatchObject({ name: "Our sea", text: "Paint it." });
  await later.save();
  // So that the service asks before the other text is lost.
  const saved = saveActivity.mock.lastCall![0];
  // The former text is the one from which the work began, not the colleague's "Sing it." that the
  // later form was opened with.
  expect(saved).toMatchObject({ text: "Paint it.", former: { text: "Draw it." } });
});

test("the start stays as a colleague has set it, and a date gives out what was saved for later", async () => {
  const tomorrow = dayjs().add(1, "day");
  const saved = async (activity: EditedActivity, start?: typeof tomorrow) => {
    const form = formOf({ prompt_id: "prompt.sea", name: "Sea", ...activity }, { isInClass: true });
    if (start) form.choice.startAt(start);
    await form.save();
    return saveActivity.mock.lastCall![0];
  };
  // The start lies in the activity, but nobody chose it in this form, so it is not sent. The draft
  // in the next line likewise stays one until a date is chosen.
  expect(await saved({ publish_date: tomorrow.unix() })).not.toHaveProperty("scheduled_publish_date");
  expect(await saved({ is_draft: true })).not.toHaveProperty("is_draft");
  expect(await saved({ is_draft: true }, tomorrow)).toMatchObject({
    is_draft: false,
    scheduled_publish_date: tomorrow.unix(),
  });
});

test("only whoever is sure takes a running activity away from the class until a later start", async () => {
  const startTomorrow = async (state: string, answer: string) => {
    const form = formOf({ ...stored, state: state as Activity["state"] }, { isInClass: true });
    form.choice.startAt(dayjs().add(1, "day"));
    saveActivity.mockClear();
    // Empties the queue before adding the answer, because an answer that no question has used
    // would otherwise serve the next run.
    answers.splice(0, Infinity, answer);
    await form.save();
    return saveActivity.mock.calls.length;
  };
  expect(await startTomorrow("published", "cancel")).toBe(0);
  expect(await startTomorrow("published", "ok")).toBe(1);
  // Saved in spite of "cancel": an activity that is only scheduled is not running yet, so the
  // question does not come up. That leaves the answer in the queue, hence the clearing below.
  expect(await startTomorrow("scheduled", "cancel")).toBe(1);
  answers.length = 0;
});

test("whoever waits for a slow line is led on, whoever has gone on stays there, and later words belong to the same activity", async () => {
  const sendFrom = async (
    meanwhile: (form: InstanceType<typeof ActivityForm>, leave: () => void) => void,
  ) => {
    // Keeps the save open until resolve is called, so meanwhile acts while the form still waits
    // for its answer.
    const answer = new Deferred<Activity>();
    saveActivity.mockReturnValueOnce(answer.promise);
    const form = formOf({ name: "Sea" });
    const leave = form.guard();
    form.write("text", "Draw it.");
    const sent = form.save();
    await vi.waitFor(() => expect(saveActivity).toHaveBeenCalled());
    meanwhile(form, leave);
    answer.resolve({ ...stored, text: "Draw it." });
    await sent;
    return form;
  };
  const waiting = await sendFrom(() => {});
  expect([waiting.isOver, vi.mocked(waiting.inputs.onSaved).mock.calls.length]).toEqual([true, 1]);
  // Leaving during the save still ends the form, but onSaved is not called, so nobody is led away
  // from where they have gone.
  const gone = await sendFrom((_, leave) => leave());
  expect([gone.isOver, vi.mocked(gone.inputs.onSaved).mock.calls.length]).toEqual([true, 0]);

  // Words written during the save outlast its answer. The form stays open with them as a change,
  // and onSaved waits for the save that includes them.
  const writing = await sendFrom((form) => form.write("text", "Draw it. Then sing."));
  expect([writing.isOver, writing.isChanged, writing.activity.text]).toEqual([
    false,
    true,
    "Draw it. Then sing.",
  ]);
  expect(writing.inputs.onSaved).not.toHaveBeenCalled();
  saveActivity.mockClear();
  await writing.save();
  const [again] = saveActivity.mock.lastCall!;
  // The id comes from the first answer, so the second save changes that activity and does not
  // create another. The text of that answer is now the former one, and the name counts as stored
  // and is left out.
  expect(again).toMatchObject({
    prompt_id: "prompt.sea",
    text: "Draw it. Then sing.",
    former: { text: "Draw it." },
  });
  expect(again).not.toHaveProperty("name");
  expect(writing.inputs.onSaved).toHaveBeenCalledOnce();
});

import { runInAction } from "mobx";
import { expect, test, vi } from "vitest";
import { startTestConsole } from "../../console/test_console";
import { dayjs, loadi18nNamespaces } from "../../strings";
import type { EditedActivity } from "../requests";

await startTestConsole();
await loadi18nNamespaces();
const { ActivityForm } = await import("./activity_form");

const formOf = (activity: EditedActivity, more: { longestInstructions?: number; isInClass?: boolean } = {}) =>
  new ActivityForm({
    activity,
    ...more,
    onSave: vi.fn<(activity: EditedActivity) => Promise<unknown>>(),
    onBack: vi.fn<() => void>(),
  });

test("instructions that were stored longer can be shortened, and hinder no other change", () => {
  const form = formOf({ name: "Sea", text: "a".repeat(30) }, { longestInstructions: 20 });
  form.write("name", "Our sea");
  form.write("text", "a".repeat(31));
  expect(form.activity).toMatchObject({ name: "Our sea", text: "a".repeat(30) });
  form.write("text", "a".repeat(25));
  expect(form.activity.text).toHaveLength(25);
});

test("a stored recording is deleted with the next save, unless a new one takes its place", async () => {
  const form = formOf({ name: "Sea", audio_instructions_url: "/files/voice.mp3" });
  runInAction(() => (form.activity.audio_instructions_url = undefined));
  await form.save();
  expect(form.inputs.onSave).toHaveBeenLastCalledWith(
    expect.objectContaining({ delete_audio_instructions: true }),
  );
  runInAction(() => Object.assign(form.voice, { audioFile: new Blob(["voice"]), audioTimer: 12_500 }));
  await form.save();
  const saved = vi.mocked(form.inputs.onSave).mock.lastCall![0];
  expect(saved).toMatchObject({ audio_duration: 12.5, audio_format: "mp3" });
  expect(saved.delete_audio_instructions).toBeUndefined();
});

test("what a colleague has changed meanwhile stays, and a second try sends all", async () => {
  const form = formOf({ prompt_id: "prompt.sea", name: "Sea", text: "Draw it." });
  const { onSave } = form.inputs;
  vi.mocked(onSave).mockRejectedValueOnce(new Error("The reply got lost."));
  form.write("text", "Paint it.");
  await form.save();
  expect(vi.mocked(onSave).mock.lastCall![0]).toMatchObject({ prompt_id: "prompt.sea", text: "Paint it." });
  expect(vi.mocked(onSave).mock.lastCall![0]).not.toHaveProperty("name");
  form.write("text", "Draw it.");
  await form.save();
  expect(onSave).toHaveBeenLastCalledWith(expect.objectContaining({ name: "Sea", text: "Draw it." }));
});

test("the start stays as a colleague has set it, and a date gives out what was saved for later", async () => {
  const tomorrow = dayjs().add(1, "day");
  const saved = async (activity: EditedActivity, start?: typeof tomorrow) => {
    const form = formOf({ prompt_id: "prompt.sea", name: "Sea", ...activity }, { isInClass: true });
    if (start) form.choice.startAt(start);
    await form.save();
    return vi.mocked(form.inputs.onSave).mock.lastCall![0];
  };
  expect(await saved({ publish_date: tomorrow.unix() })).not.toHaveProperty("scheduled_publish_date");
  expect(await saved({ is_draft: true })).toMatchObject({ is_draft: true });
  expect(await saved({ is_draft: true }, tomorrow)).toMatchObject({
    is_draft: false,
    scheduled_publish_date: tomorrow.unix(),
  });
});

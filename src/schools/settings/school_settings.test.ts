import { beforeAll, expect, test, vi } from "vitest";
import { classSettings } from "../../../service/people/class_settings";
import { DEMO } from "../../../service/people/demo";
import { startTestConsole } from "../../console/test_console";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { SCHOOL_CHOICES } from "./class_choices";

vi.mock("../../design/dialogs/ask_for_text", () => ({ askForText: async () => "UPDATE ALL CLASSES" }));

const { kivora } = await startTestConsole(["/"]);
const { openAccount } = await import("../../core/account/open_account");
const { orgDataManager } = await import("../../console/data/org_data_manager");
const { SchoolSettings } = await import("./school_settings");
const { db } = kivora.service;

beforeAll(() => openAccount({ personId: DEMO.schoolAdmin, authToken: kivora.as(DEMO.schoolAdmin).token }));

test("teachers keep what they have chosen when the answer to another choice of their school gets lost", async () => {
  const settings = new SchoolSettings({} as OpenDialog<unknown>, DEMO.school);
  const save = async (key: string) => {
    settings.open("schoolwide_settings");
    settings.choose(
      SCHOOL_CHOICES.find((choice) => choice.key === key)!,
      "false",
    );
    await settings.saveChoices();
    expect(settings.page).toBe("org_info");
  };
  const ofClass = () =>
    classSettings(db.column("SELECT settings FROM class WHERE class_id = @id", { id: DEMO.room12 })[0]!);
  await save("student_likes_enabled");
  db.change("class", { class_id: DEMO.room12, settings: { student_likes_enabled: true } });

  const { fetch } = globalThis;
  vi.stubGlobal("fetch", async (address: string, init?: RequestInit) => {
    const reply = await fetch(address, init);
    if (!address.startsWith("/api/org/default_class_settings")) return reply;
    vi.stubGlobal("fetch", fetch);
    throw new TypeError("Failed to fetch");
  });
  await save("student_comments_enabled");
  expect(ofClass()).toMatchObject({ student_likes_enabled: true, student_comments_enabled: false });
});

test("a permission that was saved without an answer shows as the school has it", async () => {
  const settings = new SchoolSettings({} as OpenDialog<unknown>, DEMO.school);
  await orgDataManager.load(DEMO.school);
  const name = "teacher_historic_data_access";
  const wanted = !settings.isAllowed(name);
  const { fetch } = globalThis;
  let looks = 0;
  // The line is still down for who looks again, which each request does twice.
  vi.stubGlobal("fetch", async (address: string, init?: RequestInit) => {
    if (address.startsWith("/api/org/edit_org_settings")) await fetch(address, init);
    if (address.startsWith("/api/org/info")) looks++;
    throw new TypeError("Failed to fetch");
  });
  await settings.allow(name, wanted);
  await expect.poll(() => looks).toBe(2);
  vi.stubGlobal("fetch", fetch);
  window.dispatchEvent(new window.Event("online"));
  await expect.poll(() => settings.isAllowed(name)).toBe(wanted);
});

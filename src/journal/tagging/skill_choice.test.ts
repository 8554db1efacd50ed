/*
 * Checks that SkillChoice reports the search text that belongs to the list on show. It goes
 * through a search without hits, a failing search and a search cleared before its reply arrives,
 * in one sequence where each step builds on the state left by the one before.
 */
import { beforeAll, expect, test, vi } from "vitest";
import { DEMO } from "../../../service/people/demo";
import { startTestConsole } from "../../console/test_console";

/**
 * The console is started before the modules below are imported, which is why those imports are
 * dynamic.
 */
const { kivora, holdReplies } = await startTestConsole();
const { openAccount } = await import("../../core/account/open_account");
const { SkillChoice } = await import("./skill_choice");

beforeAll(() => openAccount({ personId: DEMO.teacher, authToken: kivora.as(DEMO.teacher).token }));

test("the list says for what it was searched, not for what a search has failed or was given up", async () => {
  const choice = new SkillChoice({ classId: DEMO.room12 });
  const search = (text: string) => {
    choice.type(text);
    choice.searchData();
  };
  const shown = async () => {
    // Searching and clearing return no promise, so the loading flag is polled until it falls.
    await expect.poll(() => choice.isLoadingItems).toBe(false);
    return { searched: choice.searchedText, count: choice.totalSkillsCount };
  };
  await choice.load();
  const everything = await shown();
  expect(everything.count).toBeGreaterThan(0);
  const nothing = { searched: "zebras", count: 0 };
  search("zebras");
  expect(await shown()).toEqual(nothing);

  const { fetch } = globalThis;
  vi.stubGlobal("fetch", async () => new Response("", { status: 500 }));
  search("plant");
  expect(await shown()).toEqual(nothing);
  // The list is still the one for "zebras", so clearing asks for the full list. That fails too,
  // and both text and count stay.
  choice.clearSkillSearch();
  expect(await shown()).toEqual(nothing);
  vi.stubGlobal("fetch", fetch);
  // searchedText still says "zebras" after the failed clearing, which is what makes this second
  // one load again.
  choice.clearSkillSearch();
  expect(await shown()).toEqual(everything);

  // With replies held back, searchedText is still empty when the search is cleared. The clearing
  // has to go by the text last asked for, and the late "zebras" reply must not replace the full
  // list.
  const letGo = holdReplies("/api/skills/skills_info");
  search("zebras");
  choice.clearSkillSearch();
  letGo();
  expect(await shown()).toEqual(everything);
});

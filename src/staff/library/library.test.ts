/*
 * Drives the model of the library's page editor through one long sequence against a test console
 * and its service, then checks the order of rejection reasons. The steps of the first test build
 * on each other: the page, the edited text and the stored row left by one are what the next begins
 * with.
 */
import { beforeAll, expect, test } from "vitest";
import { DEMO } from "../../../service/people/demo";
import { startTestConsole } from "../../console/test_console";

const { kivora, alerts, answers, holdReplies } = await startTestConsole();
/**
 * These come by dynamic import so that they load after the console above has started.
 */
const { openAccount } = await import("../../core/account/open_account");
const { PageConfigurations } = await import("./page_configurations");
const { sortReasons } = await import("./reasons");

beforeAll(() => openAccount({ personId: DEMO.staff, authToken: kivora.as(DEMO.staff).token }));

const stored = (environment: string) =>
  kivora.service.db.all("SELECT page_id, configuration FROM library_page WHERE environment = @environment", {
    environment,
  });

test("a page is saved only where it was read", async () => {
  const pages = new PageConfigurations();
  const stop = pages.start();
  await expect.poll(() => pages.text).toContain("boards");
  expect([pages.pageId, pages.environment]).toEqual(["community", "dev_and_qa"]);

  // With the reply held, the page is already "kivora" but has no text, so this save has to end
  // without a request.
  const letGo = holdReplies("/api/admin/prompt_library/get_configuration");
  const next = pages.choose("kivora", "testing");
  await expect.poll(() => pages.pageId).toBe("kivora");
  await pages.saveTo("testing");
  letGo();
  await next;
  expect(stored("testing")).toEqual([]);

  pages.edit('{"title": "Lessons",}');
  await pages.saveTo("testing");
  expect(alerts.at(-1)).toBe("JSON Syntax Error: Invalid config -- please check your json syntax.");
  pages.edit('{"title": "Lessons"}');
  // Nobody agrees to lose it.
  await pages.choose("community", "testing");
  expect([pages.pageId, pages.isModified]).toEqual(["kivora", true]);
  await pages.saveTo("testing");
  expect(stored("testing")).toEqual([{ page_id: "kivora", configuration: '{"title": "Lessons"}' }]);
  expect(pages.isModified).toBe(false);

  // The row changes behind the model's back, so the copy read before the save differs from the one
  // it opened with.
  const ofColleague = { environment: "testing", page_id: "kivora", configuration: '{"title": "Games"}' };
  kivora.service.db.put("library_page", ofColleague);
  pages.edit('{"title": "Songs"}');
  await pages.saveTo("testing");
  expect(alerts.at(-1)).toMatch(/^Replace the changes of a colleague/);
  expect(stored("testing")).toEqual([{ page_id: "kivora", configuration: ofColleague.configuration }]);

  // The first question is agreed to and the second isn't, so prod stays empty.
  answers.push("ok", "cancel");
  await pages.push();
  expect(alerts.slice(-2).join()).toMatch(/Have you tested.*Are you sure/);
  expect(stored("prod")).toEqual([]);
  stop();
});

test.each([
  ["picture other copyright", "copyright picture other"],
  ["picture copyright", "copyright picture"],
])("the reasons %s stand as %s", (codes, sorted) => {
  expect(sortReasons(codes.split(" ")).join(" ")).toBe(sorted);
});

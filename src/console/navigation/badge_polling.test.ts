import { expect, test, vi } from "vitest";
import { demoItemId } from "../../../service/journal/demo";
import { DEMO } from "../../../service/people/demo";
import { startTestConsole } from "../test_console";

const { kivora, address } = await startTestConsole();
const limits = await import("../constants/limits");
vi.doMock("../constants/limits", () => ({ ...limits, BADGE_POLL_INTERVAL_MS: 20 }));
const { loadDashboard } = await import("../account/dashboard");
const { accountStore } = await import("../../core/account/account_store");
const { openAccount } = await import("../../core/account/open_account");
const { flagStore } = await import("../../core/flags/flag_store");
const { badgeCountsService } = await import("./badge_counts_service");
const { fetchNotificationData, pollBadgeCounts, renewMenu } = await import("./badge_polling");
const { router } = await import("../router/console_router");
const { MenuController } = await import("./menu_controller");

/** The service asks for a slower pace than a test has time for. */
function hurry(): void {
  const { fetch } = globalThis;
  vi.stubGlobal("fetch", async (address: string, init?: RequestInit) => {
    const reply = await fetch(address, init);
    if (!address.startsWith("/api/poll/")) return reply;
    return new Response((await reply.text()).replace(/"interval":\d+/, '"interval":20'));
  });
}

test("the unread numbers follow what happens at other devices", async () => {
  const { token } = kivora.as(DEMO.teacher);
  await openAccount({ personId: DEMO.teacher, authToken: token, role: "teacher" });
  await loadDashboard();
  const count = () => badgeCountsService.getTotalUnreadCount("teacher");
  const before = count();
  hurry();
  // A failed question about the flag isn't the end.
  vi.spyOn(flagStore, "ask").mockRejectedValueOnce(new Error("Lost"));
  const stop = pollBadgeCounts();
  const approve = (status: number) =>
    kivora.service.db.run("UPDATE item SET approval_status = @status WHERE item_id = @id", {
      status,
      id: demoItemId(1),
    });
  approve(0);
  await expect.poll(count).toBe(before + 1);
  approve(1);
  await expect.poll(count).toBe(before);
  stop();
});

test("a class that somebody has just been given comes into the open menu, and moves none of the others", async () => {
  const { token: authToken } = kivora.as(DEMO.teacher);
  await openAccount({ personId: DEMO.teacher, authToken, role: "teacher" });
  const menu = new MenuController();
  const row = { class_id: DEMO.room3, person_id: DEMO.teacher, role: "teacher", join_date: 0 } as const;
  kivora.service.db.put("class_member", row);
  // Nobody has asked for it, so nobody is to hear that it didn't come.
  const { fetch } = globalThis;
  vi.stubGlobal("fetch", async (address: string, init?: RequestInit) => {
    if (address.startsWith("/api/auth/")) throw new TypeError("Failed to fetch");
    return fetch(address, init);
  });
  await renewMenu();
  expect([menu.lateMenuItems, accountStore.loadAuthRequest.error]).toEqual([[], undefined]);
  vi.stubGlobal("fetch", fetch);
  await renewMenu();
  const labels = [menu.menuItems, menu.lateMenuItems].map((items) => items.map(({ label }) => label));
  expect(labels).toEqual([["Room 12", "Reading Club"], ["Room 3"]]);
});

test.each([
  ["person", () => ({ personId: DEMO.coteacher, authToken: kivora.as(DEMO.coteacher).token })],
  [
    "class device without a name",
    () => ({ classId: DEMO.room3, authToken: kivora.asClass(DEMO.room3).token }),
  ],
])(
  "the page of a %s closes once the service has signed it out, when nobody works there",
  async (_, signIn) => {
    router.location.setPath("/class/7").setSearch({});
    await openAccount(signIn());
    expect(await fetchNotificationData()).toMatchObject({ is_poll_enabled: true });
    const finishWork = router.location.addLeaveGuard(({ isClosing }) => !isClosing);
    kivora.service.db.run("DELETE FROM session");
    for (const _again of [1, 2]) expect(await fetchNotificationData()).toBeNull();
    expect(address()).toBe("/class/7");
    finishWork();
    await fetchNotificationData();
    await expect.poll(address).toMatch(/^\/logout\/\/class\/7\?/);
  },
);

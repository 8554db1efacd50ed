// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { accountStore } from "../../core/account/account_store";
import { setLtiLaunchId } from "../../core/account/lti_launch";
import { browserHistory } from "../../core/routing/history";
import { defineScreen, ScreenController } from "../screen";
import type { NextPlace } from "./console_location";
import type { RouteTable } from "./console_route";
import { ConsoleRouter } from "./console_router";

/**
 * Journal of what screens do, in order: opening, leaving and asking ahead. It starts empty for
 * each test, but then gets "open / {}" from the start page, which counts of all openings include.
 */
const visits: string[] = [];

class Visit extends ScreenController {
  override start(): void {
    visits.push(`open ${this.route.pattern} ${JSON.stringify(this.route.params)}`);
    this.onLeave(() => visits.push(`leave ${this.route.pattern}`));
  }
}

/**
 * Lets the "/slow" guard through. Each time that guard is asked it puts its own resolver here, so
 * a call answers the latest question.
 */
let letIn = (): void => {};

/** Without a connection the first times. */
let failures = 0;
async function screenOverNetwork() {
  // With 2 the first two loads throw and the third succeeds. The count sinks below zero
  // afterwards, which still lets every load through.
  if (failures-- > 0) throw new Error("Failed to fetch dynamically imported module");
  return screen;
}

const screen = defineScreen(Visit, () => null);
/**
 * One object under two patterns below, so both lead to the same screen. `classId` is not among its
 * own parameters, so another class isn't a change the screen handles itself.
 */
const journal = { screen, ownParams: ["folderId", "studentId"] };
const table: RouteTable = {
  "/": { screen },
  "/class/:classId/activities/": { redirectTo: ({ classId }) => `/class/${classId}/activities/calendar` },
  "/class/:classId/activities/:subpath*?": { screen, ownParams: ["subpath"] },
  "/logout/:continueUrl?": { screen },
  "/library": { screen, reloadOnSearch: false },
  "/slow": {
    screen: defineScreen(Visit, () => null, { prepare: () => visits.push("ask ahead") }),
    guard: () => new Promise<void>((done) => (letIn = done)),
  },
  "/far": { screen: screenOverNetwork },
  "/refused": { screen, guard: () => Promise.reject(new Error("no")) },
  "/item/new/class/:classId": { screen },
  "/item/new/token/:token": { screen },
  "/class/:classId/folder/:folderId/:studentId?": journal,
  "/class/:classId/:studentId?": journal,
};

let router: ConsoleRouter;
const places: [pattern: string, params: object][] = [];
const refusals: { error: unknown; tryAgain: () => void }[] = [];

beforeEach(() => {
  visits.length = 0;
  refusals.length = 0;
  places.length = 0;
  // Comes before the router is made, since a location reads its first address from the hash in its
  // constructor.
  window.history.replaceState(null, "", "/#/");
  router = new ConsoleRouter();
  router.connect(table, {
    locationChanged() {},
    routeSucceeded() {},
    arrived: ({ pattern, pathParams }) => places.push([pattern, pathParams]),
    routeFailed: (error, tryAgain) => refusals.push({ error, tryAgain }),
  });
  router.start();
});
afterEach(() => router.dispose());

/**
 * Moves are committed in a microtask, and guards and loaders answer by promise, so a test has to
 * wait before it looks at the result.
 */
const settle = () => new Promise((done) => setTimeout(done, 5));

async function go(path: string, search = {}): Promise<void> {
  // Both changes fall into one move. The default `{}` also clears whatever search part the last
  // address had.
  router.location.setPath(path).setSearch(search);
  await settle();
}

test("an unknown path goes to the start", async () => {
  await go("/nowhere");
  expect(window.location.hash).toBe("#/");
});

test("a screen keeps its place while its own sub-path or search part changes", async () => {
  // The redirect adds "calendar", so the screen opens with that as its `subpath`. The next move
  // changes only `subpath`, which the route lists in `ownParams`.
  await go("/class/7/activities/");
  await go("/class/7/activities/list");
  expect(router.current?.params.subpath).toBe("list");
  await go("/library", { page: 1 });
  await go("/library", { q: "sun", community: true });
  // `setSearch` replaces the whole search part, so `page` is gone. Values come back as text: true
  // was written into the address and is read as "true".
  expect(router.current?.params).toEqual({ q: "sun", community: "true" });
  expect(visits.filter((visit) => visit.startsWith("open"))).toEqual([
    "open / {}",
    'open /class/:classId/activities/:subpath*? {"classId":"7","subpath":"calendar"}',
    'open /library {"page":"1"}',
  ]);
  // The start, the activities and the library. Neither the change to "list" nor the second search
  // counts as another arrival.
  expect(places).toHaveLength(3);
});

test("a screen keeps its place from one of its patterns to another", async () => {
  await go("/class/7/sam");
  await go("/class/7/folder/art/sam");
  await go("/class/7");
  expect(router.current).toMatchObject({ pattern: "/class/:classId/:studentId?", params: { classId: "7" } });
  // The parameter must be absent: one left over from the folder pattern would make the screen
  // believe that the folder is still open.
  expect(router.current?.params).not.toHaveProperty("folderId");
  // Each counts as a visit of its own.
  expect(places.slice(1)).toEqual([
    ["/class/:classId/:studentId?", { classId: "7", studentId: "sam" }],
    ["/class/:classId/folder/:folderId/:studentId?", { classId: "7", folderId: "art", studentId: "sam" }],
    ["/class/:classId/:studentId?", { classId: "7" }],
  ]);
  expect(visits.filter((visit) => visit.startsWith("open"))).toHaveLength(2);
});

test("a screen that can't be drawn follows no address, not even its own", async () => {
  await go("/class/7/sam");
  router.screen!.isBroken = true;
  await go("/class/7/amy");
  await go("/class/7");
  // The first opening is for sam. The broken screen can't take over amy's address, so a second one
  // opens, and that one, being intact, keeps its place for the last move.
  expect(visits.filter((visit) => visit.startsWith("open /class"))).toHaveLength(2);
});

test("a reload makes the screen anew, with the search part that comes along", async () => {
  await go("/library");
  // Both calls join the same pending move, and `setSearch` leaves its `isReload` set. Without the
  // reload this route would keep its screen, as `reloadOnSearch` is false.
  router.location.reload().setSearch({ activity: "3" });
  await settle();
  expect(visits.at(-1)).toBe('open /library {"activity":"3"}');
});

test("another class is another visit", async () => {
  await go("/class/7/activities/list");
  await go("/class/8/activities/list");
  // The old screen is left before the new one opens, so what it holds is given back before its
  // successor starts.
  expect(visits.slice(-2)).toEqual([
    "leave /class/:classId/activities/:subpath*?",
    'open /class/:classId/activities/:subpath*? {"classId":"8","subpath":"list"}',
  ]);
});

test("while the guard decides a screen only asks ahead", async () => {
  await go("/slow");
  expect(visits.at(-1)).toBe("ask ahead");
  // The screen before stays current as long as the guard hasn't answered; nothing of "/slow" is
  // opened yet.
  expect(router.isOpening).toBe(true);
  letIn();
  await settle();
  expect(visits.at(-1)).toBe("open /slow {}");
  expect(router.isOpening).toBe(false);
});

test("a guard that answers late opens nothing", async () => {
  await go("/slow");
  await go("/library");
  // Resolves the guard of a move that "/library" has since overtaken, so its answer must no longer
  // count.
  letIn();
  await settle();
  expect(router.current?.pattern).toBe("/library");
});

test("whoever turns back on the way elsewhere finds the screen as it was", async () => {
  await go("/class/7/sam");
  await go("/slow");
  await go("/class/7/amy");
  letIn();
  await settle();
  expect(router.current?.params).toEqual({ classId: "7", studentId: "amy" });
  // The class screen was never left, because "/slow" hadn't opened yet. It therefore takes amy as
  // a change of its own parameter, and the late answer of the guard changes nothing.
  expect(visits.filter((visit) => visit.startsWith("open /class"))).toHaveLength(1);
});

test("the launch of a learning platform stays in the address, whoever moves", async () => {
  setLtiLaunchId("launch-1");
  await go("/library", { q: "sun" });
  expect(window.location.hash).toBe("#/library?q=sun&lti_launch_id=launch-1");
  // Goes past the router's location, as a plain link would, with an address that lacks the launch.
  // The location adds it and replaces the entry it has just followed.
  browserHistory.push({ pathname: "/", hash: "#/class/7" });
  await settle();
  expect(window.location.hash).toBe("#/class/7?lti_launch_id=launch-1");
  // The launch is kept outside the router, so it would otherwise turn up in the addresses of the
  // tests that follow.
  setLtiLaunchId(null);
});

test("a refused route leaves the screen on show", async () => {
  await go("/refused");
  expect(router.current?.pattern).toBe("/");
  expect(refusals).toHaveLength(1);
});

test("a screen that vetoes is not left, neither by a link nor by the back button", async () => {
  await go("/class/1");
  await go("/library");
  let goOn = () => {};
  const veto = vi.fn<(next: NextPlace) => boolean>((next) => {
    // Keeps the `goOn` of the latest question. The one from the back button, which comes second,
    // is the one called below.
    ({ goOn } = next);
    return false;
  });
  const release = router.location.addLeaveGuard(veto);
  await go("/slow");
  expect(window.location.hash).toBe("#/library");
  window.history.back();
  // The browser reports a step back only later, hence the polling. The first question came from
  // the move to "/slow".
  await expect.poll(() => veto).toHaveBeenCalledTimes(2);
  expect(window.location.hash).toBe("#/library");
  expect(router.location.path).toBe("/library");
  // Has to come before `goOn`, which only steps back in the history: the location then asks its
  // guards once more, and this one would refuse again.
  release();
  // Whoever leaves after all has gone back: the next step leads further, not to what they have left.
  const { length } = window.history;
  goOn();
  await expect.poll(() => window.location.hash).toBe("#/class/1");
  // The vetoed step back pushed "/library" again behind "/class/1", in place of the entry it had
  // left. Going on steps back over it, so the number of entries stays as it was.
  expect(window.history.length).toBe(length);
});

test("a screen that vetoes isn't left for another part of the page either", async () => {
  await go("/library", { q: "sun" });
  let goOn = () => {};
  const release = router.location.addLeaveGuard((next) => {
    ({ goOn } = next);
    return next.path !== "/c/conv.1";
  });
  browserHistory.push("/c/conv.1?from=class");
  // Checked without waiting: the location hears of the push at once and writes its own address
  // back.
  expect(window.location.pathname + window.location.hash).toBe("/#/library?q=sun");
  release();
  goOn();
  expect(window.location.pathname + window.location.search).toBe("/c/conv.1?from=class");
  // The start and the library. Putting the address back has opened no screen anew.
  expect(visits.filter((visit) => visit.startsWith("open"))).toHaveLength(2);
});

test("whoever is led to another part of the page isn't led back by what was still to change about the address", async () => {
  await go("/library", { q: "sun" });
  // Only scheduled here. The push on the next line comes before the microtask that commits it,
  // which then finds another part of the page on show and writes nothing.
  router.location.setSearch({}).replace();
  browserHistory.push("/district/district.1/settings");
  await settle();
  expect(window.location.pathname).toBe("/district/district.1/settings");
});

test("a move fails without a connection, and can be made up for until the person is elsewhere", async () => {
  vi.spyOn(navigator, "onLine", "get").mockReturnValue(false);
  // The next ten loads fail. Setting the count back to 0 further down stands for the connection
  // coming back.
  failures = 10;
  await go("/far");
  expect(router.current?.pattern).toBe("/");
  failures = 0;
  refusals[0]!.tryAgain();
  await settle();
  expect(router.current?.pattern).toBe("/far");

  await go("/library");
  // The same function that has just worked must do nothing now, since the person has moved on to
  // the library since the failure.
  refusals[0]!.tryAgain();
  await settle();
  expect(router.current?.pattern).toBe("/library");
});

test("a path is written as browsers do, so that the same one is no new move", async () => {
  await go("/class/Räume 1/activities/list");
  // Changes only the page's own search part. The hash is the escaped form the browser gave it,
  // with "R%C3%A4ume%201", and the location keeps its path in that form too, so it finds nothing
  // new.
  browserHistory.replace({ search: "?class=5", hash: window.location.hash });
  await settle();
  expect(visits.filter((visit) => visit.startsWith("open"))).toHaveLength(2);
  expect(router.current?.params.classId).toBe("Räume 1");
});

test("a sign-in leads back to our own screens only", () => {
  const own = "/class/7/activities/list?x=1";
  // In turn an unknown path, one that would sign out again, an address with a host but no scheme,
  // one with a scheme, and one that starts without a slash.
  const others = ["/nowhere", "/logout/%2Flibrary", "//evil.test", `https:${own}`, `evil.test${own}`];
  expect([own, ...others].filter((address) => router.canReturnTo(address))).toEqual([own]);
});

test("a return path survives as one part of the address", async () => {
  // The slash is written as "%2F" and stays so in the path, so it doesn't split the class into two
  // parts. Only the parameter handed to the screen is decoded.
  await go(`/class/${encodeURIComponent("a/b")}/activities/list`);
  expect(router.current?.params.classId).toBe("a/b");
});

test("nobody comes back into a post that was left, be it by Back or by a sign-in", async () => {
  // The middle address is a post in the making. When `isCreativeToolsURL` answers true for the
  // address on show, the next move replaces its history entry instead of adding one behind it.
  for (const path of ["/library", "/item/new/class/7", "/library"]) await go(path);
  window.history.back();
  await expect.poll(() => window.location.hash).toBe("#/");
  expect(router.canReturnTo("/item/new/class/7")).toBe(false);
  expect(router.canReturnTo("/item/new/token/f00")).toBe(true);
});

test("Back leads whoever comes next to their own home", async () => {
  const personId = vi.spyOn(accountStore, "personId", "get").mockReturnValue("person.a");
  await go("/library");
  // The entry for "/library" already carries "person.a" in its state. Going back finds that name
  // beside "person.b", so the location shows "/" instead of the library.
  personId.mockReturnValue("person.b");
  await go("/class/7");
  window.history.back();
  await expect.poll(() => window.location.hash).toBe("#/");
  // The getter belongs to the shared store, so later tests would otherwise still find "person.b"
  // signed in.
  personId.mockRestore();
});

test("what a screen opens too late ends at once", () => {
  class Late extends ScreenController {
    open = (end: () => void) => this.onLeave(end);
  }
  const late = new Late({ pattern: "/", params: {} });
  const end = vi.fn<() => void>();
  late.open(end);
  expect(end).not.toHaveBeenCalled();
  late.dispose();
  late.open(end);
  // Once from `dispose`, which ends what was registered before, and once from the second `open`,
  // which finds the controller already disposed.
  expect(end).toHaveBeenCalledTimes(2);
});

// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test } from "vitest";
import { defineScreen, ScreenController } from "../screen";
import type { RouteTable } from "./console_route";
import { ConsoleRouter } from "./console_router";

const visits: string[] = [];

class Visit extends ScreenController {
  override start(): void {
    visits.push(`open ${this.route.pattern} ${JSON.stringify(this.route.params)}`);
    this.onLeave(() => visits.push(`leave ${this.route.pattern}`));
  }
}

let letIn = (): void => {};

const screen = () => Promise.resolve({ default: defineScreen(Visit, () => null) });
const table: RouteTable = {
  "/": { screen },
  "/class/:classId/activities/": { redirectTo: ({ classId }) => `/class/${classId}/activities/calendar` },
  "/class/:classId/activities/:subpath*?": { screen, reactRouterParams: ["subpath"] },
  "/library": { screen, reloadOnSearch: false },
  "/slow": { screen, guard: () => new Promise<void>((done) => (letIn = done)) },
  "/refused": { screen, guard: () => Promise.reject(new Error("no")) },
};

let router: ConsoleRouter;
const failures: unknown[] = [];

beforeEach(() => {
  visits.length = 0;
  failures.length = 0;
  window.history.replaceState(null, "", "/#/");
  router = new ConsoleRouter(table, {
    locationChanged() {},
    routeStarts() {},
    routeSucceeded() {},
    routeFailed: (error) => failures.push(error),
  });
  router.start();
});
afterEach(() => router.dispose());

const settle = () => new Promise((done) => setTimeout(done, 5));

async function go(path: string, search = {}): Promise<void> {
  router.location.setPath(path).setSearch(search);
  await settle();
}

test("an unknown path goes to the start", async () => {
  await go("/nowhere");
  expect(window.location.hash).toBe("#/");
});

test("a screen keeps its place while its own sub-path or search part changes", async () => {
  await go("/class/7/activities/");
  await go("/class/7/activities/list");
  expect(router.current?.params.subpath).toBe("list");
  await go("/library", { page: 1 });
  await go("/library", { q: "sun", community: true });
  expect(router.current?.params).toEqual({ q: "sun", community: "true" });
  expect(visits.filter((visit) => visit.startsWith("open"))).toEqual([
    "open / {}",
    'open /class/:classId/activities/:subpath*? {"classId":"7","subpath":"calendar"}',
    'open /library {"page":"1"}',
  ]);
});

test("another class is another visit", async () => {
  await go("/class/7/activities/list");
  await go("/class/8/activities/list");
  expect(visits.slice(-2)).toEqual([
    "leave /class/:classId/activities/:subpath*?",
    'open /class/:classId/activities/:subpath*? {"classId":"8","subpath":"list"}',
  ]);
});

test("a guard that answers late opens nothing", async () => {
  await go("/slow");
  await go("/library");
  letIn();
  await settle();
  expect(router.current?.pattern).toBe("/library");
});

test("a refused route leaves the screen on show", async () => {
  await go("/refused");
  expect(router.current?.pattern).toBe("/");
  expect(failures).toHaveLength(1);
});

test("a screen that vetoes is not left, neither by a link nor by the back button", async () => {
  await go("/library");
  const release = router.location.addLeaveGuard(() => false);
  await go("/slow");
  expect(window.location.hash).toBe("#/library");
  window.history.back();
  await new Promise((done) => setTimeout(done, 50));
  expect(window.location.hash).toBe("#/library");
  expect(router.location.path).toBe("/library");
  release();
});

test("a return path survives as one part of the address", async () => {
  await go(`/class/${encodeURIComponent("a/b")}/activities/list`);
  expect(router.current?.params.classId).toBe("a/b");
});

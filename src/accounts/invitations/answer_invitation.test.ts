// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test } from "vitest";
import { tellFailuresWith } from "../../console/alerts/or_tell";
import { beginConsole } from "../../console/lifetime";
import { router } from "../../console/router/console_router";
import { defineScreen, ScreenController } from "../../console/screen";
import { HttpError } from "../../core/api/api_error";
import { answerInvitationScreen } from "./answer_invitation";
import type { InvitationKind } from "./invitation_kind";

const screen = defineScreen(ScreenController, () => null);
/**
 * Only params and check are given, hence the cast: the check always rejects, so no question or
 * answer is reached.
 */
const invitation = answerInvitationScreen({
  params: () => ({}),
  check: () => Promise.reject(new HttpError({ status: 500, statusText: "" })),
} as unknown as InvitationKind);

/**
 * Real time, not fake timers: 5 ms let pending promises and the change of route run through.
 */
const settle = () => new Promise((done) => setTimeout(done, 5));
/**
 * Closes the alert that is being shown. Until the test calls it, the screen stays waiting in its
 * error path.
 */
let closeAlert: (() => void) | undefined;
let ends: (() => void)[];

beforeEach(() => {
  ends = [
    beginConsole(),
    tellFailuresWith(() => new Promise<void>((done) => (closeAlert = done))),
    () => router.dispose(),
  ];
  // The guard never resolves, so the path is already /slow while its screen never gets ready.
  const slow = { screen, guard: () => new Promise<void>(() => {}) };
  router.connect(
    { "/": { screen }, "/invitation": { screen: invitation }, "/slow": slow },
    { locationChanged() {}, routeSucceeded() {}, routeFailed() {} },
  );
  router.start();
});
afterEach(() => ends.forEach((end) => end()));

test.each([
  ["leads home", [], "/"],
  ["leads nobody home who has gone on, though the next screen isn't ready", ["/slow"], "/slow"],
])("the alert of an invitation that didn't come %s", async (_, ways, place) => {
  for (const path of ["/invitation", ...ways]) {
    router.location.setPath(path);
    await settle();
  }
  // The alert is closed only after going on, which is the order that the second case is about.
  closeAlert!();
  await settle();
  expect(router.location.path).toBe(place);
});

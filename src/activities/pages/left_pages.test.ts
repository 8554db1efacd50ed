/*
 * Checks that a page left while its first request is still open doesn't lead people elsewhere when
 * that request fails. Each case signs in a teacher, holds back the reply, starts the page's
 * controller, moves to a class, disposes of the controller and only then lets the request fail.
 * The address has to stay that of the class.
 */
import { afterEach, expect, test, vi } from "vitest";
import { DEMO } from "../../../service/people/demo";
import type { SignedInPerson } from "../../core/records/sign_in";
import { startTestConsole } from "../../console/test_console";

/**
 * Static imports would run before this call, so the modules below are imported dynamically once
 * the test console has started.
 */
const { kivora, address } = await startTestConsole(["/", "/class/:classId/:studentId?"]);
const { completeSignIn } = await import("../../console/account/sign_in");
const { features } = await import("../../console/features");
const { router } = await import("../../console/router/console_router");
const { LibraryController } = await import("../library/library_controller");
const { default: studentLink } = await import("./student_link_screen");

Object.assign(features, { authCheckService: { checkAuth: () => Promise.resolve() } });
const { fetch } = globalThis;
afterEach(() => vi.stubGlobal("fetch", fetch));

test.each([
  ["the library", LibraryController],
  ["a student's link", studentLink.Controller],
])("whoever leaves %s before it has failed stays where they are", async (_, Controller) => {
  const account = { person: { person_id: DEMO.teacher }, user_token: kivora.as(DEMO.teacher).token };
  await new Promise<void>((done, fail) => {
    void completeSignIn(account as SignedInPerson, "teacher", done).catch(fail);
  });
  let fail = () => {};
  const hasFailed = new Promise<Response>((done) => {
    fail = () => done(new Response("", { status: 500 }));
  });
  // The body of a Response can be read only once, so each request gets its own clone of the late
  // reply.
  const asked = vi.fn<() => Promise<Response>>(() => hasFailed.then((reply) => reply.clone()));
  vi.stubGlobal("fetch", asked);
  const page = new Controller({ pattern: "", params: { linkId: "link" } });
  page.start();
  await expect.poll(() => asked).toHaveBeenCalled();
  router.location.setPath(`/class/${DEMO.room3}`);
  page.dispose();
  fail();
  // A wrong redirect would come after the failure, so it gets 100 ms to show itself before the
  // address is compared.
  await new Promise((done) => setTimeout(done, 100));
  expect(address()).toBe(`/class/${DEMO.room3}`);
});

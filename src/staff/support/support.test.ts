/*
 * Checks that a class look-up which fails after its screen was left raises no alert.
 */
import { beforeAll, expect, test } from "vitest";
import { DEMO } from "../../../service/people/demo";
import { startTestConsole } from "../../console/test_console";

const { kivora, alerts, holdReplies } = await startTestConsole();
const { openAccount } = await import("../../core/account/open_account");
const { default: classScreen } = await import("./class_screen");

beforeAll(() => openAccount({ personId: DEMO.staff, authToken: kivora.as(DEMO.staff).token }));

test("whoever has gone on hears nothing of a look-up in vain, and isn't led back", async () => {
  // Held back so that dispose surely comes before the reply.
  const letGo = holdReplies("/api/support/get_class_data");
  const visit = new classScreen.Controller({ pattern: "", params: { classId: "class.nowhere" } });
  visit.start();
  visit.dispose();
  letGo();
  // Leaves the released reply time to run through the controller's error path before the alerts
  // are read.
  await new Promise((resolve) => setTimeout(resolve, 100));
  expect(alerts).toEqual([]);
});

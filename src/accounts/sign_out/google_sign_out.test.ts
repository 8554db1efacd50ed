import { expect, test, vi } from "vitest";
import { DEMO } from "../../../service/school/demo";
import { startTestConsole } from "../../console/test_console";

const { kivora, services } = await startTestConsole();
const { accountStore } = await import("../../core/account/account_store");
await import("./google_sign_out");

test("who signs out is forgotten at Google, too", async () => {
  await accountStore.login({ personId: DEMO.teacher, authToken: kivora.as(DEMO.teacher).token });
  localStorage.setItem("_guid", "google.7");
  await services.accountService.logout();
  await vi.waitFor(() => expect(localStorage.getItem("_guid")).toBeNull());
});

import { expect, test, vi } from "vitest";
import { DEMO } from "../../../service/school/demo";
import { startTestConsole } from "../../console/test_console";

const { kivora } = await startTestConsole();
const { accountService } = await import("../../console/account/account_service");
const { accountStore } = await import("../../core/account/account_store");
const { signOutOfGoogleToo } = await import("./google_sign_out");
signOutOfGoogleToo();

test("who signs out is forgotten at Google, too", async () => {
  await accountStore.login({ personId: DEMO.teacher, authToken: kivora.as(DEMO.teacher).token });
  localStorage.setItem("_guid", "google.7");
  await accountService.logout();
  await vi.waitFor(() => expect(localStorage.getItem("_guid")).toBeNull());
});

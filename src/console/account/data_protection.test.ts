import { beforeEach, expect, test, vi } from "vitest";
import { setFeatureFlag } from "../../../service/core/feature_flags";
import { DEMO } from "../../../service/school/demo";
import { startTestConsole } from "../test_console";

const { kivora, alerts, address } = await startTestConsole();
const { accountService } = await import("./account_service");
const { router } = await import("../router/console_router");
const { accountStore } = await import("../../core/account/account_store");
const { features } = await import("../features");
const { MODAL_DISMISS_REASONS } = await import("../dialogs/dialog_list");
const { getDataProtectionsRequirementsObject } = await import("./data_protection");

const ask = vi.fn<(requirements: object) => Promise<string>>();
features.openDataProtectionOnCreateAccountModal = (requirements) => ({ result: ask(requirements) }) as never;
const DASHBOARD = "/api/person/teacher/get_dashboard_info_v3";
const isAsked = async (person: string) =>
  "data_protections" in (await kivora.as(person).get(DASHBOARD)).response;

/** In a country that wants consents, a teacher signs in who has given none. */
async function openAs(personId: string, answer: Promise<string>): Promise<void> {
  answer.catch(() => {});
  ask.mockReturnValueOnce(answer);
  await accountStore.login({ personId, authToken: kivora.as(personId).token });
  await accountService.loadDashboard();
}

beforeEach(() => {
  setFeatureFlag(kivora.service, "spoof_country_of_origin", "FR");
  router.location.setPath("/class/7").setSearch({});
  ask.mockReset();
});

test("an account is asked once for the consents that its country wants", async () => {
  let agree = (_consents: string) => {};
  await openAs(DEMO.coteacher, new Promise((resolve) => (agree = resolve)));
  await accountService.loadDashboard();
  expect(ask).toHaveBeenCalledExactlyOnceWith({ parental_consent: true, tos_and_privacy_policy: true });
  agree("parental_consent,tos_and_privacy_policy");
  await vi.waitFor(async () => expect(await isAsked(DEMO.coteacher)).toBe(false));
  expect(address()).toBe("/class/7");
});

test.each<[string, answer: () => Promise<string>, place: string]>([
  ["goes back", () => Promise.reject(new Error("back")), "/logout//class/7"],
  ["agrees to nothing", () => Promise.resolve(""), "/logout//class/7"],
  // oxlint-disable-next-line typescript/prefer-promise-reject-errors
  ["is signed out meanwhile", () => Promise.reject(MODAL_DISMISS_REASONS.page_left), "/class/7"],
])("who %s has not agreed", async (_, answer, place) => {
  await openAs(DEMO.newTeacher, answer());
  await new Promise((resolve) => setTimeout(resolve));
  expect(address().split("?")[0]).toBe(place);
  expect([await isAsked(DEMO.newTeacher), alerts]).toEqual([true, []]);
});

test("who goes back instead of answering is asked again on the next screen", async () => {
  // oxlint-disable-next-line typescript/prefer-promise-reject-errors
  await openAs(DEMO.newTeacher, Promise.reject(MODAL_DISMISS_REASONS.page_left));
  ask.mockResolvedValueOnce("parental_consent,tos_and_privacy_policy");
  router.location.setPath("/");
  await vi.waitFor(async () => expect(await isAsked(DEMO.newTeacher)).toBe(false));
  expect(ask).toHaveBeenCalledTimes(2);
});

test("families are not asked to speak for other children", () => {
  const both = { parental_consent: true, tos_and_privacy_policy: true };
  expect(getDataProtectionsRequirementsObject(both, true)).toEqual({ tos_and_privacy_policy: true });
  expect(getDataProtectionsRequirementsObject({ parental_consent: true }, true)).toBeNull();
});

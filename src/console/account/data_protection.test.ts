/*
 * Puts the consent question to teachers against a test service, with the dialog replaced by a mock
 * that hands back prepared answers. Opening an account and loading its dashboard brings the
 * question up; the tests then look at the address, the alerts and what the service still wants to
 * ask. The last test calls the requirements function by itself, without any account.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { setFeatureFlag } from "../../../service/core/feature_flags";
import { DEMO } from "../../../service/people/demo";
import { startTestConsole } from "../test_console";

const { kivora, alerts, address } = await startTestConsole();
/**
 * Imported dynamically, since static imports would be evaluated before the test console has
 * started.
 */
const { loadDashboard } = await import("./dashboard");
const { openAccount } = await import("../../core/account/open_account");
const { router } = await import("../router/console_router");
const { features } = await import("../features");
const { getDataProtectionsRequirementsObject } = await import("./data_protection");

interface Answer {
  result: Promise<string | undefined>;
  isTakenAway?: boolean;
}
/**
 * Without an argument the result is undefined, as when somebody goes back; an empty string means
 * that they agreed to nothing. Both are falsy, so neither is sent to the service.
 */
const answer = (result?: string): Answer => ({ result: Promise.resolve(result) });
const TAKEN_AWAY: Answer = { ...answer(), isTakenAway: true };

const ask = vi.fn<(requirements: object) => Answer>();
features.openDataProtectionOnCreateAccountModal = ask as never;
const DASHBOARD = "/api/person/teacher/get_dashboard_info_v3";
/**
 * The service leaves the key out of the dashboard once no consent is open, so its presence alone
 * is the answer.
 */
const isAsked = async (person: string) =>
  "data_protections" in (await kivora.as(person).get(DASHBOARD)).response;

/** In a country that wants consents, a teacher signs in who has given none. */
async function openAs(personId: string, own: Answer): Promise<void> {
  // Has to be in place before the dashboard loads, because that load opens the dialog and takes
  // the answer.
  ask.mockReturnValueOnce(own);
  await openAccount({ personId, authToken: kivora.as(personId).token });
  await loadDashboard();
}

beforeEach(() => {
  setFeatureFlag(kivora.service, "spoof_country_of_origin", "FR");
  router.location.setPath("/class/7").setSearch({});
  ask.mockReset();
});

test("an account is asked once for the consents that its country wants", async () => {
  let agree = (_consents: string) => {};
  // The promise stays pending until `agree` is called, so the second load below meets a question
  // that is still open and must not ask another.
  await openAs(DEMO.coteacher, { result: new Promise((resolve) => (agree = resolve)) });
  await loadDashboard();
  expect(ask).toHaveBeenCalledExactlyOnceWith({ parental_consent: true, tos_and_privacy_policy: true });
  agree("parental_consent,tos_and_privacy_policy");
  await expect.poll(() => isAsked(DEMO.coteacher)).toBe(false);
  expect(address()).toBe("/class/7");
});

test.each<[string, own: Answer, place: string]>([
  ["goes back", answer(), "/logout//class/7"],
  ["agrees to nothing", answer(""), "/logout//class/7"],
  ["is signed out meanwhile", TAKEN_AWAY, "/class/7"],
])("who %s has not agreed", async (_, own, place) => {
  await openAs(DEMO.newTeacher, own);
  // One turn of the timers lets the callbacks waiting for the answer run before the address is
  // read.
  await new Promise((resolve) => setTimeout(resolve));
  expect(address().split("?")[0]).toBe(place);
  expect([await isAsked(DEMO.newTeacher), alerts]).toEqual([true, []]);
});

test("who goes back instead of answering is asked again on the next screen", async () => {
  await openAs(DEMO.newTeacher, TAKEN_AWAY);
  ask.mockReturnValueOnce(answer("parental_consent,tos_and_privacy_policy"));
  // The change of screen is what the question waits for after it was taken away; it then uses the
  // second answer.
  router.location.setPath("/");
  await expect.poll(() => isAsked(DEMO.newTeacher)).toBe(false);
  expect(ask).toHaveBeenCalledTimes(2);
});

test("families are not asked to speak for other children", () => {
  const both = { parental_consent: true, tos_and_privacy_policy: true };
  expect(getDataProtectionsRequirementsObject(both, true)).toEqual({ tos_and_privacy_policy: true });
  expect(getDataProtectionsRequirementsObject({ parental_consent: true }, true)).toBeNull();
});

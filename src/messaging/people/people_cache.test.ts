/*
 * Runs the shared people cache through a test console: which ids become queries, who waits for
 * whom, and what is left after an error or a change of account. The tests count calls of fetch or
 * hold replies back, then read the entries that result. The cache is one object for the whole
 * module, so the account is closed and the teacher signed in before each test.
 */
import { when } from "mobx";
import { beforeEach, expect, test, vi } from "vitest";
import { DEMO } from "../../../service/people/demo";
import { startTestConsole } from "../../console/test_console";

/**
 * Static imports are evaluated before this await, so the modules that should find the console
 * running are imported dynamically after it.
 */
const { kivora, holdReplies } = await startTestConsole();
const { closeAccount, openAccount } = await import("../../core/account/open_account");
const { peopleCache } = await import("./people_cache");
const { RecipientSearch } = await import("../screens/recipients/recipient_search");

const FELIX = "person.felix";
const signIn = (personId: string) => openAccount({ personId, authToken: kivora.as(personId).token });
const nameOf = (id: string) => peopleCache.getCachedPerson(id)?.person?.displayName;

beforeEach(async () => {
  await closeAccount();
  await signIn(DEMO.teacher);
});

/** Counts what goes out meanwhile. */
async function queriesDuring(work: () => Promise<unknown>): Promise<number> {
  const sent = vi.spyOn(globalThis, "fetch");
  await work();
  const count = sent.mock.calls.filter(([address]) => address === "/kv2_gql").length;
  sent.mockRestore();
  return count;
}

test("everybody is asked for once, those wanted at the same moment together", async () => {
  const load = (...ids: string[]) => peopleCache.updateBasicPeopleCache(ids);
  // Both loads start before either is awaited. The family is in both lists but gets into the
  // portion once, so three people go out in one query.
  const first = () => Promise.all([load(FELIX, DEMO.family), load(DEMO.family, DEMO.coteacher)]);
  expect(await queriesDuring(first)).toBe(1);
  expect([FELIX, DEMO.family, DEMO.coteacher].map(nameOf)).toEqual([
    "Felix Marchetti",
    "Rosa Marchetti",
    "Jonas Lindqvist",
  ]);
  // Felix already has an entry without an error, and load skips an empty id.
  expect(await queriesDuring(() => load(FELIX, "person.kivora", ""))).toBe(0);
});

test("hundreds go out in portions", async () => {
  const ids = Array.from({ length: 250 }, (_, number) => `person.gone-${number}`);
  // A portion holds 200 ids, so 250 make one query of 200 and one of 50.
  expect(await queriesDuring(() => peopleCache.updateBasicPeopleCache(ids))).toBe(2);
  expect(nameOf(ids.at(-1)!)).toBe("Deleted User");
});

test("whoever asks while somebody loads waits for them", async () => {
  const letGo = holdReplies("/kv2_gql");
  void peopleCache.updateBasicPeopleCache([FELIX]);
  // This load finds an entry that is still loading, asks for nothing, and waits for the portion of
  // the first one.
  const second = peopleCache.updateBasicPeopleCache([FELIX]);
  await new Promise((done) => setTimeout(done));
  expect(peopleCache.getAll([FELIX])).toBeUndefined();
  letGo();
  await second;
  expect(nameOf(FELIX)).toBe("Felix Marchetti");
});

test("tells who is gone from who is none of one's business", async () => {
  await signIn(DEMO.family);
  // An id whose alias isn't a GraphQL name gets an empty entry at once and stays out of the query,
  // where it would spoil the answer for the others.
  await peopleCache.updateBasicPeopleCache(["person.nobody", "person.yusuf", "no name {}"]);
  expect(nameOf("person.nobody")).toBe("Deleted User");
  expect(peopleCache.getAll(["person.yusuf", "no name {}"])).toEqual([]);
});

test("people who couldn't be loaded are asked for again", async () => {
  // Only the next call of fetch gets this reply; later ones go through as usual.
  vi.spyOn(globalThis, "fetch").mockResolvedValueOnce(new Response("", { status: 400 }));
  await peopleCache.updateBasicPeopleCache([FELIX]);
  // An empty list, not undefined: loading has ended, but the entry holds an error and no person.
  expect(peopleCache.getAll([FELIX])).toEqual([]);
  await peopleCache.updateBasicPeopleCache([FELIX]);
  expect(peopleCache.getAll([FELIX])).toHaveLength(1);
});

test("the next account gets nothing that the last one asked for", async () => {
  const letGo = holdReplies("/kv2_gql");
  const asked = peopleCache.updateBasicPeopleCache([FELIX]);
  // Lets the request set out before the account closes. Closing clears what is underway, so the
  // late reply finds nobody left to store.
  await new Promise((done) => setTimeout(done));
  await closeAccount();
  letGo();
  await asked;
  expect(peopleCache.getCachedPerson(FELIX)).toBeUndefined();
});

test("says whom of a student's family one may write to", async () => {
  const students = [FELIX, "person.nobody"];
  await Promise.all(students.map((id) => peopleCache.loadRights(id)));
  expect(students.map((id) => peopleCache.rightsWith(id))).toEqual([
    { canMessageStudent: true, familyIds: [DEMO.family] },
    { canMessageStudent: false, familyIds: [] },
  ]);
});

test("suggests to a parent the teachers and the other parents of their children", async () => {
  await signIn(DEMO.family);
  const suggested = await peopleCache.suggestedRecipients.ensure();
  const names = suggested?.teachersOfConnectedStudents.map(({ displayName }) => displayName);
  expect(names).toEqual(["Jonas Lindqvist", "Priya Raghunathan"]);
  // Suggested people are put into the cache as well, so the teacher is found without a load of her
  // own.
  expect(nameOf(DEMO.teacher)).toBe("Priya Raghunathan");
});

test("a search shows a student's family below the student, and only the newest counts", async () => {
  const search = new RecipientSearch(false);
  search.setText("Amara");
  // Waits until the first search is really running, so that the second text has something to
  // overtake.
  await when(() => search.request.isLoading);
  search.setText("Felix");
  await when(() => !search.isPending);
  const rows = search.results.map(({ displayName, primaryUser }) => [displayName, primaryUser?.displayName]);
  expect(rows).toEqual([
    ["Felix Marchetti", undefined],
    ["Rosa Marchetti", "Felix Marchetti"],
  ]);
  expect(search.results[1]).toMatchObject({ isSecondaryResult: true, isLastSecondaryResult: true });
});

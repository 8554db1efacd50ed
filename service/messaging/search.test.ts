/*
 * Checks what a teacher and a parent from the demo data get from the people search, the suggested
 * recipients and the class search. find and the local helpers send a GraphQL query as a given
 * caller and reduce the answer to what is compared. The tests share one database, so the one that
 * changes the school's settings puts them back at its end.
 */
import { expect, test } from "vitest";
import { DEMO } from "../people/demo";
import { startTestService, type Caller } from "../test_service";
import { ask } from "./test_messages";

const kivora = await startTestService();
const [priya, rosa] = [kivora.as(DEMO.teacher), kivora.as(DEMO.family)];

/**
 * The number counts the ways to write that are open to the caller, so 0 means somebody who is
 * found but can't be written to.
 */
async function find(caller: Caller, searchText: string): Promise<[name: string, waysToWrite: number][]> {
  const query = `query ($searchText: String!) { peopleSearch(input: { searchText: $searchText }) {
    ... on PeopleSearchPayload { peopleConnection { people { displayName canMessageUserForType } } } } }`;
  const { peopleConnection } = await ask(caller, query, { searchText });
  return peopleConnection.people.map((person: any) => [
    person.displayName,
    person.canMessageUserForType.length,
  ]);
}

test("people find by name whom they may know, also those whom they can't write to", async () => {
  expect(await find(priya, "march")).toEqual([
    ["Felix Marchetti", 2],
    ["Rosa Marchetti", 2],
  ]);
  expect(await find(priya, "Margaret")).toEqual([["Margaret Doyle", 1]]);
  // The search splits into o, dono and isaac. Each has to begin some part of the name, in whatever
  // order they were typed.
  expect(await find(priya, "o'dono isaac")).toEqual([["Isaac O’Donoghue", 2]]);
  expect(await find(rosa, "priya")).toEqual([["Priya Raghunathan", 1]]);
  expect(await find(rosa, "aiko")).toEqual([["Aiko Tanaka", 0]]);
  // Another child of the class.
  expect(await find(rosa, "hana")).toEqual([]);
  // The sign is escaped in the search; as a wildcard it would match everybody within reach.
  expect(await find(rosa, "%")).toEqual([]);
});

test("where teachers write to all children of their school, whom they let into a class does to those there", async () => {
  const { db } = kivora.service;
  const settings = JSON.stringify({ teachers_can_msg_students_enum: "ALL_STUDENTS" });
  db.change("org", { org_id: DEMO.school, settings });
  // Also the key by which the membership is removed again below.
  const place = { class_id: DEMO.readingClub, person_id: DEMO.newTeacher, role: "teacher" } as const;
  db.put("class_member", { ...place, join_date: 1 });
  const helper = kivora.as(DEMO.newTeacher);
  // The setting alone doesn't open the school's other children to somebody who was let into one
  // class.
  expect([await find(helper, "obi"), await find(helper, "felix")]).toEqual([[], []]);
  expect(await find(helper, "mateo")).toHaveLength(1);
  expect(await find(helper, "jonas")).toEqual([["Jonas Lindqvist", 1]]);
  expect(await find(priya, "obi")).toHaveLength(1);
  // The tests after this one expect the demo data without the extra member and setting.
  db.remove("class_member", place);
  db.change("org", { org_id: DEMO.school, settings: "{}" });
});

test("parents are offered the teachers of their children, teachers the families of their students", async () => {
  const suggest = async (caller: Caller) => {
    const query = `{ suggestedRecipients(input: {}) { ... on SuggestedRecipientsPayload {
      teachersOfConnectedStudents { id } familiesOfConnectedStudents { id } } } }`;
    const { teachersOfConnectedStudents, familiesOfConnectedStudents } = await ask(caller, query);
    // The queries behind this promise no order, so the ids are sorted before they are compared.
    return [teachersOfConnectedStudents, familiesOfConnectedStudents].map((people) =>
      people.map(({ id }: { id: string }) => id).sort(),
    );
  };
  expect(await suggest(rosa)).toEqual([[DEMO.coteacher, DEMO.teacher], []]);
  // The first list may hold more teachers than these two; the second must be exactly these
  // families.
  expect(await suggest(priya)).toEqual([
    expect.arrayContaining([DEMO.twoSchools, DEMO.coteacher]),
    [DEMO.family2, DEMO.family],
  ]);
});

test("whole classes are offered with those of them who can be written to", async () => {
  const classes = async (caller: Caller, after?: string) => {
    const query = `query ($after: String) { canMessageClassSearch(input: { page: { first: 2, after: $after } }) {
      ... on ClassesSearchPayload { classesConnection { pageInfo { endCursor hasNextPage }
        classes { className canInitiateConversation familyIdsCount teachers { displayName } } } } } }`;
    return (await ask(caller, query, { after })).classesConnection;
  };
  const first = await classes(priya);
  // toMatchObject ignores fields that aren't named but compares the length of lists, so the empty
  // object stands for a second teacher, whoever it is.
  expect(first.classes).toMatchObject([
    { className: "Reading Club", canInitiateConversation: ["TEACHER", "FAMILY", "STUDENT"] },
    { className: "Room 12", familyIdsCount: 2, teachers: [{ displayName: "Priya Raghunathan" }, {}] },
  ]);
  // Of her colleague's class only the colleague.
  const next = await classes(priya, first.pageInfo.endCursor);
  expect(next).toMatchObject({
    pageInfo: { hasNextPage: false },
    classes: [{ className: "Room 3", canInitiateConversation: ["TEACHER"] }],
  });
  expect((await classes(rosa)).classes).toMatchObject([
    { className: "Room 12", canInitiateConversation: ["TEACHER"] },
  ]);
});

/*
 * Checks the two ways by which staff read stored records, the lookup by id and the graph query,
 * against a running test service. The first test runs once for each entry of KINDS, plants a
 * marker in the columns that must stay hidden, and searches both answers for it. The others cover
 * finding by address or roster id, walking the graph in both directions, and refusals.
 */
import { expect, test } from "vitest";
import {
  FIRST_INDEX,
  GRAPH_QUERY,
  type FoundObject,
  type GraphNode,
} from "../../../src/core/records/browsers";
import { DEMO } from "../../people/demo";
import { startTestService } from "../../test_service";
import { KINDS } from "./kinds";

const kivora = await startTestService();
const { db } = kivora.service;
const staff = kivora.as(DEMO.staff);

/**
 * The type leaves out the answer for several matches, so that tests can read dy_object at once;
 * the test with two owners calls the route itself.
 */
async function lookUp(object_id: string) {
  return staff.get<Exclude<FoundObject, { multiple_objects_found: string[] }>>(
    "/api/admin/tool/look_up_dynamo_object",
    { object_id },
  );
}

async function browse(variables: object, caller = staff): Promise<GraphNode & Record<string, string>> {
  const reply = await caller.fetch("/kv2_gql", {
    method: "POST",
    headers: { "content-type": "application/json" },
    body: JSON.stringify({ query: GRAPH_QUERY, variables }),
  });
  // A refusal arrives as data too, told apart by its __typename, so this helper serves for both
  // outcomes.
  const { data } = (await reply.json()) as { data: { dynamoBrowser: GraphNode & Record<string, string> } };
  return data.dynamoBrowser;
}

/** Columns that would let somebody in, by their names. */
const SECRET =
  /password(?!_enabled)|token|hash|secret|code|external_id|link_id|^request$|^param$|^artifact$|^result$|csv/;
/**
 * Neither setting is on a list in KINDS. The second has a harmless name, which proves that
 * settings are held back for not being listed, not for how they are called.
 */
const SETTINGS = JSON.stringify({ clever_auth_token: "LEAK", new_setting: "LEAK" });

test.each(Object.entries(KINDS))("no browser shows a secret of a record: %s", async (prefix, kind) => {
  const { table, key } = kind;
  // A table that the demo data leaves empty gets one record, as otherwise there would be nothing
  // to look up.
  if (!db.has(`SELECT 1 FROM ${table}`)) {
    const own = { [key]: `${prefix}.new`, name: "New", person_id: DEMO.teacher, create_date: 1 };
    db.put(table, own);
  }
  const { id } = db.get<{ id: string }>(`SELECT ${key} AS id FROM ${table} LIMIT 1`)!;
  // The prefix of an id decides which table is read, so a key in KINDS must match the ids really
  // stored.
  expect(id.split(".")[0]).toBe(prefix);
  const columns = db.all<{ name: string }>(`SELECT name FROM pragma_table_info('${table}')`);
  for (const { name } of columns) {
    // A subject's code, and the number that a ministry gives a school, are no secrets.
    const isHarmless = ["skill", "school"].includes(prefix) || name === "share_token";
    // By these names "password" gets the marker and "password_enabled" doesn't. Columns without a
    // value here keep what they hold.
    const value = name === "settings" ? SETTINGS : SECRET.test(name) && !isHarmless ? "LEAK" : undefined;
    if (value) db.run(`UPDATE ${table} SET ${name} = @value WHERE ${key} = @id`, { value, id });
  }

  const { outcome, response } = await lookUp(id);
  expect(outcome).toBe("OK");
  expect(response).toMatchObject({ type: kind.type, dy_object: { [key]: id } });
  const node = await browse({ pk: id });
  expect(node).toMatchObject({ __typename: "DynamoBrowserPayload", result: { _pk: id } });
  const shown = JSON.stringify([response, node]);
  expect(shown).not.toContain("LEAK");
  // Only the link to a post or an activity needs the token that it is made of.
  const tokens = shown.match(/"[a-z_]*(token|secret|hash|password)"/g) ?? [];
  // The pattern finds quoted names that end in such a word. For an item or a prompt the token's
  // name may stand exactly once in both answers together; for other kinds, not at all.
  expect(tokens).toEqual(["item", "prompt"].includes(prefix) ? ['"share_token"'] : []);
});

test("records are found by address and by the ids of rosters, too", async () => {
  const { response } = await lookUp("TEACHER@kivora.test");
  expect(response).toMatchObject({
    dy_object: { person_id: DEMO.teacher },
    api_dict: { email: "teacher@kivora.test", org_id: DEMO.school },
  });
  for (const owner_id of [DEMO.room12, DEMO.student]) {
    // Two providers use the same outside id for a class and a student, so the lookup has to report
    // both.
    db.put("outside_id", { provider: `clever-${owner_id}`, outside_id: "5f3c", owner_id });
  }
  const { response: several } = await staff.get("/api/admin/tool/look_up_dynamo_object", {
    object_id: "5f3c",
  });
  expect(several.multiple_objects_found.toSorted()).toEqual([DEMO.room12, DEMO.student].toSorted());
  // "constructor" is a name every plain object inherits, "session" has no entry in KINDS, and the
  // last has a known prefix but no record.
  for (const unknown of ["nobody", "constructor.x", "session.1", "person.'--"]) {
    expect((await lookUp(unknown)).outcome).toBe(404);
  }
});

test("the graph leads from a class to its people, and from them back", async () => {
  const node = await browse({ pk: DEMO.room12 });
  const members = node.relatedData.toEdges.find(({ sk }) => sk === "members")!;
  const { edges } = await browse({ pk: members.pk, sk: members.sk });
  expect(members.name).toBe(`members (${edges.length})`);
  expect(edges.every(({ _pk, _gsi1_pk }) => _pk === DEMO.room12 && _gsi1_pk)).toBe(true);

  const person = edges.find(({ role }) => role === "student")!._gsi1_pk as string;
  // The same relation is read from its other end. In these edges _pk is still the class, although
  // the query began at the person.
  const back = await browse({ pk: person, index: FIRST_INDEX, sk: "members" });
  expect(back.edges.map(({ _pk }) => _pk)).toContain(DEMO.room12);
  expect(back.result._pk).toBe(person);

  expect(await browse({ pk: "class.none" })).toMatchObject({ __typename: "NotFound" });
  expect(await browse({ pk: DEMO.room12 }, kivora.as(DEMO.schoolAdmin))).toMatchObject({
    __typename: "NotAllowed",
  });
});

/*
 * Runs the addresses for school records against a test service with demo data, signed in as staff.
 * The tests share that service and depend on their order: records made by one are still there for
 * the next, and the last one merges away school.1, which the earlier ones need.
 */
import { expect, test } from "vitest";
import type { SchoolMerge, StaffSchoolRecord } from "../../../src/core/records/school_records";
import { DEMO } from "../../people/demo";
import { startTestService, type Caller } from "../../test_service";

const kivora = await startTestService();
const staff = kivora.as(DEMO.staff);

async function search(search_term?: string): Promise<StaffSchoolRecord[]> {
  const { response } = await staff.get("/api/admin/school_records_dashboard", { search_term });
  return response.schools;
}

const ELM = { name: "Elm School", city: "Austin", state: "Texas", country: "United States" };

/**
 * The given fields override those of ELM. A school_record_id among them turns making a record into
 * changing one.
 */
async function save(fields: object = {}) {
  return staff.post<{ school: StaffSchoolRecord }>("/api/admin/create_or_edit_school", { ...ELM, ...fields });
}

test("a school is found by its id alone, or by all its words, the best first", async () => {
  expect(await search("school.1")).toMatchObject([
    { name: "Willowbrook Primary", state: "Oregon", country: "United States", org: DEMO.school },
  ]);
  // Neither case nor accents matter, and the comma only separates: the first word is in the name,
  // the second in the country.
  expect((await search("ecole, FRANCE")).map(({ name }) => name)).toEqual(["École des Tilleuls"]);
  // In the name, then only in the place.
  await save({ name: "Pine School", city: "Oak Grove" });
  // Two words in the name give at least 5 + 5 = 10, two in the city 3 + 3 = 6.
  const names = (await search("oak grove")).map(({ name }) => name);
  expect(names).toEqual(["Oak Grove Elementary", "Pine School"]);
  // The first word has matches, but the second has none, and that rules a record out.
  expect(await search("oak nowhere")).toEqual([]);
  expect(await search()).toEqual([]);
});

test("a record is made, changed and deleted; what a request leaves out stays", async () => {
  const { school } = (await save({ parent_school_record: "school.1", website: "elm.test" })).response;
  const { school_record_id } = school;
  expect(school).toMatchObject({ ...ELM, parent_id: "school.1", website: "elm.test", is_closed: false });
  // An empty parent clears the old one, whereas the website, which isn't sent, must come back
  // unchanged.
  const { response } = await save({
    school_record_id,
    zip: "123",
    parent_school_record: "",
    is_closed: true,
  });
  expect(response.school).toEqual({ ...school, zip: "123", parent_id: "", is_closed: true });
  // Refused are a record as its own parent, a parent that doesn't exist, and an empty city.
  expect((await save({ school_record_id, parent_school_record: school_record_id })).outcome).toBe(400);
  expect((await save({ parent_school_record: "school.none" })).outcome).toBe(404);
  expect((await save({ city: "" })).outcome).toBe(400);

  const remove = (school_id: string) => staff.post("/api/admin/delete_school", { school_id });
  // The record made above no longer names school.1 as its parent, so it isn't the cause of this
  // conflict.
  expect((await remove("school.1")).outcome).toBe(409);
  expect((await remove(school_record_id)).response.deleted_school).toContain("Elm School");
  // Saving under a deleted id fails and doesn't make the record anew.
  expect((await save({ school_record_id })).outcome).toBe(404);
});

test("of two records one stays, with the people, schools and account of both", async () => {
  // This record will stay. Its zip isn't sent with the merge, so finding it afterwards shows that
  // it was kept.
  const { school_record_id: id } = (await save({ zip: "78701" })).response.school;
  // Hangs below the record that goes, to show that the merge gives it the new parent.
  const child = (await save({ parent_school_record: "school.1" })).response.school.school_record_id;
  const { response: both } = await staff.get<SchoolMerge>("/api/admin/get_school_merge", {
    school_id_a: id,
    school_id_b: "school.1",
  });
  // A new record has neither an account nor teachers, so no class can count for it.
  expect(both.school_a.approx_num_total_classes).toBe(0);
  expect(both.school_b.approx_num_active_classes).toBeGreaterThan(0);
  expect(both.school_b.approx_total_class_students).toBeGreaterThan(0);
  expect(both.school_b.approx_total_class_items).toBeGreaterThanOrEqual(both.school_b.approx_28d_items);

  const merge = (params: object) =>
    staff.post("/api/admin/merge_schools", {
      ...ELM,
      new_school_id: id,
      old_school_id: "school.1",
      ...params,
    });
  // Three merges that must fail: with an account that isn't that of school.1, with the vanishing
  // record as parent, and of a record with itself.
  expect((await merge({ org: DEMO.school2 })).outcome).toBe(400);
  expect((await merge({ parent_school_record: "school.1" })).outcome).toBe(400);
  expect((await merge({ old_school_id: id })).outcome).toBe(400);
  const { response } = await merge({ name: "Willowbrook", is_closed: false });
  expect(response).toMatchObject({
    old_school: "Willowbrook Primary (school.1)",
    master_school: `Willowbrook (${id})`,
  });
  // The old id no longer finds a record, and as a word it occurs in none.
  expect(await search("school.1")).toEqual([]);
  // The zip comes from the record that stayed, the account from the one that went.
  expect(await search(id)).toMatchObject([{ zip: "78701", org: DEMO.school, is_closed: false }]);
  expect(await search(child)).toMatchObject([{ parent_id: id }]);
  const lookUp = async (caller: Caller) =>
    (await caller.get("/api/school", { school_record_id: id })).response.school_record;
  const seen = await lookUp(kivora.as(DEMO.teacher));
  // Nobody was entered as a teacher of the new record here, so those counted came over with the
  // merge.
  expect(seen.teacher_count).toBeGreaterThan(1);
  // Who teaches there is told to teachers alone.
  const readers = [kivora.as(DEMO.teacher), kivora.as(DEMO.family), kivora.visitor].map(lookUp);
  const named = (await Promise.all(readers)).map(({ sample_teachers }) => sample_teachers.objects.length > 0);
  expect(named).toEqual([true, false, false]);
});

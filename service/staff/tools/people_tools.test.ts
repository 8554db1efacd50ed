/*
 * Tries the support tools for people through their routes, as a member of staff, on one service
 * with demo data. Where a tool works as a job, the test waits for `service.running` before it
 * looks at the mail or the database. Changes stay for the tests that follow.
 */
import { expect, test } from "vitest";
import type {
  AmbassadorSummary,
  AmbassadorUpdate,
  FamilyAccount,
  PendingParent,
  TeacherTransfer,
} from "../../../src/core/records/support_tools";
import { DEMO } from "../../people/demo";
import { startTestService } from "../../test_service";

const kivora = await startTestService();
const { service } = kivora;
const staff = kivora.as(DEMO.staff);
/**
 * Doesn't wait for jobs by itself, so a test has to do that first.
 */
const mail = () => service.outbox.to("staff@kivora.test")!;

test("a library is copied once, however often, and a mail tells when", async () => {
  // Counts activities that lie in no class and no container, which are those at the top of the
  // library.
  const count = () =>
    service.db.count(
      "SELECT count(*) FROM activity WHERE author_id = @id AND class_id IS NULL AND container_id IS NULL",
      { id: DEMO.newTeacher },
    );
  const copy = async (to_person_id: string) => {
    const people = { from_person_id: "teacher@kivora.test", to_person_id };
    const reply = await staff.post("/api/admin/tool/copy_prompt_library", people);
    await Promise.all(service.running);
    return reply.outcome;
  };
  // A family's account can't receive a library, and the refusal comes with the answer, not by
  // mail.
  expect(await copy(DEMO.family)).toBe(409);
  expect(await copy(DEMO.newTeacher)).toBe("OK");
  const copied = count();
  expect(copied).toBeGreaterThan(0);
  expect(mail().subject).toBe("The activity library was copied");
  // The second copy must find what is there already, or the count would double.
  await copy(DEMO.newTeacher);
  expect(count()).toBe(copied);
});

test("a child leaves a family's account, if it is in there", async () => {
  const account = async () => {
    // Written in capitals on purpose: an address has to be found whichever way it is typed.
    const parent_email = "FAMILY2@kivora.test";
    return (await staff.get<FamilyAccount>("/api/org/remove_child_tool", { parent_email })).response;
  };
  const { parent, children } = await account();
  expect(children[0]!.class_list.length).toBeGreaterThan(0);
  const remove = (child_id: string) =>
    staff.post("/api/org/remove_child_tool", { parent_id: parent.id, child_id });
  // This student exists but isn't in the account, so nothing may be removed and the count below
  // falls by just one.
  expect((await remove(DEMO.student)).outcome).toBe(404);
  expect((await remove(children[0]!.id)).outcome).toBe("OK");
  expect((await account()).children).toHaveLength(children.length - 1);
  const administrator = kivora.as(DEMO.schoolAdmin);
  expect((await administrator.get("/api/org/remove_child_tool")).outcome).toBe(403);
});

test("a parent who waits is found with the classes of the child", async () => {
  const { response } = await staff.get<PendingParent>("/api/admin/tool/lookup_pending_parent", {
    person_id_or_email: DEMO.pendingFamily,
  });
  // `toMatchObject` also compares the length of the list, so there must be exactly one class.
  expect(response.pending_list).toMatchObject([{ class_id: DEMO.room12 }]);
});

test("teachers become ambassadors, and are known as such", async () => {
  // Two tabs part the addresses. The empty entry and the unknown address drop out, which leaves
  // the teacher as valid and the family as not.
  const emails = ["", "Teacher@kivora.test", "nobody@kivora.test", "family@kivora.test"].join("\t\t");
  const { response } = await staff.get<AmbassadorSummary>("/api/admin/util/get_bulk_ambassador_summary", {
    emails,
  });
  const people = response.results.person_dict;
  expect(Object.values(people).map((each) => each.person_obj_is_valid)).toEqual([true, false]);
  const update = async () => {
    const teacher_ids = Object.keys(people).join("\t\t");
    const path = "/api/admin/util/bulk_edit_ambassador_status";
    return (await staff.post<AmbassadorUpdate>(path, { teacher_ids })).response.result;
  };
  const first = await update();
  expect(first[DEMO.teacher]!.is_ambassador).toBe(true);
  expect(first[DEMO.family]!.is_ambassador).toBe(false);
  // Running it again must change nothing, neither for the teacher nor for the one who was refused.
  expect(await update()).toEqual(first);
  const account = await kivora.as(DEMO.teacher).get("/api/person/info_v2");
  expect(account.response.user.readable_community_status).toBe("Kivora Ambassador");
});

test("teachers move to a school together, and a mail names them", async () => {
  const typed = { org_id: DEMO.school2, emails: "teacher@kivora.test\t\tfamily@kivora.test" };
  const path = "/api/admin/util/get_bulk_teacher_transfer_summary";
  const { response } = await staff.get<TeacherTransfer>(path, typed);
  expect(Object.keys(response.results)).toEqual([DEMO.teacher]);
  // The family's account exists, but it is no teacher's, so its address counts as unknown here.
  expect(response.unknown_emails).toEqual(["family@kivora.test"]);
  await staff.post("/api/admin/util/bulk_transfer_teachers_to_org", {
    org_id: DEMO.school2,
    teacher_ids: DEMO.teacher,
  });
  await Promise.all(service.running);
  expect(mail().text).toContain("teacher@kivora.test");
  // Asks for the same summary again, which now has to show the new school among the teacher's
  // present ones.
  const { results } = (await staff.get<TeacherTransfer>(path, typed)).response;
  expect(results[DEMO.teacher]!.current_orgs).toContain(response.org.name);
});

import { expect, test } from "vitest";
import { DEMO } from "./people/demo";
import { administersSchool, isFamilyOf } from "./people/rights";
import { startTestService, type Caller } from "./test_service";

/** People who leave: nothing of what they had goes on, they land on a home of their own, and they can come back. */

const kivora = await startTestService();
const { service, visitor } = kivora;
const { db } = service;
const [priya, admin] = [DEMO.teacher, DEMO.schoolAdmin].map((id) => kivora.as(id)) as [Caller, Caller];
const SCHOOL = { org_id: DEMO.school };
const ROOM12 = { class_id: DEMO.room12 };
const PASSWORD = "long enough";
let count = 0;

type Person = Awaited<ReturnType<typeof signUp>>;

async function signUp(role: string, email = `leaver${++count}@willowbrook.test`) {
  const person = { email, password: PASSWORD, first_name: "Lee", last_name: `Leaver ${count}` };
  const { response } = await visitor.post(`/api/person/${role}/create`, person);
  const personId = response.person.person_id as string;
  db.change("person", { person_id: personId, email_verified: true });
  return { personId, email, caller: kivora.as(personId) };
}

const HOMES: Record<string, string> = {
  teacher: "teacher/get_dashboard_info_v3",
  student: "student/get_dashboard_info_v3",
  parent: "parent/dashboard_v3",
  org_admin: "org_admin/get_dashboard_info",
};

/** The homes that open after the next sign-in. */
async function home(email: string): Promise<string[]> {
  const { person } = (await visitor.post("/api/auth/login", { email, password: PASSWORD })).response;
  const opened = (person.roles as string[]).map(async (role) => {
    const { outcome } = await kivora.as(person.person_id).get(`/api/person/${HOMES[role]}`);
    return outcome === "OK" ? role : "";
  });
  return Promise.all(opened);
}

async function invite(teacher: Caller, student_id: string, contact: string, class_id: string = DEMO.room12) {
  const invites_json = { [student_id]: [contact] };
  await teacher.post("/api/invite/family/create", { class_id, invites_json });
  return service.outbox.to(contact)!.link!.split("/").at(-1)!;
}

const accept = (email: string, family_invite_id: string) =>
  visitor.post("/api/invite/family/login", { email, password: PASSWORD, family_invite_id });

async function makeAdmin({ email, caller }: Person) {
  const asked = { ...SCHOOL, admin_email: email };
  const invited = await admin.post("/api/org/generate_invite_coadmin_link", asked);
  const token = invited.response.invite_url.split("/").at(-1);
  const answer = { invite_to_org_id: DEMO.school, token, is_accepted: true };
  await caller.post("/api/org/process_coadmin_invitation", answer);
}

type Left = { kept: Record<string, unknown>; lands: string[]; isBack: boolean };

const LEAVING: Record<string, [home: string, run: () => Promise<Left>]> = {
  "an administrator who was nothing else": [
    "org_admin",
    async () => {
      const person = await signUp("org_admin");
      const { personId, email } = person;
      // A school has entered them: nothing but their place says what they are.
      db.remove("person_role", { person_id: personId });
      await makeAdmin(person);
      await admin.post("/api/org/remove_admin", { ...SCHOOL, admin_id: personId });
      const kept = { "the school": administersSchool(db, personId, DEMO.school) };
      const lands = await home(email);
      await makeAdmin(person);
      return { kept, lands, isBack: administersSchool(db, personId, DEMO.school) };
    },
  ],
  "a family member whom a school has entered, and whose last child was taken out": [
    "parent",
    async () => {
      const { personId, email } = await signUp("parent");
      db.remove("person_role", { person_id: personId });
      const child = { ...ROOM12, student_id: "person.hana" };
      db.put("family", { parent_id: personId, child_id: child.student_id, create_date: 0 });
      await priya.post("/api/class/remove_parent", { ...child, parent_id: personId });
      const kept = { "the child": isFamilyOf(db, personId, child.student_id) };
      const lands = await home(email);
      await accept(email, await invite(priya, child.student_id, email));
      return { kept, lands, isBack: isFamilyOf(db, personId, child.student_id) };
    },
  ],
};

test.each(Object.entries(LEAVING))("%s has left, and can come back", async (_, [role, run]) => {
  const { kept, lands, isBack } = await run();
  expect(Object.keys(kept).filter((what) => kept[what])).toEqual([]);
  expect([lands, isBack]).toEqual([[role], true]);
});

test("of two people invited for a child, the second waits for a teacher once the first was removed", async () => {
  const child = "person.isaac";
  const first = await signUp("parent");
  const email = "second@family.test";
  const [one, other] = [await invite(priya, child, first.email), await invite(priya, child, email)];
  await accept(first.email, one);
  const removed = { ...ROOM12, student_id: child, parent_id: first.personId };
  await priya.post("/api/class/remove_parent", removed);
  const second = await signUp("parent", email);
  expect((await accept(email, other)).response.need_approval).toBe(true);
  expect(isFamilyOf(db, second.personId, child)).toBe(false);
  const answer = { ...ROOM12, student_id: child, parent_id: second.personId, approval_param: 1 };
  await priya.post("/api/class/approve_parent", answer);
  expect(isFamilyOf(db, second.personId, child)).toBe(true);
});

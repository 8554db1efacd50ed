/*
 * Takes a school's administrator, and once a teacher, through the work with people: adding,
 * renaming, moving, merging, archiving and reminding them. The work is done in dialogs over the
 * school's tables, and the helpers press in whichever dialog is in front. What came of it is then
 * read from the table's rows, the outbox or the database. Some people are put into the database
 * directly, and where the order of events matters, a Deferred holds a request back until the test
 * lets it go.
 */
import type { Page, Route } from "playwright-core";
import { DEMO, DEMO_PASSWORD } from "../service/people/demo";
import { listTeacher } from "../service/people/listed_teachers";
import { personRow } from "../service/people/rows";
import { addInvitedPerson } from "../service/schools/people/new_teacher";
import { Deferred } from "../src/core/utils/deferred";
import { expectAccessible } from "./accessibility";
import { expect, test } from "./kivora";
import { openAs } from "./sign_in";

const SCHOOL = `/org/${DEMO.school}`;

/**
 * Questions and messages open as further dialogs, so the last one in the document is taken as the
 * one in front.
 */
const front = (page: Page) => page.locator("dialog").last();
/**
 * The name must match whole and in its case. Buttons whose name goes on after the label, as
 * "Email" does, are found by a pattern instead.
 */
const press = (page: Page, name: string) => front(page).getByRole("button", { name, exact: true }).click();
const openTab = (page: Page, name: string) => page.getByRole("tab", { name, exact: true }).click();
/**
 * A row is named by the text of its cells and part of it is enough, so a family can be found by
 * its child and a student by the new name.
 */
const rowOf = (page: Page, name: string) => page.getByRole("row", { name });
/** What stands beside a name in a list of the dialog. */
const pressBeside = (page: Page, name: string, button: string) =>
  front(page).getByRole("listitem").filter({ hasText: name }).getByRole("button", { name: button }).click();

test("an administrator adds a teacher, makes a class with them, and puts a student in", async ({
  kivora,
}) => {
  const page = await openAs(kivora, "schooladmin", `${SCHOOL}/teachers`);
  await page.getByRole("button", { name: "Add Individual Teacher" }).click();
  // Pressed while the form is still empty, to see that it is refused.
  await press(page, "Create Teacher Account");
  await page.getByText("Missing Information").waitFor();
  await press(page, "OK");
  await page.getByLabel("Teacher First Name:").fill("Wanda");
  await page.getByLabel("Teacher Last Name:").fill("Osei");
  await page.getByLabel("Teacher Email:").fill("wanda@willowbrook.test");
  await expectAccessible(page, "dialog");
  await page.keyboard.press("Enter");
  // Part of a name is enough to search by, and the list may hold other classes too; the next step
  // picks Room 12 from it.
  await page.getByPlaceholder("Search Classes").fill("room 1");
  await pressBeside(page, "Room 12", "Add to Class");
  await page.getByText("Current classes for Wanda Osei:").waitFor();
  await expectAccessible(page, "dialog");
  await press(page, "Save");
  await rowOf(page, "Wanda Osei").getByText("Room 12").waitFor();
  expect(kivora.service.outbox.to("wanda@willowbrook.test")!.link).toContain("activate_account");

  await openTab(page, "Classes");
  await page.getByRole("button", { name: "Add Individual Class" }).click();
  await front(page).getByLabel("Class Name").fill("The Herons");
  await front(page).getByLabel("Grade Level").selectOption("4");
  await press(page, "Next");
  await press(page, "Students Use an Email/Google Account");
  // Without a teacher the dialog goes no further. It stays at this step, and the search below
  // continues there.
  await press(page, "Next");
  await page.getByText("You must assign at least 1 teacher to your class.").waitFor();
  await press(page, "OK");
  // She was only added earlier in this test, so the dialog has to know of teachers who have just
  // come.
  await front(page).getByPlaceholder("Search Teachers").fill("wanda");
  await pressBeside(page, "Wanda Osei", "Add to Class");
  await page.getByText("Teachers to be added to The Herons:").waitFor();
  await expectAccessible(page, "dialog");
  await press(page, "Next");
  // Behind all who are at the school.
  await front(page).getByRole("listitem").last().getByText("Tariq Aziz (Archived)").waitFor();
  await front(page).getByPlaceholder("Search Students").fill("hana");
  await pressBeside(page, "Hana Sato", "Add to Class");
  await page.getByText("Students to be added to The Herons:").waitFor();
  // Hana is taken out again, so choosing somebody can be undone before the class is made.
  await pressBeside(page, "Hana Sato", "Remove from Class");
  // Last year's children come back from the archive with their new class.
  await front(page).getByPlaceholder("Search Students").fill("signe");
  await pressBeside(page, "Signe Holm (Archived)", "Add to Class");
  // Once chosen she is listed without "(Archived)", and so she is found by her bare name.
  await pressBeside(page, "Signe Holm", "Remove from Class");
  await front(page).getByText("Signe Holm", { exact: true }).waitFor();
  // The search still says "signe", so Tariq, who is archived as well, isn't listed, and the count
  // speaks for her alone.
  await expect.poll(() => front(page).getByText("(Archived)").count()).toBe(0);
  await press(page, "Next");
  await page.getByText("The Herons has been created!").waitFor();
  await press(page, "Next");
  await rowOf(page, "The Herons").getByText("Wanda Osei").waitFor();

  await openTab(page, "Students");
  await page.getByRole("button", { name: "Add Individual Student" }).click();
  await page.getByLabel("Student First Name*:").fill("Aaliyah");
  await page.getByLabel("Student ID*:").fill("W-2001");
  await page.getByLabel("Student Email:").fill("aaliyah@willowbrook.test");
  await press(page, "Add Student");
  await page.getByText("Is this a Google account?").waitFor();
  await press(page, "OK");
  await page.getByText("Add Aaliyah to Classes").waitFor();
  // The search needs neither the whole name nor its capitals: "heron" finds The Herons, the class
  // made above.
  await page.getByPlaceholder("Search Classes").fill("heron");
  await pressBeside(page, "The Herons", "Add to Class");
  await page.getByText("Current classes for Aaliyah:").waitFor();
  await press(page, "Exit");
  await rowOf(page, "Aaliyah").getByText("The Herons").waitFor();
});

test("a student is renamed, put on another class and archived from the table, another gets a password", async ({
  kivora,
}) => {
  const page = await openAs(kivora, "schooladmin", `${SCHOOL}/studentList?searchTerm=noor`);
  // Takes the name as an argument because the row is called otherwise after the renaming.
  const edit = async (name: string) => {
    await rowOf(page, name).getByRole("button", { name: "More options" }).click();
    await page.getByRole("menuitem", { name: "Edit Student" }).click();
  };
  await edit("Noor van der Velde");
  await front(page)
    .getByRole("button", { name: /^Display Name/ })
    .click();
  await page.getByPlaceholder("Enter Student Name").fill("Noortje");
  // There is no button to save the name: going back does it, as the row shows further down.
  await press(page, "Back");
  await front(page)
    .getByRole("button", { name: /^Manage Classes/ })
    .click();
  await front(page).getByRole("tab", { name: "Add to Classes" }).click();
  await pressBeside(page, "Reading Club", "Add to Class");
  await front(page).getByRole("tab", { name: "Current Classes" }).click();
  // Their family would lose the journal with it.
  await pressBeside(page, "Reading Club", "Remove from Class");
  await page.getByText("Remove Noortje from Reading Club?").waitFor();
  // The question is answered with no, so the class must still be in the list, and later in the
  // student's row.
  await press(page, "Cancel");
  await front(page).getByText("Reading Club").waitFor();
  await press(page, "Back");
  await press(page, "Exit");
  // The table puts the new display name in brackets, and this also tells the row from what it was
  // before the renaming.
  await rowOf(page, "(Noortje)").getByText("Reading Club").waitFor();

  await edit("(Noortje)");
  await press(page, "Archive Student");
  await page.getByText("Archive Noortje?").waitFor();
  await press(page, "OK");
  // The search for "noor" is still on, so an empty table means that the archived student has left
  // it.
  await page.getByText("No Students Found").waitFor();

  // A new password is saved by the way back, as what is typed beside it.
  await page.goto(`/#${SCHOOL}/studentList?searchTerm=mateo`);
  await edit("Mateo");
  await front(page)
    .getByRole("button", { name: /^Change Student Password/ })
    .click();
  // Each password field of the dialog gets the same word, so that a repeated entry agrees with the
  // first.
  for (const field of await front(page).locator("input[type=password]").all()) await field.fill("kites-fly");
  await press(page, "Back");
  await page.getByText("New password saved").waitFor();
});

test("a new teacher's mistyped address is put right, and she can be sent another mail", async ({
  kivora,
}) => {
  const { db, outbox } = kivora.service;
  // Person and place on the school's list are written in one transaction, so there is never one
  // without the other.
  db.transaction(() => {
    // "hone" is the slip that the test puts right to "home".
    const uma = { email: "uma@hone.test", first_name: "Uma", last_name: "Reyes" };
    listTeacher(db, DEMO.school, addInvitedPerson(kivora.service, uma));
  });
  const page = await openAs(kivora, "schooladmin", `${SCHOOL}/teachers?searchTerm=uma`);
  await page.getByRole("button", { name: "Uma Reyes", exact: true }).click();
  await front(page)
    .getByRole("button", { name: /^Email/ })
    .click();
  await page.getByPlaceholder("Enter New Email").fill("uma@home.test");
  await press(page, "Update Email");
  // The change of somebody's address has to be confirmed with the password of the administrator
  // who makes it.
  await page.getByPlaceholder("Your Password").fill(DEMO_PASSWORD);
  await press(page, "Enter");
  // The invitation goes out again, now to the right address, since she has yet to activate her
  // account.
  await expect.poll(() => outbox.to("uma@home.test")?.subject).toBe("Activate your Kivora account");
  await press(page, "Send Password Reset Email");
  // The same question to the outbox now brings another subject, so the later mail is the one it
  // gives.
  await expect.poll(() => outbox.to("uma@home.test")?.subject).toBe("Reset your Kivora password");
  // Neither mail may have gone to the mistyped address.
  expect(outbox.to("uma@hone.test")).toBeUndefined();
});

test("a teacher changes classes, then leaves the school, and the administrator takes over", async ({
  kivora,
}) => {
  const page = await openAs(kivora, "schooladmin", `${SCHOOL}/teachers?searchTerm=jonas`);
  // A locator looks its row up anew at each use, so this one goes on working after the table has
  // changed.
  const jonas = rowOf(page, "Jonas Lindqvist");
  await expect.poll(() => jonas.innerText()).toContain("Room 3, Room 12");
  const edit = async () => {
    await jonas.getByRole("button", { name: "More options" }).click();
    await page.getByRole("menuitem", { name: "Edit Teacher" }).click();
  };
  await edit();
  await front(page)
    .getByRole("button", { name: /^Current Classes/ })
    .click();
  await pressBeside(page, "Room 12", "Remove from Class");
  // The entry goes once the removal is through; only then is the next class taken on.
  await front(page).getByText("Room 12").waitFor({ state: "detached" });
  // Room 12 let him go without a question. Here one comes, because the administrator would have to
  // step in as the teacher of Room 3. Cancelling keeps him on it, which the second half of the
  // test needs.
  await pressBeside(page, "Room 3", "Remove from Class");
  await page.getByText("you will be added as a teacher on Room 3").waitFor();
  await press(page, "Cancel");
  await press(page, "Assign to Classes");
  await pressBeside(page, "Reading Club", "Add to Class");
  // A class that has been added leaves the list of those to choose from, and shows up among the
  // current ones after Back.
  await front(page).getByText("Reading Club").waitFor({ state: "detached" });
  await press(page, "Back");
  await front(page).getByText("Reading Club").waitFor();
  await press(page, "Back");
  await press(page, "Exit");
  await jonas.getByText("Reading Club").waitFor();

  await edit();
  await front(page).getByRole("button", { name: "Remove Teacher from School" }).click();
  // Only Room 3 is named as needing new codes, although he is on Reading Club as well.
  await front(page)
    .getByText(/^1 class needs new codes .*: Room 3\./)
    .waitFor();
  await press(page, "Remove Teacher from School");
  await press(page, "Remove Teacher");
  // He began with Room 3 and Room 12, lost Room 12 and gained Reading Club, so two classes are
  // left to be removed from.
  await page.getByText("Jonas Lindqvist was removed from 2 classes").waitFor();
  await expectAccessible(page, "dialog");
  await pressBeside(page, "Room 3", "Archive Class");
  await press(page, "Archive Class");
  // Three presses in three dialogs: the one beside the class opens a question, this name confirms
  // it, and OK closes what follows.
  await press(page, "OK");
  await page.getByText("No Teachers Found").waitFor();
});

test("teachers join the school by their addresses, as they asked, or as a class needs them", async ({
  kivora,
}) => {
  const page = await openAs(kivora, "schooladmin", `${SCHOOL}/teachers`);
  await page.getByRole("button", { name: "Add Existing Teacher Accounts" }).click();
  // The blank line and the spaces around the second address must not count. Two addresses are
  // left, of which one belongs to an account and the other to nobody.
  await page.getByLabel("Emails").fill("newteacher@kivora.test\n\n nobody@elsewhere.test \n");
  await expectAccessible(page, "dialog");
  await press(page, "Find Teachers");
  await front(page).getByText("nobody@elsewhere.test").waitFor();
  await expectAccessible(page, "dialog");
  // Only the account that was found is added; the address without one has been named above.
  await press(page, "Confirm and Add Teacher");
  await press(page, "OK");
  // Her account is the one behind the first address.
  await rowOf(page, "Sofia Brandt").waitFor();

  // Whoever hasn't come yet is named to their administrators, who may add them by another way.
  await openTab(page, "Overview");
  const notice = page.getByText("2 Teachers Have Indicated They Teach at Your School");
  await notice.waitFor();
  await page.getByRole("button", { name: "Add Existing Teachers" }).click();
  await front(page).getByRole("tab", { name: "Pending Teachers" }).click();
  await pressBeside(page, "Leon Fischer", "Hide");
  // Hidden, he no longer counts. Of the two in the notice one is hidden and one added, so nobody
  // is left and the notice goes.
  await front(page).getByText("Leon Fischer").waitFor({ state: "detached" });
  await pressBeside(page, "Nadia Petrova", "Add");
  await press(page, "Confirm");
  await page.getByRole("listitem").filter({ hasText: "Nadia Petrova" }).waitFor({ state: "detached" });
  await press(page, "Exit");
  await notice.waitFor({ state: "detached" });
  await openTab(page, "Teachers");
  await rowOf(page, "Nadia Petrova").waitFor();

  await page.goto(`/#${SCHOOL}/classList?searchTerm=reading`);
  await rowOf(page, "Reading Club").getByRole("button", { name: "More options" }).click();
  await page.getByRole("menuitem", { name: "Class Settings" }).click();
  await front(page)
    .getByRole("button", { name: /^Manage teachers/i })
    .click();
  await front(page).getByRole("tab", { name: "Add Teachers" }).click();
  // No teacher is called "Yarah", which is why the dialog offers to make an account. The name
  // given below is "Yara", so this search wouldn't find her afterwards unless the page changed it.
  await front(page).getByPlaceholder("Search Teachers").fill("Yarah");
  await press(page, "Create New Teacher Account");
  await page.getByLabel("Teacher First Name:").fill("Yara");
  await page.getByLabel("Teacher Last Name:").fill("Nunez");
  await page.getByLabel("Teacher Email:").fill("yara@willowbrook.test");
  const isAsked = new Deferred<Route>();
  // The handler hands the route over without answering it, so the request hangs until the test
  // continues it. It does so for one request only; later ones pass freely.
  await page.route("**/api/org/get_all_org_teachers*", (route) => isAsked.resolve(route), { times: 1 });
  // The route stands before the form is sent, or the request for the list could slip through.
  await page.keyboard.press("Enter");
  const list = await isAsked.promise;
  // Until she is on the list, nothing offers to make her again.
  await front(page).getByLabel("Loading").waitFor();
  await list.continue();
  // She stands alone there, so that the next press adds nobody else.
  await expect.poll(() => front(page).getByPlaceholder("Search Teachers").inputValue()).toBe("Yara Nunez");
  await pressBeside(page, "Yara Nunez", "Add to Class");
  // The others are there to choose from again.
  await expect.poll(() => front(page).getByPlaceholder("Search Teachers").inputValue()).toBe("");
  await front(page).getByRole("tab", { name: "Current Teachers" }).click();
  // That she is among the current teachers shows that she was put on the class, beyond having an
  // account at the school.
  await front(page).getByText("Yara Nunez").waitFor();
});

test("a child whom an administrator takes out of a family's account leaves its row", async ({ kivora }) => {
  const page = await openAs(kivora, "schooladmin", `${SCHOOL}/families`);
  // The family's row is found by the child, and the button in it opens the account of the adult.
  await rowOf(page, "Obi").getByRole("button", { name: "Kwame Okonkwo", exact: true }).click();
  await press(page, "Remove Connected Students");
  await pressBeside(page, "Obi", "Remove");
  // Upper case sets this confirming button apart from the "Remove" beside the child, since the
  // match is exact.
  await press(page, "REMOVE");
  await front(page).getByText("Obi").waitFor({ state: "detached" });
  await press(page, "Back");
  await press(page, "Exit");
  await rowOf(page, "Obi").waitFor({ state: "detached" });
  // Only Obi may be gone: the row that names Amara has to be there still.
  await rowOf(page, "Amara").waitFor();
});

test("an id that somebody has already leads to a merge of both, wherever it is entered", async ({
  kivora,
}) => {
  const page = await openAs(kivora, "schooladmin", `${SCHOOL}/studentList?searchTerm=rafael`);
  await rowOf(page, "Rafael Souza").getByRole("button", { name: "More options" }).click();
  await page.getByRole("menuitem", { name: "Edit Student" }).click();
  await front(page)
    .getByRole("button", { name: /^Student ID/ })
    .click();
  // This ID is Ottilie's, so Rafael can't have it too. Going back, which would save it otherwise,
  // asks whether the two are to be merged.
  await page.getByPlaceholder("Enter a Student ID").fill("W-1041");
  await press(page, "Back");
  await press(page, "Yes");
  // The second student is Rafael. His name is chosen for the merged one, although the entry that
  // remains will be Ottilie's.
  await front(page).getByLabel("Display Name: Student 2").check();
  await expectAccessible(page, "dialog");
  // Holds the merge on its way to the service until the page has been left, so that leaving surely
  // happens while it is still open.
  const asked = new Deferred();
  await page.route("**/api/person/student/merge_students", (route) =>
    asked.promise.then(() => route.continue()),
  );
  await press(page, "Merge");
  // The first press asks for the merge, the second confirms it in the dialog that opens.
  await press(page, "Merge");
  // Whoever goes on isn't asked about what is on its way.
  await page.evaluate(() => (window.location.hash = "#/"));
  await page.getByRole("dialog").waitFor({ state: "detached" });
  // The count is taken once, after the dialogs have gone, so a question that was open would have
  // kept the step before from ending.
  expect(await page.getByText("Leave without saving?").count()).toBe(0);
  asked.resolve();
  // Rafael's old key leads to the merged person from now on: Ottilie's key and her ID W-1041, with
  // the display name Rafael Souza.
  await expect
    .poll(() => personRow(kivora.service.db, "person.rafael"))
    .toMatchObject({ person_id: "person.ottilie", display_name: "Rafael Souza", org_person_id: "W-1041" });
  await front(page).waitFor({ state: "detached" });

  // Or somebody without an id turns out to be the one who has it.
  const { db } = kivora.service;
  // The first twin has the ID, the second has none, which is why only the second is among the
  // unknown students.
  for (const [person_id, org_person_id] of [
    ["person.twin-1", "T-1"],
    ["person.twin-2", null],
  ] as const) {
    // Turns "person.twin-1" into "A twin-1", the name by which the field is found below.
    const student = { person_id, display_name: person_id.replace("person.", "A ") };
    db.put("person", { ...student, org_person_id, create_date: 0 });
    db.put("org_student", { ...student, org_id: DEMO.school });
  }
  await page.goto(`/#${SCHOOL}/unknown_students`);
  await page.getByLabel("Student ID of A twin-2").fill("T-1");
  await page.getByRole("button", { name: "Click here to merge" }).click();
  await press(page, "Merge");
  await press(page, "Merge");
  await page.getByLabel("Student ID of A twin-2").waitFor({ state: "detached" });
  // Asked for by the key of the twin who had no ID, the person now has T-1, whichever of the two
  // entries has remained.
  expect(personRow(db, "person.twin-2")!.org_person_id).toBe("T-1");
});

test("a teacher looks a student up, and finds one of the same name before making a second", async ({
  kivora,
}) => {
  const { db } = kivora.service;
  // Written before the page opens, so that its first load finds the flag as it should be.
  db.put("feature_flag", { flag: "add-students-from-school-directory", value: "false" });
  const page = await openAs(kivora, "teacher", `/teacher_settings/manage_students/${DEMO.readingClub}`);
  // This ID leads to nobody, so the page goes on to ask for a name.
  await page.getByPlaceholder("Enter a Student ID").fill("W-5000");
  await page.keyboard.press("Enter");
  await page.getByPlaceholder("Student Name").fill("hana sato");
  await page.keyboard.press("Enter");
  // The search by name ignores capitals. Her class and grade stand beside her, so a teacher can
  // tell her from somebody of the same name.
  await front(page).getByText("Enrolled in: Room 12 (Grade: 2)").click();
  // The class has accounts, and she has none.
  await page.getByLabel("Student Email").fill("hana@home.test");
  // Her address alone isn't enough: an account that isn't Google's needs a password to begin with,
  // and ticking the box below does away with that.
  await press(page, "Add Student");
  await page.getByText("You must enter a temporary password").waitFor();
  await press(page, "OK");
  await front(page).getByLabel("Google Account").check();
  await press(page, "Add Student");
  await front(page)
    .getByRole("button", { name: /^Hana Sato.*hana@home.test/ })
    .waitFor();
  // The address is now on the Hana who existed before, so she was taken over and no second one was
  // made.
  expect(personRow(db, "person.hana")!.email).toBe("hana@home.test");
});

test("the school's tools archive who has left, and remind who never came", async ({ kivora }) => {
  const page = await openAs(kivora, "schooladmin", `${SCHOOL}/overview`);
  const { db, outbox } = kivora.service;
  const teacher = { person_id: "person.late", email: "late@willowbrook.test", display_name: "Late" };
  // She is added after the page has opened, so the tool can't rely on what was loaded with it.
  db.put("person", { ...teacher, create_date: 0 });
  // The role makes her a teacher of this school. Nothing here marks her as having come, so she is
  // one to be reminded.
  db.put("person_role", { person_id: "person.late", role: "teacher", scope_id: DEMO.school });
  await page.getByText("Resend Account Activation Emails").click();
  await press(page, "Send Account Activation Emails");
  await expect.poll(() => outbox.to("late@willowbrook.test")?.link).toContain("activate_account");
  await press(page, "Exit");

  await page.getByText("Archive Old Classes").click();
  // A day before any class was made, so that the tool finds nothing and leaves the classes alone
  // for the steps that follow.
  await front(page).getByLabel("Archive all classes created before").fill("01/01/1960");
  await press(page, "Archive Classes");
  await page.getByText("No classes from before this day are left to archive.").waitFor();
  await press(page, "OK");
  // The message is closed by OK, the tool's own dialog behind it by Escape.
  await page.keyboard.press("Escape");

  await page.getByText("Archive Student Accounts").click();
  await expectAccessible(page, "dialog");
  // As with the merge, the first press asks and the second, under another name, confirms.
  await press(page, "Archive Old Student Accounts");
  await press(page, "Archive Accounts");
  await page.getByText("Archiving Inactive Students").waitFor();
  // Looks for an entry without a date of archiving, so finding none is what shows that Ottilie has
  // been archived.
  const isActive = "SELECT 1 FROM org_student WHERE person_id = 'person.ottilie' AND archive_date IS NULL";
  expect(db.has(isActive)).toBe(false);
});

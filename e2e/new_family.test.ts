/*
 * Follows families from an invitation to their child's journal, by mail, by the class's link and
 * by a scanned sheet. Links are read from the service's outbox or from the page, and their hash is
 * opened on the test's own server. Where the teacher's side isn't the subject, invitations and
 * codes are made directly in the service. Several tests stay on one page while accounts change,
 * because what a device still remembers of the last person is what they check, so the order of
 * visits and sign-outs matters.
 */
import type { Page } from "playwright-core";
import { classCode } from "../service/people/class_codes";
import { DEMO, DEMO_PASSWORD } from "../service/people/demo";
import { topicOf } from "../service/messaging/topics";
import { invitationSender } from "../service/people/families/invitations";
import { BADGE_POLL_INTERVAL_MS } from "../src/console/constants/limits";
import { holdUp } from "./camera";
import { expect, PHONE, test } from "./kivora";
import { beginPost, pressNext, waitForFeed } from "./post_page";
import { comeAs, goBackMeanwhile, openAs } from "./sign_in";

const PASSWORD = "long enough";

/**
 * Leaves out the email address: the form behind a mailed invitation is sent without one being
 * filled in, and whoever comes by the class's link adds it separately.
 */
async function fillIn(page: Page, firstName: string, lastName: string): Promise<void> {
  await page.getByLabel("First Name").fill(firstName);
  await page.getByLabel("Last Name").fill(lastName);
  await page.getByLabel("Password", { exact: true }).fill(PASSWORD);
  await page.getByLabel("Confirm Password").fill(PASSWORD);
}

async function seeWelcome(page: Page): Promise<void> {
  await page.getByRole("heading", { name: "Welcome to Kivora" }).waitFor();
  // The welcome has three slides with a Next on each. What comes after the last one is left to the
  // caller to await.
  for (let slide = 0; slide < 3; slide++) await page.getByRole("button", { name: "Next" }).click();
}

/** A link that came with a mail, on somebody's own phone. */
const hashOf = (link: string) => new URL(link).hash;

test("from an empty account to a family that likes its child's first post", async ({ kivora }) => {
  const { outbox } = kivora.service;
  const teacher = await openAs(kivora, "newteacher", "/");

  // A class, and on the way to its families its first students.
  await teacher.getByRole("button", { name: "Create your first class!" }).click();
  await teacher.getByLabel("Name your class").fill("Room 21");
  await teacher.getByRole("button", { name: "2nd" }).click();
  await teacher.getByRole("button", { name: "Next" }).click();
  await teacher.getByTestId(":add-families-button").click();
  await teacher.getByTestId(":no-students-in-class-add-students").click();
  await teacher.getByRole("button", { name: "No", exact: true }).click();
  await teacher.getByRole("button", { name: "Shared Devices" }).click();
  // Enter after a name opens another field, and the last one is the newest, so Sam doesn't
  // overwrite Mila.
  for (const name of ["Mila Novak", "Sam Osei"]) {
    await teacher.getByRole("textbox", { name: "Student name" }).last().fill(name);
    await teacher.keyboard.press("Enter");
  }
  await teacher.getByRole("button", { name: "Save" }).click();
  await teacher.getByText("Scan this code").first().waitFor();
  await teacher.getByRole("button", { name: "Exit" }).click();
  // The dot in the pattern passes over the path's own "class/" and finds the id:
  // "/class/class.ab-1/feed" gives "class.ab-1".
  const classId = /class\.[\w-]+/.exec(teacher.url())![0];

  // One family is invited by mail, the other gets the class's link.
  await teacher.getByTestId(":add-families-button").click();
  // The row is found by the student's name, so that the address is entered for Mila and not for
  // Sam. The same row later has to show that the invitation is pending.
  const mila = teacher.getByTestId(":student-invites-row").filter({ hasText: "Mila Novak" });
  await mila.getByTestId(":family-member-email-and-phone-input").fill("jana@mail.test");
  await teacher.getByTestId(":add-family-member-done-button").click();
  await teacher.getByText("You invited 1 family to connect!").waitFor();
  await teacher.getByTestId(":family-invite-success-return-to-feed").click();
  await mila.getByTestId(":invite-pending").waitFor();
  await teacher.getByTestId(":family-invite-modal-share-invite link").click();
  const classLink = (await teacher.getByTestId(":share-invite-link-url").textContent())!;

  const jana = await kivora.open(`/${hashOf(outbox.to("jana@mail.test")!.link!)}`, PHONE);
  await fillIn(jana, "Jana", "Novak");
  await jana.getByRole("button", { name: "Create Account" }).click();
  await seeWelcome(jana);
  await jana.getByText("There aren’t any posts yet.").waitFor();

  // This page gets a clock of its own, which the test moves on further down instead of waiting for
  // the next poll in real time.
  const kofi = await kivora.open(`/${hashOf(classLink)}`, { ...PHONE, hasOwnClock: true });
  await kofi.getByRole("button", { name: "Sam Osei" }).click();
  await kofi.getByRole("button", { name: "OK", exact: true }).click();
  await fillIn(kofi, "Kofi", "Osei");
  await kofi.getByLabel("Email").fill("kofi@mail.test");
  await kofi.getByRole("button", { name: "Create Family Member Account" }).click();
  // The class's link is the same for all its families, so the teacher has to approve Kofi. Jana's
  // mail was meant for one child, and she needed no approval.
  await kofi.getByText("Sofia Brandt needs to approve your access").waitFor();
  await kofi.getByRole("button", { name: "OK", exact: true }).click();
  await seeWelcome(kofi);
  await kofi.getByText("You’re not connected to any students yet.").waitFor();

  // The teacher lets Kofi in from the mail, and posts Sam's first work.
  await teacher.goto(`/${hashOf(outbox.to("newteacher@kivora.test")!.link!)}`);
  await teacher.getByText("Kofi Osei can now see Sam Osei's journal.").waitFor();
  // Kofi's page isn't reloaded. Once its clock has gone on by the polling interval, it has to ask
  // again and change from "not connected" to an empty journal.
  await kofi.clock.runFor(BADGE_POLL_INTERVAL_MS);
  await kofi.getByText("There aren’t any posts yet.").waitFor();
  await beginPost(teacher, classId, "note");
  await teacher.getByRole("textbox", { name: "Type a Note" }).fill("Sam built a bridge of paper.");
  await pressNext(teacher);
  await pressNext(teacher);
  // Two presses of Next lead from the note to the choice of students. Only Sam is ticked, which is
  // why the post must stay hidden from Mila's family at the end.
  await teacher.getByRole("checkbox", { name: "Sam Osei" }).check();
  await pressNext(teacher);
  await waitForFeed(teacher);

  const link = outbox.to("kofi@mail.test")!.link!;
  await kofi.goto(`/${hashOf(link)}`);
  await kofi.getByRole("button", { name: "Home" }).click();
  await kofi.getByText("Sam built a bridge of paper.").waitFor();
  await kofi.getByRole("button", { name: "Like" }).click();
  // The teacher's page was loaded before the like, so it is loaded again to show who gave it.
  await teacher.reload();
  await teacher.getByText("Kofi Osei").first().waitFor();

  // Mila's family sees nothing of Sam.
  await jana.reload();
  await jana.getByText("There aren’t any posts yet.").waitFor();
  // The count doesn't wait, so it comes after the sentence about the empty journal, when the
  // reloaded page has its answer.
  expect(await jana.getByText("bridge of paper").count()).toBe(0);
});

test("an address is pasted without the blanks that mails and tables give along", async ({ kivora }) => {
  const page = await openAs(kivora, "coteacher", "/invite_families/class.room-3");
  // Without these permissions the page could neither write to the clipboard nor be given its
  // content.
  await page.context().grantPermissions(["clipboard-read", "clipboard-write"]);
  const input = page.getByTestId(":family-member-email-and-phone-input").first();
  // Goes through the real clipboard and the real shortcut. Filling the field would set its value
  // without a paste, and what the page does on pasting would never run.
  const paste = async (text: string) => {
    await page.evaluate((copied) => navigator.clipboard.writeText(copied), text);
    await input.press("ControlOrMeta+V");
  };
  const holds = (text: string) => expect.poll(() => input.inputValue()).toBe(text);
  // A tab stands before the address, and a no-break space and a line break after it. All of them
  // have to go, or the address wouldn't count as valid for the button below.
  await paste("\tmaria@mail.test\u00a0\r\n");
  await holds("maria@mail.test");
  await expect.poll(() => page.getByTestId(":add-family-member-done-button").isEnabled()).toBe(true);

  await input.press("Home");
  await paste(" ana ");
  await page.keyboard.type(".");
  await holds("ana.maria@mail.test");
  // The first undo takes back the dot and the second the pasted "ana". The cleaned text must
  // therefore go in as a step that the browser can undo, which a value set by script isn't.
  await input.press("ControlOrMeta+Z");
  await holds("anamaria@mail.test");
  await input.press("ControlOrMeta+Z");
  await holds("maria@mail.test");

  // What somebody types stays as it is.
  await input.press("End");
  await page.keyboard.type(" ");
  await holds("maria@mail.test ");
});

test("an invitation finds its family, whoever used the device last, and lets go of it again", async ({
  kivora,
}) => {
  const { outbox } = kivora.service;
  const page = await openAs(kivora, "coteacher", "/invite_families/class.room-3", PHONE);
  const lotte = page.getByTestId(":student-invites-row").filter({ hasText: "Lotte" });
  const input = lotte.getByTestId(":family-member-email-and-phone-input");
  const send = page.getByTestId(":add-family-member-done-button");
  // The address lacks the last part of its domain, so the row complains and nothing can be sent
  // until ".test" is added.
  await input.fill("family@kivora");
  await lotte.getByText("Invalid Contact Format").waitFor();
  await expect.poll(() => send.isEnabled()).toBe(false);
  await input.fill("family@kivora.test");
  // Two presses send one invitation.
  await send.dblclick();
  await page.getByText("You invited 1 family to connect!").waitFor();
  const link = outbox.to("family@kivora.test")!.link!;

  // The colleague who sent the invitation is still signed in on this page. The link has to lead to
  // the family's sign-in all the same, with the invited address filled in.
  await page.goto(`/${hashOf(link)}`);
  await page.getByText("Welcome back!").waitFor();
  expect(await page.getByText("Somebody else?").count()).toBe(0);
  await expect.poll(() => page.getByLabel("Email Address").inputValue()).toBe("family@kivora.test");
  // Used twice: once for the sign-in that is interrupted by going back, and once more after coming
  // forward again. The invitation has to survive the first, as Lotte's journal shows.
  const enter = async () => {
    await page.getByLabel("Password", { exact: true }).fill(DEMO_PASSWORD);
    // A second press at the same place within a moment would count as one with the first.
    await page.keyboard.press("Enter");
  };
  await goBackMeanwhile(page, "/api/auth/login", enter);
  await page.goForward();
  await enter();
  await page.getByRole("button", { name: "Journals", exact: true }).click();
  await page.getByText("Lotte Lindqvist").waitFor();

  // The other parent, to whom the mail was passed on, needs one of their own.
  const other = await kivora.open(`/${hashOf(link)}`, PHONE);
  // The first parent has accepted the invitation by now. A new page without any sign-in gets no
  // second account out of the same link.
  await other.getByText("Please ask the teacher for an invitation of your own.").waitFor();

  // Long accepted, it ends nothing by a slip.
  await page.goto(`/${hashOf(link)}/decline`);
  // Cancel has to leave the connection as it is, so Lotte is still there afterwards.
  await page.getByRole("button", { name: "Cancel" }).click();
  await page.getByText("Lotte Lindqvist").first().waitFor();
  // The mail's lower part ends with the link after "Decline all: ". Splitting there gives the text
  // before it and the link, and the first of them is skipped.
  const [, declineAll] = outbox.to("family@kivora.test")!.below!.split("Decline all: ");
  const hana = {
    student_id: "person.hana",
    contact: "family@kivora.test",
    contact_key: "family@kivora.test",
  };
  // A second invitation to the same address is still open when everything is declined. The link
  // was read before this, so it is the one from the older mail about Lotte.
  invitationSender(kivora.service, DEMO.teacher, DEMO.room12)(hana);
  await page.goto(`/${hashOf(declineAll!)}`);
  await page.getByRole("button", { name: "Leave", exact: true }).click();
  await page.getByText(/You've been removed from .*Hana.*'s journal/).waitFor();
  await page.getByRole("link", { name: "Go to Kivora" }).click();
  await page.getByRole("button", { name: "Journals", exact: true }).click();
  // Felix was connected without these invitations and has to stay. Seeing him first also means
  // that the list has loaded before Lotte is found missing.
  await page.getByText("Felix Marchetti").waitFor();
  await expect.poll(() => page.getByText("Lotte Lindqvist").count()).toBe(0);
});

test("who has forgotten their password comes back to the invitation, and the next one at that device doesn't", async ({
  kivora,
}) => {
  const { outbox } = kivora.service;
  const email = "family2@kivora.test";
  // The teacher wrote the address with capitals, and the key holds it in lower case. The
  // invitation is looked up in the outbox as written, the mail for the password under the
  // account's own spelling.
  const invited = { student_id: "person.hana", contact: "Family2@Kivora.test", contact_key: email };
  invitationSender(kivora.service, DEMO.teacher, DEMO.room12)(invited);
  const shared = await kivora.open(`/${hashOf(outbox.to(invited.contact)!.link!)}`, PHONE);
  await shared.getByRole("link", { name: "Forgot Password?" }).click();
  await shared.getByRole("button", { name: "Send Password Reset Email" }).click();
  await shared.getByRole("button", { name: "OK", exact: true }).click();
  // The shared device ends at the choice of a role and not at the invitation, so whoever uses it
  // next isn't led into somebody else's.
  await shared.getByTestId(":login-family-role").waitFor();

  // The reset link is opened on another page, which has never seen the invitation. It still has to
  // come back to it after the new password, so the way there can't depend on the first device.
  const page = await kivora.open(`/${hashOf(outbox.to(email)!.link!)}`, PHONE);
  await page.getByLabel("New password").fill(PASSWORD);
  await page.getByRole("button", { name: "Change password" }).click();
  await page.getByText("Password changed. Please sign in.").waitFor();
  await page.getByText("Welcome back!").waitFor();
  await page.getByLabel("Password", { exact: true }).fill(PASSWORD);
  await page.keyboard.press("Enter");
  await page.getByRole("button", { name: "Journals", exact: true }).click();
  await page.getByText("Hana Sato").waitFor();

  // The mail's link would sign them out again.
  await page.goBack();
  await page.goBack();
  // Two steps back pass the sign-in and the invitation. The address with the mail's link must have
  // been replaced in the history, or it would turn up here.
  expect(page.url()).not.toContain("change_password");
});

test("who scans the sheet of a second child signs in to their account, and finds the child there", async ({
  kivora,
}) => {
  const page = await kivora.open("/#/login?role=parent&signup=true");
  // Makes the family code for one student of Room 12 and holds it before the camera. That happens
  // before the scan is pressed, so that the camera has the code in view when it starts. It ends at
  // the form for a new account.
  const scan = async (person_id: string) => {
    await holdUp(page, classCode(kivora.service, "family", DEMO.room12, { person_id }).code);
    await page.getByTestId(":scan-qr").click();
    await page.getByRole("button", { name: "Create Account" }).click();
    await page.getByLabel("First name").waitFor();
  };
  const enter = async (email = "family@kivora.test") => {
    await page.getByLabel("Email").fill(email);
    await page.getByLabel("Password", { exact: true }).fill(DEMO_PASSWORD);
    await page.keyboard.press("Enter");
  };

  await scan("person.noor");
  // The family has an account already, so it changes from signing up to signing in. The scanned
  // child has to be kept across that change.
  await page.getByTestId(":switch-signup-tabs").click();
  await enter();
  await page.getByRole("heading", { name: "Connect to Noor van der Velde?" }).waitFor();
  await page.getByRole("button", { name: "Confirm" }).click();
  await page.waitForURL("**/#/family/journals/person.noor");

  // Whoever begins anew at the choice of a role may be the next one at this device.
  await page.goto("/#/logout");
  await page.getByTestId(":login-family-role").click();
  await page.getByTestId(":switch-signup-tabs").click();
  await scan("person.hana");
  // The scan of Hana's sheet is left by way of the home page. The sign-in after it has to count as
  // somebody new and must not ask about Hana.
  await page.getByRole("button", { name: "Go to Kivora Home" }).click();
  await page.getByTestId(":login-family-role").click();
  await enter();
  await page.getByText("Noor van der Velde").first().waitFor();
  // Noor, connected in the first part, is awaited before this. The journal is then there, and a
  // question about another child would have had its chance to appear.
  expect(await page.getByRole("alertdialog").count()).toBe(0);

  // A child who tries the sheet with an account of their own doesn't become anybody's family.
  await page.goto("/#/logout");
  await page.getByTestId(":login-family-role").click();
  await page.getByTestId(":switch-signup-tabs").click();
  await scan("person.hana");
  await page.getByTestId(":switch-signup-tabs").click();
  // The child's account signs in right after the scan, without leaving the form. It has to arrive
  // at the student's own page, with no question about a connection to Hana.
  await enter("student@kivora.test");
  await page.getByText("Mateo Herrera").first().waitFor();
  expect(await page.getByRole("alertdialog").count()).toBe(0);
});

test("whoever is let in reads nothing of no students beside the first messages", async ({ kivora }) => {
  const page = await comeAs(kivora, "pending");
  // An idle page asks only once a minute what else is new.
  await page.route("**/api/poll/notifications_count*", (route) => route.abort());
  await page.goto("/");
  await page.getByText("You’re not connected to any students yet.").waitFor();
  const { db, events } = kivora.service;
  const topic = topicOf("unreadMessagingCount", DEMO.pendingFamily);
  // The approval must not be written before the page listens for this topic. Nobody would hear of
  // it then, and with the counting request cut off the page would have no other hint.
  await expect.poll(() => events.listenerCount(topic)).toBe(1);
  db.change("family", { parent_id: DEMO.pendingFamily, child_id: "person.chloe", approved: true });
  // The feed has to follow the approval without a reload. Its heading need only be in the
  // document, whether it can be seen or not.
  await page.getByRole("heading", { name: "Post Feed" }).waitFor({ state: "attached" });
});

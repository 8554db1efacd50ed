import type { Page } from "playwright-core";
import { endSessionsOf } from "../service/sessions";
import { expect, test } from "./kivora";
import { findAccount, signIn } from "./sign_in";

const whoIsSignedIn = (page: Page) => page.getByTestId(":signed-in-as").textContent();
const signOut = (page: Page) => page.getByRole("button", { name: "Sign Out" });

async function isSignedOut(page: Page): Promise<boolean> {
  await page.getByRole("heading", { name: "Kivora" }).waitFor();
  return (await signOut(page).count()) === 0;
}

test("a device without accounts starts signed out, wherever its address led", async ({ kivora }) => {
  const page = await kivora.open("/somewhere?class=5&x=1");
  expect(await isSignedOut(page)).toBe(true);
  expect(page.url()).toBe(`${kivora.url}/?class=5`);
  expect(await page.title()).toBe("Kivora");
});

test("each tab keeps its own account, over reloads and the other tab's sign-out", async ({ kivora }) => {
  const teacher = findAccount(kivora, "teacher@kivora.test");
  const family = findAccount(kivora, "family@kivora.test");
  const first = await kivora.open();
  await signIn(first, teacher);
  const second = await first.context().newPage();
  await second.goto("/");
  expect(await whoIsSignedIn(second)).toBe(teacher.name);

  await signIn(second, family);
  await Promise.all([first.reload(), second.reload()]);
  expect(await whoIsSignedIn(first)).toBe(teacher.name);
  expect(await whoIsSignedIn(second)).toBe(family.name);

  await signOut(second).click();
  await signOut(second).waitFor({ state: "detached" });
  await second.reload();
  expect(await isSignedOut(second)).toBe(true);
  await first.reload();
  expect(await whoIsSignedIn(first)).toBe(teacher.name);
});

test("a session that has ended signs its tab out", async ({ kivora }) => {
  const teacher = findAccount(kivora, "coteacher@kivora.test");
  const page = await kivora.open();
  await signIn(page, teacher);
  endSessionsOf(kivora.service, teacher.id);
  await page.reload();
  expect(await isSignedOut(page)).toBe(true);
});

test("an account that can't be loaded can be tried again", async ({ kivora }) => {
  const teacher = findAccount(kivora, "teacher@kivora.test");
  const page = await kivora.open();
  await kivora.stopService();
  await page.getByLabel("Id").fill(teacher.id);
  await page.getByLabel("Token").fill(teacher.token);
  await page.getByRole("button", { name: "Sign in", exact: true }).click();
  const retry = page.getByRole("button", { name: "Retry" });
  await retry.waitFor();
  await kivora.startService();
  await retry.click();
  expect(await whoIsSignedIn(page)).toBe(teacher.name);
});

test("the sign-in of an older version is taken over", async ({ kivora }) => {
  const teacher = findAccount(kivora, "teacher@kivora.test");
  const page = await kivora.open();
  await page.context().addCookies([
    { name: "authToken", value: encodeURIComponent(JSON.stringify(teacher.token)), url: kivora.url },
    { name: "currentRole", value: encodeURIComponent(JSON.stringify("teacher")), url: kivora.url },
  ]);
  await page.reload();
  expect(await whoIsSignedIn(page)).toBe(teacher.name);
  const left = (await page.context().cookies()).map(({ name }) => name);
  expect(left).not.toContain("currentRole");
});

test("support sees the conversations of the signed-in person", async ({ kivora }) => {
  const page = await kivora.open();
  await signIn(page, findAccount(kivora, "teacher@kivora.test"));
  await page.goto("/debugConversations");
  const text = await page.locator("pre").textContent();
  expect(JSON.parse(text!)).toHaveProperty("person.person.conversationsConnection.edges");
});

test("a screen for others leads to sign-in, or to the device's other accounts, and back", async ({
  kivora,
}) => {
  const page = await kivora.open("/district/district.1/settings");
  const back = encodeURIComponent(`${kivora.url}/district/district.1/settings`);
  await page.waitForURL(`**/#/login/?brevolinref=${back}`);

  await page.goto("/");
  await signIn(page, findAccount(kivora, "family@kivora.test"));
  await signIn(page, findAccount(kivora, "teacher@kivora.test"));
  await page.goto("/district/district.1/settings");
  await page.waitForURL(
    `**/#/switch_account/?brevolinref=${back}&force_login=signin&logout_reason=You%20don*`,
  );
});

test("a screen's script is asked for again when it doesn't come", async ({ kivora }) => {
  const page = await kivora.open();
  await signIn(page, findAccount(kivora, "teacher@kivora.test"));
  let failures = 2;
  await page.route("**/debug_conversations_screen*", (route) =>
    failures-- > 0 ? route.abort() : route.continue(),
  );
  await page.goto("/debugConversations");
  await page.locator("pre").waitFor();

  failures = Infinity;
  await page.reload();
  await page.getByRole("alert").getByText("please force quit the app or refresh your browser").waitFor();
});

test("the way back to a console screen is remembered, not shown", async ({ kivora }) => {
  const referrer = `${kivora.url}/#/home?next=%2Fitem%2F1`;
  const page = await kivora.open(`/?webappref=${encodeURIComponent(referrer)}&class=5`);
  await page.waitForURL(`${kivora.url}/?class=5`);
  expect(await page.evaluate(() => sessionStorage.getItem("webappReferrer"))).toBe(referrer);
});

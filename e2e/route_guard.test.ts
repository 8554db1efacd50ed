import { DEMO } from "../service/school/demo";
import { expect, test } from "./kivora";
import { findAccount, signIn } from "./sign_in";

const address = () => decodeURIComponent(location.hash);

test("a visitor is led to the sign-in, wherever the address was to lead", async ({ kivora }) => {
  const page = await kivora.open(`/?ref=x#/class/${DEMO.room12}`);
  await page.waitForURL(/#\/login\//);
  expect(await page.evaluate(address)).toBe(`#/login//class/${DEMO.room12}?ref=x`);
});

test("who opens another role's screen ends at home, and the sign-out ends at the sign-in", async ({
  kivora,
}) => {
  const page = await kivora.open();
  await signIn(page, findAccount(kivora, "family@kivora.test"));
  await page.evaluate(() => (location.hash = "#/family/journals"));
  await page.waitForFunction(() => document.title === "Journals - Kivora");
  await page.evaluate((room) => (location.hash = `#/class/${room}`), DEMO.room12);
  await page.waitForURL("**/#/family/feed");
  await page.goBack();
  await page.waitForFunction(() => document.title === "Journals - Kivora");

  await page.evaluate(
    () => (location.hash = "#/logout/%2Ffamily%2Fjournals?force_login=signin&logout_reason=Why&x=1"),
  );
  await page.waitForURL(/#\/login\//);
  expect(await page.evaluate(address)).toBe("#/login//family/journals?force_login=signin&logout_reason=Why");
  expect(await page.evaluate(() => document.cookie)).not.toContain("authToken");
});

test("without a connection a screen waits, and opens when it is back", async ({ kivora }) => {
  const page = await kivora.open();
  await signIn(page, findAccount(kivora, "teacher@kivora.test"));
  await page.waitForLoadState("networkidle");
  await page.context().setOffline(true);
  await page.evaluate((room) => (location.hash = `#/class/${room}`), DEMO.room12);
  await page.getByText("No Internet Connection").waitFor();
  await page.context().setOffline(false);
  await page.getByText("This page isn't ready yet.").waitFor();
  expect(await page.getByText("No Internet Connection").count()).toBe(0);
});

test("a service that fails says so, and a screen opens at the next try", async ({ kivora }) => {
  const page = await kivora.open();
  await signIn(page, findAccount(kivora, "teacher@kivora.test"));
  const dashboard = "**/get_dashboard_info_v3*";
  await page.route(dashboard, (route) => route.fulfill({ status: 500 }));
  await page.evaluate((room) => (location.hash = `#/class/${room}`), DEMO.room12);
  await page.getByText("Sorry, something went wrong. Please try again.").waitFor();
  await page.unroute(dashboard);
  await page.getByRole("button", { name: "OK" }).click();
  await page.getByText("This page isn't ready yet.").waitFor();
});

test("an account that comes late still finds the screen of its address", async ({ kivora }) => {
  const page = await kivora.open();
  await signIn(page, findAccount(kivora, "teacher@kivora.test"));
  const account = "**/auth_or_class_user_info*";
  await page.route(account, (route) => route.abort());
  for (const address of [`/#/class/${DEMO.room12}`, "/#/"]) {
    await page.goto(address);
    await page.reload();
    await page.getByRole("button", { name: "Retry" }).waitFor();
    await page.unroute(account);
    await page.getByRole("button", { name: "Retry" }).click();
    await page.waitForURL(`**/#/class/${DEMO.room12}`);
    await page.getByText("This page isn't ready yet.").waitFor();
    await page.route(account, (route) => route.abort());
  }
});

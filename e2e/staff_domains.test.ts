/*
 * Covers the infographic for a domain from two sides: a teacher generates and mails it, and staff
 * reach it through the domain lookup and give it a title. The first test ends in the outbox and a
 * cleared form, the second on the shared page that opens in a new window.
 */
import { expectAccessible } from "./accessibility";
import { expect, test } from "./kivora";
import { openAs } from "./sign_in";

test("a teacher makes a picture of what their district does, and mails it home", async ({ kivora }) => {
  const page = await openAs(kivora, "teacher", "/org/generate_infographic");
  const domain = page.getByRole("textbox", { name: "Domain (required)" });
  await domain.fill("nobody.test");
  await domain.press("Enter");
  await page.getByText("Looks like your district hasn't started using Kivora yet!").waitFor();
  await page.getByRole("button", { name: "Ok" }).click();
  await domain.fill("kivora.test");
  await expectAccessible(page);
  await page.getByRole("button", { name: "Generate Infographic" }).click();
  const picture = page.getByRole("img", { name: "What kivora.test does with Kivora" });
  await picture.waitFor();
  // The element exists before its data does. While loading the expression is false, a broken image
  // gives 0, and a loaded one gives its width, 1080.
  await expect
    .poll(() => picture.evaluate((image: HTMLImageElement) => image.complete && image.naturalWidth))
    .toBe(1080);
  // The stray spaces and the empty entry between the two commas must not keep either address from
  // getting its mail.
  await page.getByRole("textbox", { name: /Take this home/ }).fill(" one@home.test ,, two@home.test");
  await expectAccessible(page);
  await page.getByRole("button", { name: "Email Infographic" }).click();
  await expect
    .poll(() => kivora.service.outbox.to("two@home.test")?.subject)
    .toBe("Your infographic from Kivora");
  // Read without a poll, which relies on the first address being served no later than the second.
  expect(kivora.service.outbox.to("one@home.test")).toBeDefined();
  await page.getByRole("button", { name: "Clear" }).click();
  await expect.poll(() => domain.inputValue()).toBe("");
});

test("staff look up a domain", async ({ kivora }) => {
  const page = await openAs(kivora, "staff", "/admin/domain/lookup/kivora.test");
  await page.getByRole("link", { name: "org.willowbrook-primary" }).waitFor();
  await expectAccessible(page);
  await page.getByRole("textbox", { name: "Infographic Title" }).fill("Willowbrook District");
  await page.keyboard.press("Enter");
  const shared = page.waitForEvent("popup");
  await page.getByRole("link", { name: "Hosted share page link" }).click();
  // The title typed above takes the place of the domain in the picture's name.
  await (await shared).getByRole("img", { name: "What Willowbrook District does with Kivora" }).waitFor();
});

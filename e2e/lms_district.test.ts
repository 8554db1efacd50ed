/*
 * Takes one administrator's page through the setup dialog three times, against a running service
 * whose database the test also writes to. The first attempt fails on the address, the second on a
 * client that another district holds, the third goes through. The order counts, because the fields
 * keep their words from one attempt to the next.
 */
import { expectAccessible } from "./accessibility";
import { expect, test } from "./kivora";
import { openAs } from "./sign_in";

test("an administrator connects the district to its learning platform", async ({ kivora }) => {
  const { service, url } = kivora;
  // The steps below begin where a district without a registration begins, so none may be left.
  service.db.run("DELETE FROM lms_registration");
  const page = await openAs(kivora, "districtadmin", "/district/district.willowbrook");
  const press = (name: string) => page.getByRole("button", { name, exact: true }).click();
  await press("Learn More");
  await press("Start Setup");
  const config = page.getByText(/\/api\/lti\/config/);
  await expect
    .poll(() => config.textContent())
    .toBe(`${url}/api/lti/config?district_id=district.willowbrook`);
  await expectAccessible(page, "dialog");

  const connect = page.getByRole("button", { name: "Set Up Canvas Integration" });
  await page.getByLabel("Canvas URL").fill("canvas.valley.test");
  await page.getByLabel("Kivora Client ID").fill("77");
  // Both fields are filled by now, so the open checkbox alone keeps the button locked.
  await expect.poll(() => connect.isDisabled()).toBe(true);
  await page.getByRole("checkbox").check();
  await connect.click();
  await page.getByText("Invalid Canvas Url").waitFor();
  await press("Close");
  await page.getByLabel("Canvas URL").fill("https://canvas.valley.test");

  // Another district gets the very pair typed above, the address with client 77, so the second
  // attempt is refused. Client 78 at the same address is free.
  service.db.put("district", { district_id: "district.other", name: "Other", create_date: 0 });
  const taken = { issuer: "https://canvas.valley.test", client_id: "77", district_id: "district.other" };
  service.db.put("lms_registration", { ...taken, create_date: 0 });
  await connect.click();
  await page.getByText("don't look correct").waitFor();
  await press("Close");
  // What was typed is still there; only the last step has to be looked at again.
  await page.getByLabel("Kivora Client ID").fill("78");
  await page.getByRole("checkbox").check();
  await connect.click();
  await page.getByText("78", { exact: true }).waitFor();
  await expect.poll(() => page.getByRole("dialog").textContent()).toContain("is set up for your district!");
  await press("Close");
  await page.getByText("Teachers can now use the Kivora integration in Canvas.").waitFor();
});

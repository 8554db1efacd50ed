import type { BrowserContextOptions, Page } from "playwright-core";
import { DEMO } from "../service/school/demo";
import { startSession } from "../service/sessions";
import { PHONE } from "./kivora";
import { expect, test, type ServedPieces } from "./served_piece";

const PIECE = "messaging/recipients.tsx";

async function open(pieces: ServedPieces, personId: string, options?: BrowserContextOptions) {
  const { service } = await pieces.serviceOf(PIECE);
  const token = startSession(service, { personId, method: "email" });
  const page = await pieces.open(PIECE, `${personId}/${encodeURIComponent(token)}`, options);
  await page.getByTestId(":msg-recipient-input").waitFor();
  return page;
}

const shot = (page: Page, name: string) => page.screenshot({ path: `/tmp/kivora/people_${name}.png` });

test("x", async ({ pieces }) => {
  for (const [device, options] of [["desk", { viewport: { width: 1000, height: 800 } }], ["phone", { ...PHONE, viewport: { width: 375, height: 700 } }]] as const) {
    const page = await open(pieces, DEMO.teacher, options);
    const input = page.getByTestId(":msg-recipient-input");
    await input.fill("a");
    await page.getByRole("option").first().waitFor();
    await page.waitForTimeout(700);
    await shot(page, `${device}_list`);
    await input.fill("Felix");
    await page.getByRole("option", { name: "Rosa" }).waitFor();
    await page.getByRole("option").nth(1).waitFor();
    await page.getByRole("option").nth(1).click();
    await input.fill("Amara");
    await page.getByRole("option", { name: "Kwame" }).waitFor();
    await page.getByRole("option").nth(1).waitFor();
    await page.waitForTimeout(700);
    await page.getByRole("option").nth(0).click();
    await page.waitForTimeout(300);
    await shot(page, `${device}_chips`);
    await page.getByTestId(":show-directory-button").click();
    await page.getByTestId(":class-list-selector").first().waitFor({timeout: 3000});
    await page.getByTestId(":class-list-selector").first().click();
    await page.getByTestId(":select-audience-family").click();
    await shot(page, `${device}_classes`);
    await page.getByTestId(":class-select-button").click();
    await page.waitForTimeout(500);
    await page.getByRole("button", { name: "Days" }).focus();
    await page.waitForTimeout(500);
    await shot(page, `${device}_summary`);
    await page.getByRole("button", { name: "Days" }).click();
    await page.getByTestId(":audit-messages-confirm-btn").waitFor();
    await page.waitForTimeout(500);
    await shot(page, `${device}_days`);
  }
  expect(1).toBe(1);
});

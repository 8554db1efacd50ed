import type { BrowserContextOptions, Page } from "playwright-core";
import { DEMO_PASSWORD } from "../service/people/demo";
import { rolesOf } from "../service/people/roles";
import { startSession } from "../service/sessions";
import { COOKIES } from "../src/core/storage/cookies";
import type { DeviceOptions } from "./chromium";
import type { Kivora } from "./kivora";

interface DemoAccount {
  id: string;
  name: string;
  email: string;
  /** As the sign-in page calls it. */
  role: string;
  /** Of a session of its own. */
  token: string;
}

export function findAccount({ service }: Pick<Kivora, "service">, email: string): DemoAccount {
  const { db } = service;
  const { person_id: id, display_name: name } = db.get<{ person_id: string; display_name: string }>(
    "SELECT person_id, display_name FROM person WHERE email = @email",
    { email },
  )!;
  const [role = ""] = rolesOf(db, id);
  const token = startSession(service, { personId: id, method: "email" });
  return { id, name, email, role: role === "district_admin" ? "org_admin" : role, token };
}

/**
 * Somebody of the demo school at a screen of theirs, on a device that knows them already. So no journey waits for a
 * sign-in that it isn't about.
 */
export function openAs(kivora: Kivora, name: string, path: string, options?: DeviceOptions): Promise<Page> {
  return kivora.open(`/#${path}`, { ...options, ...deviceOf(kivora, name) });
}

/**
 * The same person before they open Kivora: something is to stand in the way of its first request, or the journey takes
 * them elsewhere than home.
 */
export function comeAs(kivora: Kivora, name: string, options?: DeviceOptions): Promise<Page> {
  return kivora.open("about:blank", { ...options, ...deviceOf(kivora, name) });
}

/** The page takes over what an earlier version kept of their sign-in. */
export function cookiesOf(kivora: Pick<Kivora, "service">, name: string): [name: string, value: string][] {
  const { token, role } = findAccount(kivora, `${name}@kivora.test`);
  const kept = { [COOKIES.AUTH_TOKEN]: token, [COOKIES.CURRENT_ROLE]: role };
  return Object.entries(kept).map(([cookie, value]) => [cookie, encodeURIComponent(JSON.stringify(value))]);
}

export function deviceOf(
  kivora: Pick<Kivora, "service">,
  person: string,
): Pick<BrowserContextOptions, "storageState"> {
  const cookies = cookiesOf(kivora, person).map(([name, value]) => ({
    name,
    value,
    domain: "localhost",
    path: "/",
    expires: -1,
    httpOnly: false,
    secure: false,
    sameSite: "Lax" as const,
  }));
  return { storageState: { cookies, origins: [] } };
}

/** Adds the account to those of the device, and ends at its home. */
export async function signIn(page: Page, { email, name, role }: DemoAccount): Promise<void> {
  await page.goto(role === "student" ? "/#/student/login?addAccount" : `/#/login?role=${role}&addAccount`);
  await page.getByLabel("Email").fill(email);
  await page.getByLabel("Password", { exact: true }).fill(DEMO_PASSWORD);
  await page.keyboard.press("Enter");
  await page.getByTestId(":navSummaryTitle").getByText(name).waitFor();
}

/**
 * Sends a form that gets no reply, and goes back meanwhile. The page has to end the request, as the device may be in
 * other hands when a late reply comes.
 */
export async function goBackMeanwhile(page: Page, path: string, send: () => Promise<void>): Promise<void> {
  const address = `**${path}*`;
  await page.route(address, () => {});
  const sent = page.waitForRequest(address);
  const ended = page.waitForEvent("requestfailed", (request) => request.url().includes(path));
  await send();
  await sent;
  await page.goBack();
  await ended;
  await page.unroute(address);
}

export function whoIsSignedIn(page: Page): Promise<string | null> {
  return page.getByTestId(":navSummaryTitle").textContent();
}

/** The sign-in page asks who one is. */
export async function waitForSignInPage(page: Page): Promise<void> {
  await page.getByTestId(":login-teacher-role").waitFor();
}

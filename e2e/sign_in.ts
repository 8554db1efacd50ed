import type { Page } from "playwright-core";
import { startSession } from "../service/sessions";
import type { Kivora } from "./kivora";

export interface DemoAccount {
  id: string;
  name: string;
  token: string;
}

/** A person of the demo school with a session of their own. */
export function findAccount({ service }: Kivora, email: string): DemoAccount {
  const person = service.db.get<{ person_id: string; display_name: string }>(
    "SELECT person_id, display_name FROM person WHERE email = @email",
    { email },
  )!;
  const token = startSession(service, { personId: person.person_id, method: "email" });
  return { id: person.person_id, name: person.display_name, token };
}

export async function signIn(page: Page, { id, name, token }: DemoAccount): Promise<void> {
  await page.getByLabel("Id").fill(id);
  await page.getByLabel("Token").fill(token);
  await page.getByRole("button", { name: "Sign in", exact: true }).click();
  await page.getByTestId(":signed-in-as").getByText(name).waitFor();
}

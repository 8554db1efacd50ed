import type { Service } from "../service";
import type { Caller } from "../test_service";
import { followMembership } from "./membership";

/** Asks as the page does, with its own documents, and answers what the first field holds. */
export async function ask(
  caller: Caller,
  document: string,
  variables: Record<string, unknown> = {},
): Promise<any> {
  const data = await askForAll(caller, document, variables);
  return data && Object.values(data)[0];
}

export async function askForAll(
  caller: Caller,
  query: string,
  variables: Record<string, unknown> = {},
): Promise<any> {
  const reply = await caller.fetch("/kv2_gql", {
    method: "POST",
    headers: { "content-type": "application/json; charset=utf-8" },
    body: JSON.stringify({ query, variables }),
  });
  if (!reply.ok) return reply.status;
  const { data, errors } = (await reply.json()) as { data?: any; errors?: { message: string }[] };
  if (errors) throw new Error(errors.map(({ message }) => message).join("\n"));
  return data;
}

/** All changes of who belongs where. One round may not get through them on a busy machine. */
export function followAllMembership(service: Service): void {
  while (service.db.has("SELECT 1 FROM place_change")) followMembership(service);
}

import { randomUUID } from "node:crypto";

/** Ids say what they name: "class.6f1c…". */
export function newId(kind: string): string {
  return `${kind}.${randomUUID()}`;
}

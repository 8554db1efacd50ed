import { readFileSync } from "node:fs";
import type { Subsystem } from "../../subsystems";

export const families: Subsystem = {
  schema: readFileSync(new URL("schema.sql", import.meta.url), "utf8"),
};

import { readFileSync } from "node:fs";
import type { Subsystem } from "../../subsystems";

export const settings: Subsystem = {
  schema: readFileSync(new URL("schema.sql", import.meta.url), "utf8"),
};

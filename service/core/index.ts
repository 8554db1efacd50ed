import { readFileSync } from "node:fs";
import type { Subsystem } from "../subsystems";
import { addRoutes } from "./routes";

export const core: Subsystem = {
  schema: readFileSync(new URL("schema.sql", import.meta.url), "utf8"),
  addRoutes,
};

/*
 * Combines the schema, read from disk as the module loads, with the demo data maker.
 */
import { readFileSync } from "node:fs";
import type { Subsystem } from "../subsystems";
import { makeDemoSchool } from "./demo";

export const school: Subsystem = {
  schema: readFileSync(new URL("schema.sql", import.meta.url), "utf8"),
  addRoutes() {},
  makeDemoData: makeDemoSchool,
};

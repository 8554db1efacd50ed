import { readFileSync } from "node:fs";
import { person } from "../rights";
import type { Subsystem } from "../subsystems";
import { activityGrid } from "./activity_grid";
import { makeDemoProgress } from "./demo";

/** How far the students of a class are. All of it is worked out from activities, answers and posts. */
export const progress: Subsystem = {
  schema: readFileSync(new URL("schema.sql", import.meta.url), "utf8"),
  makeDemoData: makeDemoProgress,

  addRoutes(api) {
    api.get("/api/prompt/progress_grid", person, activityGrid);
  },
};

import { person } from "../rights";
import type { Subsystem } from "../subsystem";
import { activityGrid } from "./activity_grid";
import { makeDemoProgress } from "./demo";
import { exportActivities, exportSkills } from "./exports";
import { addReportLinks } from "./links";
import { skillGrid } from "./skill_grid";

/** How far the students of a class are. All of it is worked out from activities, answers and posts. */
export const progress: Subsystem = {
  schema: new URL("schema.sql", import.meta.url),
  makeDemoData: makeDemoProgress,

  addRoutes(api) {
    api.get("/api/prompt/progress_grid", person, activityGrid);
    api.get("/api/skills/progress_dashboard", person, skillGrid);
    api.get("/api/prompt/progress_activity_export", person, exportActivities);
    api.get("/api/skills/progress_skills_export", person, exportSkills);
    addReportLinks(api);
  },
};

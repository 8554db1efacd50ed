import { person } from "../../rights";
import type { Subsystem } from "../../subsystem";
import { forStaff } from "../rights";
import { answerActivity, planAnswers } from "./answers";
import { assignActivities, checkAssignment } from "./assignments";

/** Fills a class with made-up work, for whoever wants to see its pages busy. */
export const testData: Subsystem = {
  addRoutes(api) {
    api.get("/api/admin/tool/assign_prompts", person, forStaff(checkAssignment));
    api.post("/api/admin/tool/assign_prompts", person, forStaff(assignActivities));
    api.get("/api/admin/tool/create_prompt_responses", person, forStaff(planAnswers));
    api.post("/api/admin/tool/create_prompt_responses", person, forStaff(answerActivity));
  },
};

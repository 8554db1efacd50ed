import { person, signedIn } from "../rights";
import type { Subsystem } from "../subsystem";
import { linkDetails } from "./links";
import { suggestQuestions } from "./questions";

/** What the canvas asks for while somebody draws. Its pages are kept with the posts. */
export const canvas: Subsystem = {
  addRoutes(api) {
    api.get("/api/util/link_details", signedIn, linkDetails);
    api.get("/api/prompt/generate_question", person, suggestQuestions);
  },
};

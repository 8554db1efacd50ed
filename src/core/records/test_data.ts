/** How staff fill a class with made-up work, to see its pages busy. */

/** How many are assigned at once. */
export const MOST_ACTIVITIES = 50;

interface TestClass {
  class_id: string;
  name: string;
}

interface TestSkill {
  skill_id: string;
  name: string;
}

interface TestFolder {
  tag_id: string;
  name: string;
}

/** GET /api/admin/tool/assign_prompts */
export interface CheckedAssignment {
  class: TestClass;
  /** Those of the typed ids that the class can use; nothing where there are none. */
  skills?: TestSkill[];
  /** All folders of the class. */
  tags: TestFolder[];
}

/** GET /api/admin/tool/create_prompt_responses */
export interface AnswerPlan {
  class: TestClass;
  prompt: { prompt_id: string; name: string };
  students: { person_id: string; name: string }[];
  /** Of the typed ids; nothing where none is known. */
  skills?: TestSkill[];
  tags?: TestFolder[];
}

export type TestAnswerStatus = "none" | "draft" | "unapproved" | "approved";

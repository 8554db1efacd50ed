/*
 * Leads from the type of an upload to the model that judges its rows. The Record type makes the
 * compiler demand an entry for each type.
 */
import type { BulkUpdateModelType } from "../../../../src/core/records/bulk_update";
import { classes } from "./classes";
import { families } from "./families";
import { lessons } from "./lessons";
import type { Model } from "./model";
import { skills } from "./skills";
import { students } from "./students";
import { teachers } from "./teachers";

export const MODELS: Record<BulkUpdateModelType, Model> = {
  class: classes,
  family: families,
  lesson_restrictions: lessons,
  skill: skills,
  student: students,
  teacher: teachers,
};

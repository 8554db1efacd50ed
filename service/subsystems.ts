/*
 * Gathers the parts of the service into one ordered list and takes the SQL texts from it, so that
 * both follow the same order.
 */
import { readFileSync } from "node:fs";
import { accounts } from "./accounts";
import { activities } from "./activities";
import { blog } from "./blog";
import { canvas } from "./canvas";
import { classes } from "./classes";
import { core } from "./core";
import { files } from "./files";
import { keptAnswers } from "./http/kept_answers";
import { journal } from "./journal";
import { lms } from "./lms";
import { messaging } from "./messaging";
import { notifications } from "./notifications";
import { outside } from "./outside";
import { progress } from "./progress";
import { school } from "./people";
import { schools } from "./schools";
import type { Subsystem } from "./subsystem";
import { staff } from "./staff";

/** In the order in which schemas and demo data build on each other. */
export const subsystems: Subsystem[] = [
  keptAnswers,
  school,
  files,
  core,
  accounts,
  ...classes,
  canvas,
  journal,
  activities,
  lms,
  progress,
  notifications,
  blog,
  messaging,
  ...schools,
  ...staff,
  outside,
];

/**
 * A part without a schema gives an empty array, which flatMap drops, so only texts remain. They
 * are read synchronously while the module loads, and a file that can't be read makes the import
 * fail.
 */
export const schemas = subsystems.flatMap(({ schema }) => (schema ? readFileSync(schema, "utf8") : []));

import { accounts } from "./accounts";
import { activities } from "./activities";
import { blog } from "./blog";
import { canvas } from "./canvas";
import { classes } from "./classes";
import { consoleScreens } from "./console";
import { core } from "./core";
import { files } from "./files";
import type { GraphqlPart } from "./graphql/schema";
import type { Api, ApiRequest } from "./http/api";
import { keptAnswers } from "./http/kept_answers";
import { journal } from "./journal";
import { lms } from "./lms";
import { messaging } from "./messaging";
import { notifications } from "./notifications";
import { outside } from "./outside";
import { progress } from "./progress";
import { school } from "./school";
import { schools } from "./schools";
import type { Service } from "./service";
import { staff } from "./staff";

export interface Subsystem {
  /** The SQL of its tables and indexes, each "IF NOT EXISTS". */
  schema: string;
  addRoutes?(api: Api, service: Service): void;
  graphql?: GraphqlPart;
  /** Starts what goes on by itself while the server runs, and answers how to stop it. */
  startWork?(service: Service): () => void;
  /** Says what a scanned code stands for, if it is one of the subsystem's own. */
  scan?(request: ApiRequest, code: string): object | undefined;
  /** Fills an empty database, after the subsystems above it. */
  makeDemoData?(service: Service): void;
}

/** In the order in which schemas and demo data build on each other. */
export const subsystems: Subsystem[] = [
  keptAnswers,
  school,
  files,
  core,
  accounts,
  consoleScreens,
  classes,
  canvas,
  journal,
  activities,
  lms,
  progress,
  notifications,
  blog,
  messaging,
  schools,
  staff,
  outside,
];

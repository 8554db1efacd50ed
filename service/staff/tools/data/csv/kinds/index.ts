import { classes } from "./classes";
import { districts } from "./districts";
import type { DataKind } from "./kind";
import { people } from "./people";
import { schoolRecords } from "./school_records";
import { schools } from "./schools";

/** By the beginning of their ids. */
export const KINDS: Record<string, DataKind> = {
  person: people,
  class: classes,
  school: schoolRecords,
  org: schools,
  district: districts,
};

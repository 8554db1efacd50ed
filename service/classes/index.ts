import type { Subsystem } from "../subsystem";
import { blogs } from "./blogs";
import { families } from "./families";
import { settings } from "./settings";
import { students } from "./students";

/** What teachers arrange for their class: its settings, its students, and the families of these. */
export const classes: Subsystem[] = [settings, students, families, blogs];

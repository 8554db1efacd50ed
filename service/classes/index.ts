import type { Subsystem } from "../subsystems";
import { blogs } from "./blogs";
import { families } from "./families";
import { settings } from "./settings";
import { students } from "./students";

const parts: Subsystem[] = [settings, students, families, blogs];

/** What teachers arrange for their class: its settings, its students, and the families of these. */
export const classes: Subsystem = {
  schema: parts.map(({ schema }) => schema).join("\n"),
  addRoutes(api, service) {
    for (const part of parts) part.addRoutes?.(api, service);
  },
  makeDemoData(service) {
    for (const part of parts) part.makeDemoData?.(service);
  },
};

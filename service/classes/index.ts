import { joinParts } from "../join_parts";
import { blogs } from "./blogs";
import { families } from "./families";
import { settings } from "./settings";
import { students } from "./students";

/** What teachers arrange for their class: its settings, its students, and the families of these. */
export const classes = joinParts([settings, students, families, blogs]);

import type { Values } from "../database/database";
import type { ApiRequest } from "../http/api";
import type { ClassRow } from "../people/rows";

export interface Range extends Values {
  classId: string;
  start: number;
  /** The first moment after it. */
  end: number;
}

/** Seconds since 1970, which calendars can still name. */
const LATEST = 1e11;

/** Both days belong to it: the page names the last whole second. */
export function rangeOf(
  { parameters }: Pick<ApiRequest, "parameters">,
  { class_id }: Pick<ClassRow, "class_id">,
): Range {
  const dayOf = (name: string, usual: number) =>
    Math.min(Math.max(parameters.number(name) ?? usual, 0), LATEST);
  const [start, end] = [dayOf("start_date", 0), dayOf("end_date", LATEST)];
  return { classId: class_id, start, end: Math.floor(end) + 1 };
}

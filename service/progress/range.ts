import type { Values } from "../database/database";
import type { ApiRequest } from "../http/api";
import type { ClassRow } from "../school/presenters";

export interface Range extends Values {
  classId: string;
  start: number;
  /** The first moment after it. */
  end: number;
}

/** Both days belong to it: the page names the last whole second. */
export function rangeOf(
  { parameters }: Pick<ApiRequest, "parameters">,
  { class_id }: Pick<ClassRow, "class_id">,
): Range {
  const [start, end] = [parameters.number("start_date") ?? 0, parameters.number("end_date") ?? 1e12];
  return { classId: class_id, start, end: Math.floor(end) + 1 };
}

import type { ApiRequest } from "../http/api";
import { gone, overtaken } from "../http/errors";
import { allow, type Session } from "../rights";
import { classRow, type ClassRow } from "./rows";
import { managesClass, seesClass } from "./rights";

type ClassRequest = Pick<ApiRequest<Session>, "db" | "parameters" | "session">;

/** The class that a request names, once the caller may see or change it. */

export function requestedClass({ db, parameters }: Pick<ApiRequest, "db" | "parameters">): ClassRow {
  const row = classRow(db, parameters.text("class_id"));
  if (!row) throw gone("This class no longer exists.");
  return row;
}

export function visibleClass(request: ClassRequest): ClassRow {
  const row = requestedClass(request);
  allow(seesClass(request.db, request.session, row.class_id));
  return row;
}

export function managedClass(request: ClassRequest): ClassRow {
  const row = requestedClass(request);
  allow(managesClass(request.db, request.session.personId, row.class_id));
  return row;
}

/** What lets others in ends with the class, so one that has ended gives no more of it. */
export function runningClass(request: ClassRequest, advice?: string): ClassRow {
  const row = managedClass(request);
  if (row.archive_date !== null) throw overtaken("This class has been archived.", advice);
  return row;
}

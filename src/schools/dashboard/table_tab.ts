import type { ReactNode } from "react";
import type { Column } from "../../console/elements/data_table";
import type { TablePage, TableQuery } from "../../console/elements/paged_table";
import { get } from "../../core/api/request";
import type { ArchivedModel } from "../../core/records/school_tables";
import type { MoreOptionsMenuAction } from "../../design/inputs/more_options_menu";
import type { IMAGE_PATHS } from "../../design/pictures/image_paths";
import type { SchoolDashboard } from "./school_dashboard";

/** What one table of a school shows and offers. */
export interface TableTab<Row> {
  /** How the address stands for a table that nobody has changed. */
  usual: { page: number | string; count: number | string; sortField: string; sortDirection: string };
  load(orgId: string, query: TableQuery): Promise<TablePage<Row>>;
  idOf(row: Row): string;
  nameOf(row: Row): string;
  columns(dashboard: SchoolDashboard): Column<Row>[];
  menuOf(row: Row, dashboard: SchoolDashboard): MoreOptionsMenuAction[];
  /** For the note about those beyond the last page. */
  noun?: [one: string, many: string];
  /** Some can be archived. */
  archived?: ArchivedModel;
  /** What the search box finds. Where there are two parts, the ids of a roster stand between them. */
  searches: string | [before: string, after: string];
  notFound: [title: string, text: string];
  empty(dashboard: SchoolDashboard): ReactNode;
  emptyPicture: Exclude<keyof typeof IMAGE_PATHS.EMPTY_STATES, "ACTIVITIES_BY_GRADE">;
  /** Ways to add more. */
  buttons?(dashboard: SchoolDashboard): ReactNode;
}

/** Asks for a page. `sortFields` translates the columns of the address into the service's. */
export async function loadPage<Reply extends { max_count: number }, Row>(
  path: `/api/org/${string}`,
  orgId: string,
  query: TableQuery,
  options: {
    sortFields: Partial<Record<string, string>>;
    params?: Record<string, string>;
    read: (reply: Reply) => { rows: Row[]; total: number };
  },
): Promise<TablePage<Row>> {
  const { page, count, sortField, sortDirection, searchTerm } = query;
  const reply = await get<Reply>(path, {
    org_id: orgId,
    start: (page - 1) * count,
    count,
    search_term: searchTerm,
    sort_field: options.sortFields[sortField],
    reverse: sortDirection === "desc" ? "1" : "0",
    has_max_students_limit: true,
    ...options.params,
  });
  const { rows, total } = options.read(reply);
  const listed = Math.min(total, reply.max_count);
  return { rows, total: listed, unlisted: total - listed };
}

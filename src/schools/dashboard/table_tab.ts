import type { ReactNode } from "react";
import type { Column } from "../../console/elements/data_table";
import type { ArchivedModel } from "../../core/records/school_tables";
import type { MoreOptionsMenuAction } from "../../design/inputs/more_options_menu";
import type { IMAGE_PATHS } from "../../design/pictures/image_paths";
import type { SchoolDashboard } from "./school_dashboard";

/** What one table of a school shows and offers. */
export interface TableTab<Row> {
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

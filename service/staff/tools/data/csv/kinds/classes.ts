/*
 * Exports and changes classes through the bulk update model for classes. schoolOfClass finds the
 * school of each class for that model, so one file may span several schools.
 */
import { classRow } from "../../../../../people/rows";
import { MODELS } from "../../../../../schools/bulk_update/models";
import { refuseEmptied, refuseNew, type DataKind, type Work } from "./kind";

/** As schools change them, each within its own school. */
export const classes: DataKind = {
  noun: "class of a school",
  idKind: "class",
  columns: ["class_id", ...MODELS.class.columns],

  cells: (work, id) => MODELS.class.cells(schoolOfClass(work, id), id),

  judge(work, row) {
    refuseNew(row, "classes");
    if (!row.before) return;
    // This comes before the model, so the refusal is on the row when the model judges it.
    refuseEmptied(row, "Students");
    MODELS.class.judge(schoolOfClass(work, row.id), row);
  },
};

function schoolOfClass({ service, db, session }: Work, id: string) {
  return { service, orgId: classRow(db, id)?.org_id ?? "", adminId: session.personId };
}

/*
 * Connects the admin addresses for school records to the handlers that search, compare, save,
 * delete and merge them. Reading goes by GET and changing by POST, and each handler is wrapped in
 * forStaff before it is registered.
 */
import { person } from "../../rights";
import type { Subsystem } from "../../subsystem";
import { forStaff } from "../rights";
import { deleteRecord, mergeRecords, saveRecord } from "./changes";
import { compareRecords, searchRecords } from "./records";

/** The directory of all schools, kept in order. */
export const schoolRecords: Subsystem = {
  addRoutes(api) {
    api.get("/api/admin/school_records_dashboard", person, forStaff(searchRecords));
    api.get("/api/admin/get_school_merge", person, forStaff(compareRecords));
    api.post("/api/admin/create_or_edit_school", person, forStaff(saveRecord));
    api.post("/api/admin/delete_school", person, forStaff(deleteRecord));
    api.post("/api/admin/merge_schools", person, forStaff(mergeRecords));
  },
};

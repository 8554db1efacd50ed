/*
 * Ties the addresses for districts, schools and directory entries to their handlers. Each route
 * asks for a person and is wrapped in forStaff, from which the handler gets its StaffRequest; a
 * handler registered without that wrapper would lack both the check and the request.
 */
import { person } from "../../rights";
import type { Subsystem } from "../../subsystem";
import { forStaff } from "../rights";
import { createDistrict, editDistrict, searchDistricts } from "./districts";
import { editSchoolRecord } from "./school_records";
import { createSchool, editSchool } from "./schools";

/** Districts and schools begin with Kivora's staff. */
export const creation: Subsystem = {
  addRoutes(api) {
    api.get("/api/district/search_districts", person, forStaff(searchDistricts));
    api.post("/api/district/create_district", person, forStaff(createDistrict));
    api.post("/api/district/edit_district", person, forStaff(editDistrict));
    api.post("/api/school/edit_school_record", person, forStaff(editSchoolRecord));
    api.post("/api/org/create_org", person, forStaff(createSchool));
    api.post("/api/org/edit_org", person, forStaff(editSchool));
  },
};

/*
 * Lists the name and address of those who hold an administrator role on one scope; both roles are
 * asked for, so a school's id and a district's id work alike.
 */
import type { RecordList } from "../../../src/core/records/account";
import type { Contact } from "../../../src/core/records/staff";
import type { Database } from "../../database/database";
import { list } from "../../http/record_list";

/** Whom staff write to about a school or district. */
export function administratorsOf(db: Database, scopeId: string): RecordList<Contact> {
  return list(
    db.all<Contact>(
      `SELECT display_name, email FROM person_role JOIN person USING (person_id)
       WHERE scope_id = @scopeId AND role IN ('org_admin', 'district_admin') ORDER BY display_name`,
      { scopeId },
    ),
  );
}

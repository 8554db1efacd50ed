/*
 * Builds one entry for the account switcher from the session that asks. A person's session brings
 * that person's roles and news count. A class's session brings the class name and icon, the role
 * of student and a count of 0.
 */
import type { AccountProfile } from "../../src/core/records/account";
import type { ApiRequest } from "../http/api";
import { countNews } from "../notifications/notification_counts";
import type { Session } from "../rights";
import { classSettings } from "../people/class_settings";
import { photoUrl } from "../people/icons";
import { rolesOf } from "../people/roles";
import { classRow, personRow } from "../people/rows";

/** One line of the account switcher. */
export function profile({ service, db, session }: ApiRequest<Session>): AccountProfile {
  // This asks for the id, not for the kind of session: without one, name and photo stay undefined.
  const person = session.personId ? personRow(db, session.personId) : undefined;
  const row = session.kind === "class" ? classRow(db, session.classId)! : undefined;
  const look = row && classSettings(row.settings);
  return {
    display_name: person?.display_name,
    profile_photo_url: photoUrl(service, person?.photo),
    roles: session.kind === "person" ? rolesOf(db, session.personId) : ["student"],
    class_name: row?.class_name,
    class_icon_url: photoUrl(service, look?.icon),
    notification_count: session.kind === "person" ? countNews(db, session.personId) : 0,
  };
}

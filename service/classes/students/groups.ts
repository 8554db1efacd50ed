/*
 * Keeps the groups into which teachers divide a class, and hands out the pictures to choose for
 * them. Changes go through managedClass and then requestedGroup, which ties the group to that
 * class. An edit merges what the page sends with what is stored, writes both group and members in
 * one transaction and reads the members again for its reply.
 */
import type { RecordList } from "../../../src/core/records/account";
import type { GroupIcon } from "../../../src/core/records/class_students";
import type { StudentGroup } from "../../../src/core/records/class_info";
import { withChanges } from "../../../src/core/shared/with_changes";
import type { Database } from "../../database/database";
import type { Tables } from "../../database/tables";
import type { ApiRequest } from "../../http/api";
import { gone, refused } from "../../http/errors";
import { idsIn } from "../../http/json_values";
import { newId } from "../../ids";
import { allow, type PersonSession, type Session } from "../../rights";
import { ICONS, photoUrl } from "../../people/icons";
import { list } from "../../http/record_list";
import { managedClass, visibleClass } from "../../people/requested_class";
import { isStudentOf, managesClass } from "../../people/rights";
import type { Service } from "../../service";
import { iconName } from "./student_editor";

type GroupRow = Tables["student_group"];

/** They may say who needs help with what: only teachers see them. */
export function studentGroups(request: ApiRequest<Session>): { groups: RecordList<StudentGroup> } {
  const { service, db, session } = request;
  const { class_id } = visibleClass(request);
  // Others get an empty list rather than a refusal, so that the same page works for them. The kind
  // is tested first, as other sessions need not have a personId.
  return {
    groups: list(
      session.kind === "person" && managesClass(db, session.personId, class_id)
        ? presentGroups(service, class_id)
        : [],
    ),
  };
}

export function presentGroups(service: Service, classId: string): StudentGroup[] {
  return service.db
    .all<GroupRow>("SELECT * FROM student_group WHERE class_id = @classId ORDER BY folded(name)", {
      classId,
    })
    .map((row) => presentGroup(service, row));
}

function presentGroup(service: Service, { person_group_id, name, icon }: GroupRow): StudentGroup {
  return {
    person_group_id,
    name,
    icon_id: icon ?? undefined,
    icon_url: photoUrl(service, icon),
    person_ids: list(memberIds(service.db, person_group_id)),
  };
}

function memberIds(db: Database, person_group_id: string): string[] {
  return db.column(
    "SELECT person_id FROM group_student WHERE person_group_id = @person_group_id ORDER BY place",
    { person_group_id },
  );
}

/**
 * Without an id a new group begins. One that is there takes the members that come, also none. The page says what it began
 * with: the rest may be the work of a co-teacher meanwhile, and stays.
 */
export function editGroup(request: ApiRequest<PersonSession>): { group: StudentGroup } {
  const { service, db, parameters } = request;
  const { class_id } = managedClass(request);
  // Looked up before anything is written: an id whose group is gone ends in an error and doesn't
  // bring the group back.
  const present = parameters.has("group_id") ? requestedGroup(request, class_id) : undefined;
  // Trimmed before it is cut to 200 characters, so blanks in front don't use up the length and a
  // name of blanks is refused.
  const name = parameters.text("name").trim().slice(0, 200);
  if (!name) throw refused("Please enter a name.");
  const icon = parameters.optionalText("icon") ?? null;
  if (icon !== null && !ICONS.includes(icon)) throw refused("This picture can't be used.");
  const person_group_id = present?.person_group_id ?? newId("person_group");
  // Tells whether the page left a field as it found it. If it began with "Red" and sends "Red"
  // while a co-teacher has stored "Blue", then "Blue" stays. In a new group nothing counts as
  // kept.
  const isKept = (key: string, value: string) => present && parameters.typed(`former_${key}`) === value;
  // An icon that isn't sent leaves the stored one in place, so a picture can be exchanged here but
  // not taken away.
  const row = {
    person_group_id,
    class_id,
    name: isKept("name", name) ? present!.name : name,
    icon: icon === null || isKept("icon", icon) ? (present?.icon ?? null) : icon,
  };
  // Undefined and an empty list differ: the first leaves the members alone, the second says that
  // nobody is chosen.
  const chosen = (key: string) => {
    const ids = parameters.typed(key);
    return ids === undefined ? undefined : idsIn(ids);
  };
  const sent = chosen("student_ids");
  db.transaction(() => {
    db.put("student_group", row);
    if (!sent) return;
    const stored = memberIds(db, person_group_id);
    // The page's additions and removals are applied to the stored members. If it went from A and B
    // to A and C while a co-teacher added D, the result is A, C and D. Without the former list the
    // stored one stands in, and what was sent replaces it.
    const members = withChanges(stored, { before: chosen("former_student_ids") ?? stored, after: sent });
    // The members just read are taken out and the merged ones put in below, so whoever was removed
    // simply isn't put back. A row that memberIds didn't return isn't touched.
    db.run(
      `DELETE FROM student_group_member
       WHERE person_group_id = @person_group_id AND person_id IN (SELECT value FROM json_each(@stored))`,
      { person_group_id, stored: JSON.stringify(stored) },
    );
    for (const person_id of members) {
      // Somebody may have left the class while the group was being changed.
      if (isStudentOf(db, person_id, class_id))
        db.put("student_group_member", { person_group_id, person_id });
    }
  });
  // The members are read from the database again, so somebody skipped above is missing from the
  // reply, too.
  return { group: presentGroup(service, row) };
}

export function deleteGroup(request: ApiRequest<PersonSession>): void {
  const { person_group_id } = requestedGroup(request, managedClass(request).class_id);
  request.db.remove("student_group", { person_group_id });
}

function requestedGroup({ db, parameters }: ApiRequest<PersonSession>, classId: string): GroupRow {
  const row = db.get<GroupRow>("SELECT * FROM student_group WHERE person_group_id = @groupId", {
    groupId: parameters.text("group_id"),
  });
  if (!row) throw gone("This group no longer exists.");
  // An id alone isn't enough: managing one class gives no hold on the groups of another.
  allow(row.class_id === classId);
  return row;
}

export function groupIcons({ service }: ApiRequest<PersonSession>) {
  return list<GroupIcon>(
    ICONS.map((icon) => ({
      icon_id: icon,
      display_name: iconName(icon),
      icon_url: photoUrl(service, icon)!,
    })),
  );
}

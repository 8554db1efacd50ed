/*
 * Changes a class's name, look and settings, and the ids by which a school's roster knows it. An
 * edit first gathers and checks what the request holds, then writes it in one transaction together
 * with what follows for the sample student and the families. What was not sent is left out of the
 * changes rather than filled in. Replies are built from the row as read again after writing.
 */
import type { ClassSettings } from "../../../src/core/records/class_settings";
import { changeOutsideIds } from "../../people/roster_ids";
import { holdFile, mayUseFile } from "../../files/stored_files";
import type { ApiRequest } from "../../http/api";
import { gone, refused } from "../../http/errors";
import { refuseToOverwrite } from "../../http/overwriting";
import type { Parameters } from "../../http/parameters";
import { newId } from "../../ids";
import { allow, type PersonSession } from "../../rights";
import { changedClassSettings, classSettings, type ClassLook } from "../../people/class_settings";
import { ICONS, photoIn } from "../../people/icons";
import { presentClass } from "../../people/present_class";
import { classRow, type ClassRow } from "../../people/rows";
import { managedClass } from "../../people/requested_class";
import { isStaff } from "../../people/rights";
import { THEMES } from "../../people/themes";
import type { Service } from "../../service";
import { noteDeed } from "../../core/deeds";
import { checkFamilyAccess, tellFamilies } from "../families/class_access";
import { changeSettings } from "./change_settings";

/**
 * One setting at a time, so that two teachers at the same class keep each other's changes. The reply is the whole class
 * and, for the pickers, what they chose.
 */
export function editClass(request: ApiRequest<PersonSession>) {
  const { service, db, parameters, session } = request;
  const row = managedClass(request);
  const { class_id } = row;
  // Taken from the row as it was before writing: `isChanged` compares with it to tell a new value
  // from one that is merely sent again.
  const before = classSettings(row.settings);
  const changes = { ...changedClassSettings(parameters), ...changedLook(request, class_id) };
  refuseToOverwrite(parameters, row, ["class_name"]);
  const texts = writtenTexts(parameters);
  const isChanged = (key: keyof ClassSettings) => changes[key] !== undefined && changes[key] !== before[key];

  // `changeSettings` has to run in a transaction, and the name, the sample student and the
  // families' access belong to the same edit. A value sent again unchanged doesn't touch the
  // sample student or tell the families anything, though `checkFamilyAccess` runs whenever
  // `parent_access` is sent.
  db.transaction(() => {
    changeSettings(service, row, changes);
    db.change("class", { class_id, ...texts });
    if (isChanged("sample_student_enabled")) {
      showSampleStudent(service, class_id, changes.sample_student_enabled!);
    }
    if (changes.parent_access !== undefined) {
      checkFamilyAccess(db, class_id, changes.parent_access);
      if (isChanged("parent_access")) tellFamilies(service, class_id);
    }
  });
  const changed = presentClass(service, classRow(db, class_id)!, session);
  return { class: changed, theme: changed.theme, icon_id: changed.icon_id, icon_url: changed.icon_url };
}

/** What isn't sent stays. */
function writtenTexts(parameters: Parameters): Partial<ClassRow> {
  return {
    ...(parameters.has("class_name") && { class_name: givenClassName(parameters.text("class_name")) }),
  };
}

export function givenClassName(typed: string): string {
  // Trimmed before it is cut, so spaces in front don't use up the 200 characters: three spaces and
  // 205 letters give the first 200 letters. A name of spaces alone becomes empty and is refused.
  // Names of imported Google courses pass through here too.
  const name = typed.trim().slice(0, 200);
  if (!name) throw refused("Please enter a name.");
  return name;
}

function changedLook({ db, parameters, session }: ApiRequest<PersonSession>, classId: string): ClassLook {
  const look: ClassLook = {};
  const icon = parameters.optionalText("icon_id");
  if (icon) {
    look.icon = photoIn(icon);
    // Either one of the built-in icons, or a file that this person may use for this class. An id
    // in which `photoIn` finds nothing is refused as well, so `look.icon` is set once this is
    // passed.
    const isTheirs = look.icon && (ICONS.includes(look.icon) || mayUseFile(db, session, look.icon, classId));
    if (!isTheirs) throw refused("This picture can't be used.");
    holdFile(db, look.icon!);
  }
  const themeId = parameters.optionalText("theme_id");
  if (themeId) {
    if (!THEMES.some(({ theme_id }) => theme_id === themeId)) throw gone("There is no such theme.");
    look.theme_id = themeId;
  }
  return look;
}

/** A made-up student, to try things out before the class has any. Their work stays when they leave. */
function showSampleStudent({ db, now }: Service, classId: string, isShown: boolean): void {
  // Finds the sample student even after they have left, as the leave date isn't asked for.
  // Switching on, off and on again thus creates one person only, whose leave date goes from null
  // to a time and back to null, and who returns with their earlier work.
  const present = db.get<{ person_id: string }>(
    "SELECT person_id FROM class_member JOIN person USING (person_id) WHERE class_id = @classId AND is_sample",
    { classId },
  );
  const person_id = present?.person_id ?? newId("person");
  if (isShown && !present) {
    const sample = { display_name: "Sample Student", is_sample: true, photo: "leaf" };
    db.put("person", { person_id, ...sample, create_date: now() });
    db.put("class_member", { class_id: classId, person_id, role: "student", join_date: now() });
  }
  db.change("class_member", { class_id: classId, person_id, leave_date: isShown ? null : now() });
}

/** Whoever has such an id comes in by the school's roster, so only Kivora's staff gives them. */
export function editClassOutsideIds(request: ApiRequest<PersonSession>) {
  const { service, db, parameters, session } = request;
  const { class_id } = managedClass(request);
  // Managing the class isn't enough for this, unlike for the other settings.
  allow(isStaff(db, session.personId));
  changeOutsideIds(
    db,
    class_id,
    parameters.text("integration_type"),
    parameters.optionalText("third_party_ids"),
  );
  noteDeed(request, class_id, "roster ids changed");
  const { clever_ids, classlink_ids } = presentClass(service, classRow(db, class_id)!, session);
  return { class: { class_id, clever_ids, classlink_ids } };
}

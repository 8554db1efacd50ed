/*
 * Changes students' names and roster ids, and people's profile pictures. Each exported handler
 * first settles whose record is meant and whether the session may touch it, through
 * managedStudentId or photographedPerson, and only then writes. A picture takes two requests:
 * uploadPhoto stores the file and returns its address, and setProfilePhoto puts it on the person.
 */
import type { StudentRecord } from "../../src/core/records/school";
import { storePicture } from "../files/store_picture";
import { fileUrl, holdFile, mayUseFile } from "../files/stored_files";
import type { ApiRequest } from "../http/api";
import { ServiceError } from "../http/errors";
import { allow, type Actor, type PersonSession } from "../rights";
import { ICONS, photoIn } from "../school/icons";
import { personRow, presentAuthUser, presentStudent } from "../school/presenters";
import { administersSchoolOfPerson, managesStudent } from "../school/rights";
import { changeOutsideIds } from "./roster_ids";

const NAMES = ["display_name", "first_name", "last_name"] as const;

/** The reply carries what was saved. */
export function editStudent(request: ApiRequest<PersonSession>): Partial<StudentRecord> {
  const { db, parameters } = request;
  const person_id = managedStudentId(request);
  // Only names present in the request are touched. Sending just first_name " Ana " saves and
  // returns "Ana", and leaves display_name as it was.
  const names = NAMES.filter((name) => parameters.has(name)).map((name) => [
    name,
    parameters.text(name).trim().slice(0, 200),
  ]);
  const changes = Object.fromEntries(names) as Partial<Record<(typeof NAMES)[number], string>>;
  // Names are trimmed by now, so one made of spaces is refused like an empty one. A request
  // without any name is refused too.
  if (!names.length || Object.values(changes).includes(""))
    throw new ServiceError(400, "Please enter a name.");
  const { first_name, last_name, display_name } = { ...personRow(db, person_id)!, ...changes };
  // The three names are laid over the full row, so that the other columns are written back with
  // the values they had.
  db.put("person", { ...personRow(db, person_id)!, first_name, last_name, display_name });
  return { person_id, ...changes };
}

/**
 * The provider is fixed when the handler is made, and it also names the parameter: "clever" reads
 * clever_ids, "classlink" reads classlink_ids.
 */
export const editStudentOutsideIds =
  (provider: "clever" | "classlink") =>
  (request: ApiRequest<PersonSession>): { student: StudentRecord } => {
    const { service, db, parameters } = request;
    const studentId = managedStudentId(request);
    changeOutsideIds(db, studentId, provider, parameters.optionalText(`${provider}_ids`));
    // The row is read after the change, so that the reply is built from what is now stored.
    return { student: presentStudent(service, personRow(db, studentId)!, true) };
  };

function managedStudentId({ db, parameters, session }: ApiRequest<PersonSession>): string {
  const studentId = parameters.text("student_id");
  // The result of allow is not looked at, so a refusal has to throw. Callers rely on this and use
  // the returned id without another check.
  allow(managesStudent(db, session.personId, studentId));
  return studentId;
}

/** Base64 of a picture that the page has scaled down already. */
export async function uploadPhoto(request: ApiRequest<Actor>): Promise<{ url: string }> {
  const { service, parameters, session } = request;
  // Called only for its check; the id is not needed here. It must come before storePicture, or a
  // refused caller would still leave a file behind.
  photographedPerson(request);
  const name = await storePicture(service, session, parameters.text("image_data"));
  return { url: fileUrl(service, name) };
}

/** An icon, or a picture that was uploaded for this: no other address ever becomes somebody's picture. */
export function setProfilePhoto(request: ApiRequest<Actor>) {
  const { service, db, parameters, session } = request;
  const personId = photographedPerson(request);
  const photo = photoIn(parameters.text("photo_id"));
  if (!photo || !(ICONS.includes(photo) || mayUseFile(db, session, photo))) {
    throw new ServiceError(400, "This picture can't be used.");
  }
  // This runs for icons as well as for uploaded files, so holdFile has to accept both.
  holdFile(db, photo);
  db.run("UPDATE person SET photo = @photo WHERE person_id = @personId", { photo, personId });
  return presentAuthUser(service, personId);
}

/** Oneself, a student whom one teaches, or somebody of a school that one administers. */
function photographedPerson({ db, parameters, session }: ApiRequest<Actor>): string {
  const personId = parameters.optionalText("person_id") ?? session.personId;
  // One's own picture passes without a query. A session of another kind than "person" can get no
  // further than that, because the two rights checks are made only for persons.
  allow(
    personId === session.personId ||
      (session.kind === "person" &&
        (managesStudent(db, session.personId, personId) ||
          administersSchoolOfPerson(db, session.personId, personId))),
  );
  return personId;
}

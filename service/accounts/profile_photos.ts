import { storePicture } from "../files/store_picture";
import { fileUrl, holdFile, mayUseFile } from "../files/stored_files";
import type { ApiRequest } from "../http/api";
import { refused } from "../http/errors";
import { allow, type Actor } from "../rights";
import { ICONS, photoIn, photoUrl } from "../people/icons";
import { isOnlyStudent } from "../people/only_student";
import { presentAuthUser } from "../people/present_account";
import { administersSchoolOfPerson, allowManaging } from "../people/rights";

/** Base64 of a picture that the page has scaled down already. */
export async function uploadPhoto(request: ApiRequest<Actor>): Promise<{ url: string }> {
  const { service, parameters } = request;
  photographedPerson(request);
  const name = await storePicture(request, parameters.text("image_data", Infinity));
  return { url: fileUrl(service, name) };
}

/** An icon, or a picture that was uploaded for this: no other address ever becomes somebody's picture. */
export function setProfilePhoto(request: ApiRequest<Actor>) {
  const { service, db, parameters, session } = request;
  const personId = photographedPerson(request);
  const photo = photoIn(parameters.text("photo_id"));
  if (!photo || !(ICONS.includes(photo) || mayUseFile(db, session, photo))) {
    throw refused("This picture can't be used.");
  }
  holdFile(db, photo);
  db.change("person", { person_id: personId, photo });
  if (personId !== session.personId)
    return { person_id: personId, profile_photo_url: photoUrl(service, photo) };
  return presentAuthUser(service, personId, session);
}

/**
 * Oneself, a student whom one teaches, or somebody of a school that one administers. Adults who learn in a class change
 * theirs where they are signed in.
 */
function photographedPerson({ db, parameters, session }: ApiRequest<Actor>): string {
  const personId = parameters.optionalText("person_id") ?? session.personId;
  const isOwn = personId === session.personId;
  allow(session.kind === "person" || (isOwn && isOnlyStudent(db, personId)));
  if (!isOwn && !administersSchoolOfPerson(db, session.personId, personId)) {
    allowManaging(db, session.personId, personId);
  }
  return personId;
}

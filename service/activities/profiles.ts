/*
 * Shows and changes the public face that an educator has as an author. A profile id is the
 * person's id behind a prefix, so a request first turns it back into a person and then checks
 * rights against that person. The stored row may leave gaps, which presentProfile fills from the
 * account. An edit ends with the same call, so its answer shows what a later reader would get.
 */
import type { PublicProfile } from "../../src/core/records/activity";
import { CREATION_LIMITS } from "../../src/core/records/creation_limits";
import { isEducator } from "../access/activities";
import type { Database } from "../database/database";
import type { Tables } from "../database/tables";
import type { ApiRequest } from "../http/api";
import { gone, refused } from "../http/errors";
import { fileIn, readForm } from "../http/form_file";
import { allow, type PersonSession, type Session } from "../rights";
import { photoUrl } from "../people/icons";
import { personRow } from "../people/rows";
import { themeOf, THEMES } from "../people/themes";
import type { Service } from "../service";
import { keepPicture, LARGEST_PICTURES } from "./pictures";

type ProfileRow = Tables["public_profile"];

const LONGEST = {
  name: CREATION_LIMITS.public_profile_display_name_character_limit,
  description: CREATION_LIMITS.public_profile_description_character_limit,
};

const PROFILE = /^pub\.(.+)$/;

/**
 * The person p7 has the profile pub.p7, and personOfProfile gets p7 back from it. The prefix here
 * and the pattern above must agree.
 */
export function profileIdOf(personId: string): string {
  return `pub.${personId}`;
}

/** Whose profile it is. */
export function personOfProfile(profileId: string): string | undefined {
  // Gives undefined for an id without the prefix, or with nothing after it.
  return PROFILE.exec(profileId)?.[1];
}

/** How an author appears in the libraries: until they choose otherwise, as everywhere else. */
export function presentProfile(service: Service, personId: string): PublicProfile {
  const person = personRow(service.db, personId);
  const row = service.db.get<ProfileRow>("SELECT * FROM public_profile WHERE person_id = @personId", {
    personId,
  });
  // An empty stored name counts as none and gives way to the account's; the photo gives way only
  // when it is null or there is no row.
  return {
    public_profile_id: profileIdOf(personId),
    display_name: row?.name || person?.display_name || "",
    description: row?.description ?? "",
    theme: themeOf(row?.theme_id ?? undefined),
    profile_photo_url: photoUrl(service, row?.photo ?? person?.photo),
  };
}

/**
 * Authors show themselves to everybody with what they publish for everybody; else to those who write for libraries
 * themselves. Nobody finds out about others by their id.
 */
export function seesProfile(db: Database, viewerId: string | undefined, personId: string): boolean {
  // The author must be an educator in either case. A viewer without an id can pass only by the
  // query, when the author has something in the community's library.
  return (
    isEducator(db, personId) &&
    ((viewerId !== undefined && isEducator(db, viewerId)) ||
      db.has(
        `SELECT 1 FROM activity JOIN activity_audience USING (prompt_id)
         WHERE author_id = @personId AND audience = 'community_prod_v2'`,
        { personId },
      ))
  );
}

export function loadProfile({ service, db, parameters, session }: ApiRequest<Session>): {
  public_profile: PublicProfile;
} {
  const personId = personOfProfile(parameters.text("public_profile_id"));
  // A malformed id and a profile that the viewer may not see get the same answer.
  if (!personId || !seesProfile(db, session.personId, personId)) throw gone("This profile no longer exists.");
  return { public_profile: presentProfile(service, personId) };
}

export async function editProfile(
  request: ApiRequest<PersonSession>,
): Promise<{ public_profile: PublicProfile }> {
  const { service, db, parameters, session, context } = request;
  const { personId } = session;
  allow(personOfProfile(parameters.text("public_profile_id")) === personId && isEducator(db, personId));
  const name = parameters.text("name").trim();
  const description = parameters.typed("description") ?? "";
  if (!name || name.length > LONGEST.name || description.length > LONGEST.description) {
    throw refused(
      "This text is too long.",
      `A name has room for ${LONGEST.name} characters, the rest for ${LONGEST.description}.`,
    );
  }
  // Reading and keeping the photo has to be awaited, so it comes before the transaction, whose
  // callback doesn't wait.
  const bytes = await fileIn(await readForm(context, LARGEST_PICTURES), "profile_photo");
  const photo = bytes && (await keepPicture(request, bytes));
  const theme = THEMES.find(({ theme_id }) => theme_id === parameters.optionalText("theme"));
  db.transaction(() => {
    // They may have been deleted while the photo came.
    const account = personRow(db, personId);
    if (!account) throw gone("This profile no longer exists.");
    // If the account is called Ann Lee, sending “Ann Lee” stores an empty name, and the profile
    // follows later changes of the account. An unknown theme or a missing photo leaves its column
    // out of this row.
    db.put("public_profile", {
      person_id: personId,
      // Whoever changes the name of their account has no other here.
      name: name === account.display_name ? "" : name,
      description,
      ...(theme && { theme_id: theme.theme_id }),
      ...(photo && { photo }),
    });
    if (!photo) return;
    // The old entry goes first, so that the profile holds its current picture alone. Without a new
    // photo this isn't reached, and the old entry stays.
    db.remove("activity_file", { held_by: profileIdOf(personId) });
    db.put("activity_file", { held_by: profileIdOf(personId), name: photo });
  });
  return { public_profile: presentProfile(service, personId) };
}

/*
 * Keeps collections of activities, which educators create, fill, put in order under headings and
 * pass on by their address. Changes to an existing collection go through ownCollection, which
 * finds the row and checks its owner, while loadCollection asks for no owner. The collection and
 * its places for activities are stored in separate tables, and after a change presentCollection
 * builds the reply from what the database then holds. Headings are stored as positions of
 * activities, so a step that renumbers the activities has to renumber the headings with them.
 */
import type { RecordList } from "../../src/core/records/account";
import type { ActivityCollection } from "../../src/core/records/activity";
import { CREATION_LIMITS } from "../../src/core/records/creation_limits";
import { isEducator, viewerOfActivity, type ActivityRow } from "../access/activities";
import type { Tables } from "../database/tables";
import type { ApiRequest } from "../http/api";
import { gone, refused, ServiceError } from "../http/errors";
import { fileIn, readForm } from "../http/form_file";
import { idsIn, isRecord, recordsIn, textOf, webAddressOf } from "../http/json_values";
import { newId } from "../ids";
import { allow, type PersonSession, type Session } from "../rights";
import { photoUrl } from "../people/icons";
import { list } from "../http/record_list";
import { themeOf, THEMES } from "../people/themes";
import type { Service } from "../service";
import { permittedActivity } from "./activities";
import { keepPicture, LARGEST_PICTURES } from "./pictures";
import { presentActivities } from "./presenters";

/**
 * Each name serves three times: as a column of the collection's row, as a field of the form in
 * editCollection and, with _url behind it, as a key of the reply. Renaming one means changing all
 * three.
 */
const PICTURES = ["web_card_image", "web_banner_image", "mobile_card_image", "mobile_banner_image"] as const;
const { max_prompt_collections_per_account: MOST_COLLECTIONS, max_prompts_per_collection: MOST_ACTIVITIES } =
  CREATION_LIMITS;
const LONGEST = {
  name: CREATION_LIMITS.prompt_collection_name_character_limit,
  description: CREATION_LIMITS.prompt_collection_description_character_limit,
};

type CollectionRow = Tables["activity_collection"];

interface CollectionReply {
  prompt_collection: ActivityCollection;
}

/**
 * Checks no rights, so its callers decide who may see or change the row. Undefined means that
 * there is no such collection.
 */
export function collectionRow({ db }: Pick<Service, "db">, collectionId: string): CollectionRow | undefined {
  return db.get<CollectionRow>(
    "SELECT * FROM activity_collection WHERE prompt_collection_id = @collectionId",
    {
      collectionId,
    },
  );
}

type Sections = NonNullable<ActivityCollection["editorial_sections_json"]>;

/** For somebody who sees some of its activities only, the headings stand where they belong among those. */
export function presentCollection(
  service: Service,
  row: CollectionRow,
  seen?: readonly ActivityRow[],
): ActivityCollection {
  const { prompt_collection_id, name, description } = row;
  const collected = service.db.all<{ prompt_id: string; position: number }>(
    "SELECT prompt_id, position FROM collected_activity WHERE prompt_collection_id = @id ORDER BY position",
    { id: prompt_collection_id },
  );
  // Without a list of seen activities, seenIds stays undefined and the filter below keeps them
  // all. An empty list is something else: it gives an empty set, nothing is shown, and each
  // heading gets index 0.
  const seenIds = seen && new Set(seen.map(({ prompt_id }) => prompt_id));
  const shown = collected.filter(({ prompt_id }) => seenIds?.has(prompt_id) ?? true);
  // Null and empty text both become undefined, so a collection without headings or resources has
  // no value there.
  const parse = <Value>(text: string | null) => (text ? (JSON.parse(text) as Value) : undefined);
  const stored = parse<Sections>(row.editorial_sections);
  // An index is the number of shown activities before the heading. With positions 0, 1, 2 and 3
  // and a heading stored at 2, somebody who sees all gets index 2; somebody who sees just those at
  // 0 and 3 gets 1, so the heading still stands before the last one.
  return {
    prompt_collection_id,
    name,
    description,
    theme: themeOf(row.theme_id ?? undefined),
    ...Object.fromEntries(PICTURES.map((picture) => [`${picture}_url`, photoUrl(service, row[picture])])),
    prompt_ids: list(collected.map(({ prompt_id }) => prompt_id)),
    prompt_count: collected.length,
    implementation_resources: parse(row.implementation_resources),
    // Stored is the position of the activity that a heading stands before: others may have gone since.
    editorial_sections_json: stored && {
      sections: stored.sections.map((section) => ({
        ...section,
        index: shown.filter(({ position }) => position < section.index).length,
      })),
    },
  };
}

/** Of a collection somebody sees the activities that they could find otherwise, too. */
export function activitiesOfCollection(
  { db }: Pick<Service, "db">,
  session: Session | null,
  collectionId: string,
): ActivityRow[] {
  const rows = db.all<ActivityRow>(
    `SELECT activity.* FROM collected_activity JOIN activity USING (prompt_id)
     WHERE prompt_collection_id = @collectionId ORDER BY collected_activity.position`,
    { collectionId },
  );
  // Rights are asked for each activity on its own, since being in a collection gives none. The
  // filter keeps the order of the query.
  return rows.filter((row) => viewerOfActivity(db, session, row));
}

export function ownCollections(request: ApiRequest<PersonSession>): {
  prompt_collections: RecordList<ActivityCollection>;
} {
  const { service, session } = request;
  const rows = collectionsOf(service, session.personId);
  return { prompt_collections: list(rows.map((row) => presentCollection(service, row))) };
}

/**
 * Sorted by name for display; createCollection also counts these rows against the limit.
 */
export function collectionsOf({ db }: Pick<Service, "db">, personId: string): CollectionRow[] {
  return db.all<CollectionRow>(
    "SELECT * FROM activity_collection WHERE person_id = @personId ORDER BY counted(folded(name))",
    { personId },
  );
}

/** Whoever has the address of a collection may open it. */
export function loadCollection(request: ApiRequest<PersonSession>): CollectionReply {
  const { service, parameters, session } = request;
  const row = collectionRow(service, parameters.text("prompt_collection_id"));
  if (!row) throw noCollection();
  // Without load_prompts no activities are loaded, and the headings are placed among all that are
  // collected.
  if (!parameters.flag("load_prompts")) return { prompt_collection: presentCollection(service, row) };
  const rows = activitiesOfCollection(service, session, row.prompt_collection_id);
  // The assertion holds because activitiesOfCollection has already dropped each activity for which
  // viewerOfActivity finds nobody.
  const prompts = list(
    presentActivities(service, rows, (activity) => viewerOfActivity(service.db, session, activity)!),
  );
  // The rows go along as the seen ones, so that the index of a heading fits the list in prompts.
  return { prompt_collection: { ...presentCollection(service, row, rows), prompts } };
}

function noCollection(): ServiceError {
  return gone("This collection no longer exists.");
}

/**
 * A missing collection is answered before the owner is compared, so somebody whose collection was
 * deleted learns that it is gone, not that they have no right to it.
 */
function ownCollection({ service, parameters, session }: ApiRequest<PersonSession>): CollectionRow {
  const row = collectionRow(service, parameters.text("prompt_collection_id"));
  if (!row) throw noCollection();
  allow(row.person_id === session.personId);
  return row;
}

/**
 * Reads the row again after a change. The assertion needs a row that exists, so this belongs after
 * a successful write.
 */
const reply = (service: Service, collectionId: string): CollectionReply => ({
  prompt_collection: presentCollection(service, collectionRow(service, collectionId)!),
});

export function createCollection({
  service,
  db,
  parameters,
  session,
}: ApiRequest<PersonSession>): CollectionReply {
  const { personId } = session;
  allow(isEducator(db, personId));
  // Counted before the new row is written, so somebody who has reached the maximum is refused and
  // the number never goes beyond it by this request.
  if (collectionsOf(service, personId).length >= MOST_COLLECTIONS) {
    throw refused("There is no room for another collection.", `You can have ${MOST_COLLECTIONS}.`);
  }
  const prompt_collection_id = newId("prompt_collection");
  // shortText runs while this argument is built, so a refused name throws before anything is
  // written.
  db.put("activity_collection", {
    prompt_collection_id,
    person_id: personId,
    create_date: service.now(),
    name: shortText(parameters.text("name"), "name"),
  });
  return reply(service, prompt_collection_id);
}

/**
 * Measures and returns the trimmed text, so spaces at the ends don't use up room. A name must have
 * something left after that; a description may be empty, which is how it is cleared.
 */
function shortText(text: string, field: keyof typeof LONGEST): string {
  const words = text.trim();
  if (words.length > LONGEST[field]) {
    throw refused("This text is too long.", `There is room for ${LONGEST[field]} characters.`);
  }
  if (!words && field === "name") throw refused("Please give this collection a name.");
  return words;
}

/**
 * Needs two rights: the collection has to be the person's own, and the activity has to be one that
 * they may add to collections.
 */
export function collectActivity(request: ApiRequest<PersonSession>): CollectionReply {
  const { service, db } = request;
  const { prompt_collection_id } = ownCollection(request);
  const { activity } = permittedActivity(request, "can_add_to_collection");
  const count = db.count("SELECT count(*) FROM collected_activity WHERE prompt_collection_id = @id", {
    id: prompt_collection_id,
  });
  if (count >= MOST_ACTIVITIES) {
    throw refused("This collection is full.", `It has room for ${MOST_ACTIVITIES} activities.`);
  }
  // Takes one more than the highest position, not the number of rows, because removals leave gaps:
  // after 1, 2 and 4 comes 5, where counting would give 4 again. In an empty collection max is
  // null, and the first activity gets 1. An insert that breaks a uniqueness rule is passed over
  // without an error.
  db.run(
    `INSERT OR IGNORE INTO collected_activity (prompt_collection_id, prompt_id, position)
     SELECT @prompt_collection_id, @prompt_id, coalesce(max(position), 0) + 1 FROM collected_activity
     WHERE prompt_collection_id = @prompt_collection_id`,
    { prompt_collection_id, prompt_id: activity.prompt_id },
  );
  return reply(service, prompt_collection_id);
}

/**
 * The other positions stay as they are. Headings allow for the gap, because presentCollection
 * counts the activities before them anew each time.
 */
export function removeFromCollection(request: ApiRequest<PersonSession>): CollectionReply {
  const { service, db, parameters } = request;
  const { prompt_collection_id } = ownCollection(request);
  db.remove("collected_activity", { prompt_collection_id, prompt_id: parameters.text("prompt_id") });
  return reply(service, prompt_collection_id);
}

/** Sets what the request names; pictures that didn't come stay. */
export async function editCollection(request: ApiRequest<PersonSession>): Promise<CollectionReply> {
  const { service, db, parameters, context } = request;
  const { prompt_collection_id } = ownCollection(request);
  // Undefined means that the request doesn't name the field, which then keeps its value. An empty
  // text is a value, so it clears a description and is refused as a name.
  const [name, description] = [parameters.typed("name"), parameters.typed("description")];
  // A theme that isn't among THEMES is found as undefined and leaves the present one in place.
  const theme = THEMES.find(({ theme_id }) => theme_id === parameters.optionalText("theme"));
  const form = await readForm(context, LARGEST_PICTURES);
  // Filled just with pictures that came. Reading and keeping them has to wait, so it is done
  // before the transaction, whose steps run without a pause.
  const pictures: Record<string, string> = {};
  for (const picture of PICTURES) {
    const bytes = await fileIn(form, picture);
    if (bytes) pictures[picture] = await keepPicture(request, bytes);
  }
  const resources = form.get("implementation_resources");
  db.transaction(() => {
    // It may have been deleted while the pictures came.
    if (!collectionRow(service, prompt_collection_id)) throw noCollection();
    // A condition that fails spreads false or undefined, which adds no key, so that column isn't
    // touched. shortText and readResources may still refuse here, before the change is made.
    db.change("activity_collection", {
      prompt_collection_id,
      ...(name !== undefined && { name: shortText(name, "name") }),
      ...(description !== undefined && { description: shortText(description, "description") }),
      ...(theme && { theme_id: theme.theme_id }),
      ...(typeof resources === "string" && { implementation_resources: readResources(resources) }),
      ...pictures,
    });
    // Read again after the change, so that held names the new pictures and also the older ones
    // that stay.
    const row = collectionRow(service, prompt_collection_id)!;
    const held = PICTURES.flatMap((picture) => row[picture] ?? []);
    // Drops the entries of replaced pictures. Where a row held a and b and c came in place of a,
    // held is c and b: the entry of a goes, and c gets one below.
    db.run(
      "DELETE FROM activity_file WHERE held_by = @id AND name NOT IN (SELECT value FROM json_each(@held))",
      { id: prompt_collection_id, held: JSON.stringify(held) },
    );
    for (const file of held) db.put("activity_file", { held_by: prompt_collection_id, name: file });
  });
  return reply(service, prompt_collection_id);
}

/** Links that teachers press later, so only addresses that a browser may open. */
function readResources(text: string): string {
  // One wrong address refuses the whole edit, while missing texts become empty and resources after
  // the first hundred are left out.
  const { resources } = parseRecord(text) as { resources?: unknown };
  if (!Array.isArray(resources)) throw refused("The request could not be read.");
  return JSON.stringify({
    resources: recordsIn(resources)
      .slice(0, 100)
      .map((resource) => ({
        title: textOf(resource.title, 300) ?? "",
        description: textOf(resource.description, 1000) ?? "",
        cta: textOf(resource.cta, 100) ?? "",
        thumbnail: addressIn(resource.thumbnail),
        url: addressIn(resource.url),
      })),
  });
}

/**
 * Nothing given is fine and gives an empty text. Something given that is no web address is
 * refused, so the teacher learns of it instead of losing the link silently.
 */
function addressIn(text: unknown): string {
  const address = webAddressOf(text);
  if (text && !address) {
    throw refused(`“${textOf(text, 100)}” is no web address. It has to begin with https://.`);
  }
  return address ?? "";
}

/**
 * Broken JSON and JSON that is no record, such as a list, both end at the same refusal.
 */
function parseRecord(text: string): Record<string, unknown> {
  try {
    const value: unknown = JSON.parse(text);
    if (isRecord(value)) return value;
  } catch {
    // Answered below.
  }
  throw refused("The request could not be read.");
}

/** Activities that came meanwhile stand at the end. */
export function reorderCollection(request: ApiRequest<PersonSession>): CollectionReply {
  const { service, db, parameters } = request;
  const row = ownCollection(request);
  const { prompt_collection_id: id } = row;
  // Called without seen activities, so prompt_ids holds the whole collection. Its headings are
  // already counted as places from 0, which is what the new positions will be: with positions 1, 2
  // and 5, a heading stored at 5 comes back as 2.
  const { prompt_ids, editorial_sections_json } = presentCollection(service, row);
  const order = idsIn(parameters.list("ordered_prompt_ids"));
  const sections =
    parameters.record("editorial_sections_json")?.sections ?? editorial_sections_json?.sections;
  // The whole collection follows the order asked for, so that each of its activities is found in
  // the list and gets a position. With a, b and c collected and c, a asked for, c gets 0, a gets 1
  // and b comes after them.
  const ordered = idsIn([...order, ...prompt_ids!.objects]);
  db.transaction(() => {
    // All anew, so that a heading's place among them is the position of its activity.
    db.run(
      `UPDATE collected_activity SET position = (SELECT key FROM json_each(@ordered) WHERE value = prompt_id)
       WHERE prompt_collection_id = @id`,
      { id, ordered: JSON.stringify(ordered) },
    );
    // Without any headings there is nothing to renumber, and the new positions stand alone.
    if (!Array.isArray(sections)) return;
    // An index that is no number becomes 0, which puts the heading before the first activity.
    const editorial_sections = JSON.stringify({
      sections: recordsIn(sections)
        .slice(0, MOST_ACTIVITIES)
        .map((section) => ({
          section_name: textOf(section.section_name, 300) ?? "",
          section_description: textOf(section.section_description, 1000) ?? "",
          index: Number(section.index) || 0,
        })),
    });
    db.change("activity_collection", { prompt_collection_id: id, editorial_sections });
  });
  return reply(service, id);
}

/** The activities stay in the library. */
export function deleteCollection(request: ApiRequest<PersonSession>): void {
  const { service, db, parameters } = request;
  // Deleting what is already gone succeeds quietly, so a repeated request does no harm. Somebody
  // else's collection gets past this line and is stopped by ownCollection.
  if (!collectionRow(service, parameters.text("prompt_collection_id"))) return;
  const { prompt_collection_id } = ownCollection(request);
  db.remove("activity_collection", { prompt_collection_id });
}

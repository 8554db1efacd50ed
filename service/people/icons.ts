import { readdirSync } from "node:fs";
import { fileURLToPath } from "node:url";
import { fileNameIn, fileUrl, pathOf } from "../files/stored_files";
import type { Service } from "../service";

export const ICONS_FOLDER = new URL("icons/", import.meta.url);

/** The pictures that stand for people, classes and groups until they choose one of their own. */
export const ICONS = readdirSync(ICONS_FOLDER)
  .map((file) => file.replace(".svg", ""))
  .sort();

export function randomIcon(): string {
  return ICONS[Math.floor(Math.random() * ICONS.length)]!;
}

/** As long as there are enough, each is another one. */
export function* differentIcons(taken: readonly (string | null)[]): Generator<string, never> {
  const free = ICONS.filter((icon) => !taken.includes(icon));
  while (true) yield free.splice(Math.floor(Math.random() * free.length), 1)[0] ?? randomIcon();
}

/** Children who can't read yet find themselves by their picture. Those whose first class it is get another one than the rest. */
export function partPictures({ db }: Pick<Service, "db">, classId: string, newIds: readonly string[]): void {
  const students = db.all<{ person_id: string; photo: string | null; is_new: 0 | 1 }>(
    `SELECT person_id, photo, person_id IN (SELECT value FROM json_each(@newIds)) AND NOT EXISTS (
       SELECT 1 FROM class_member AS other WHERE other.person_id = person.person_id AND class_id != @classId) AS is_new
     FROM class_student JOIN person USING (person_id) WHERE class_id = @classId ORDER BY is_new`,
    { classId, newIds: JSON.stringify(newIds) },
  );
  const icons = differentIcons(students.map(({ photo }) => photo));
  const seen = new Set<string>();
  const changes: Record<string, string> = {};
  for (const { person_id, photo, is_new } of students) {
    if (!photo) continue;
    if (is_new && seen.has(photo)) changes[person_id] = icons.next().value;
    seen.add(photo);
  }
  // In one go, as a teacher may bring twenty courses.
  db.run("UPDATE person SET photo = value FROM json_each(@changes) WHERE person_id = key", {
    changes: JSON.stringify(changes),
  });
}

/** Where a picture can be seen, whether it is one of our icons or a stored file. */
export function photoUrl(service: Service, photo: string | null | undefined): string | undefined {
  if (!photo) return undefined;
  return ICONS.includes(photo) ? `${service.filesOrigin}/files/icons/${photo}.svg` : fileUrl(service, photo);
}

/** Where it lies, for papers. */
export function photoPath(service: Service, photo: string): string {
  return ICONS.includes(photo)
    ? fileURLToPath(new URL(`${photo}.svg`, ICONS_FOLDER))
    : pathOf(service, photo);
}

/** What to keep of a chosen picture: an icon's name, or the name of a stored file. Nothing for any other address. */
export function photoIn(text: string): string | undefined {
  return ICONS.includes(text) ? text : fileNameIn(text);
}

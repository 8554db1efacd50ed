import { readdirSync } from "node:fs";
import { fileNameIn, fileUrl } from "../files/stored_files";
import type { Service } from "../service";

export const ICONS_FOLDER = new URL("icons/", import.meta.url);

/** The pictures that stand for people, classes and groups until they choose one of their own. */
export const ICONS = readdirSync(ICONS_FOLDER)
  .map((file) => file.replace(".svg", ""))
  .sort();

export function randomIcon(): string {
  return ICONS[Math.floor(Math.random() * ICONS.length)]!;
}

/** Children who can't read yet find themselves by their picture: as long as there are enough, each gets another one. */
export function* differentIcons(taken: readonly string[]): Generator<string, never> {
  const free = ICONS.filter((icon) => !taken.includes(icon));
  while (true) yield free.splice(Math.floor(Math.random() * free.length), 1)[0] ?? randomIcon();
}

/** Where a picture can be seen, whether it is one of our icons or a stored file. */
export function photoUrl(service: Service, photo: string | null | undefined): string | undefined {
  if (!photo) return undefined;
  return ICONS.includes(photo) ? `${service.filesOrigin}/files/icons/${photo}.svg` : fileUrl(service, photo);
}

/** What to keep of a chosen picture: an icon's name, or the name of a stored file. Nothing for any other address. */
export function photoIn(text: string): string | undefined {
  return ICONS.includes(text) ? text : fileNameIn(text);
}

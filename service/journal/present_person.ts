import type { ItemPerson } from "../../src/core/records/item";
import { photoUrl } from "../people/icons";
import type { Service } from "../service";

export interface NamedPerson {
  /** Visitors of a blog have none. */
  person_id: string | null;
  display_name: string;
  photo: string | null;
}

export function presentPerson(service: Service, { person_id, display_name, photo }: NamedPerson): ItemPerson {
  return { person_id: person_id ?? "", display_name, profile_photo_url: photoUrl(service, photo) };
}

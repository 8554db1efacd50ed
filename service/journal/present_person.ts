import type { ItemPerson } from "../../src/core/records/item";
import { photoUrl } from "../people/icons";
import type { Service } from "../service";

export interface NamedPerson {
  /** Visitors of a blog have none, nor has a teacher whose account is gone. */
  person_id: string | null;
  display_name: string | null;
  photo: string | null;
}

export function presentPerson(service: Service, { person_id, display_name, photo }: NamedPerson): ItemPerson {
  return {
    person_id: person_id ?? "",
    display_name: display_name ?? "Former Teacher",
    profile_photo_url: photoUrl(service, photo),
  };
}

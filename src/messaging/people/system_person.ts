import { buildSettings } from "../../core/build_settings";
import type { Person } from "../graphql/records";

const SYSTEM_PERSON_ID = "person.kivora";

/** Kivora itself, which welcomes people to their messages. The service knows nobody of this id. */
export const SYSTEM_PERSON: Person = {
  id: SYSTEM_PERSON_ID,
  displayName: "Kivora",
  profilePhotoUrl: `${buildSettings.routerBasePath}/kivora_mark.svg`,
};

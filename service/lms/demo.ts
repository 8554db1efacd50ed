import { DEMO } from "../school/demo";
import type { Service } from "../service";

/** The platform that the local service plays, and the id by which it knows Kivora. */
export const DEMO_PLATFORM = { issuer: "https://canvas.willowbrook.test", clientId: "10000000000042" };

export const DEMO_COURSES = [
  { id: "course-garden", name: "Garden Science", about: "connected to Room 12" },
  { id: "course-books", name: "Books and Stories", about: "not connected to a class yet" },
];

export interface PlatformUser {
  id: string;
  name: string;
  role: "teacher" | "student";
  about: string;
  /** Whom Kivora knows already. */
  personId?: string;
}

export const DEMO_USERS: PlatformUser[] = [
  ["lms-priya", "Priya Raghunathan", "teacher", "linked to her Kivora account", DEMO.teacher],
  ["lms-jonas", "Jonas Lindqvist", "teacher", "signs in once: coteacher@kivora.test"],
  ["lms-felix", "Felix Marchetti", "student", "linked to his Kivora account", "person.felix"],
  ["lms-amara", "Amara Okonkwo-Featherstone", "student", "signs in with the class code ROOM12"],
].map(([id, name, role, about, personId]) => ({
  ...{ id: id!, name: name!, role: role as PlatformUser["role"], about: about!, personId },
}));

/** The demo district works with a learning platform, and one of its courses belongs to Room 12. */
export function connectDemoPlatform({ db, now }: Service): void {
  const { issuer, clientId: client_id } = DEMO_PLATFORM;
  db.run(
    "UPDATE district SET settings = json_set(settings, '$.is_lti_enabled', json('true')) WHERE district_id = @id",
    { id: DEMO.district },
  );
  db.put("lms_config", { district_id: DEMO.district, create_date: now() });
  db.put("lms_registration", { issuer, client_id, district_id: DEMO.district, create_date: now() });
  db.put("lms_course", { issuer, course_id: DEMO_COURSES[0]!.id, class_id: DEMO.room12 });
  for (const { id: subject, personId } of DEMO_USERS) {
    if (personId) db.put("lms_user", { issuer, subject, person_id: personId });
  }
}

/*
 * Fills the local service with a made-up learning platform: its address, its courses and its
 * people. connectDemoPlatform turns these constants into rows, so a launch finds its district, and
 * in part its class and its account. A course without classId and a user without personId get no
 * row, which leaves the first connection of a course and the first sign-in to be tried by hand and
 * by the tests.
 */
import { DEMO } from "../people/demo";
import { changeDistrictSettings } from "../people/district_settings";
import type { Service } from "../service";

/** The platform that the local service plays, the id by which it knows Kivora, and where it says who somebody is. */
export const DEMO_PLATFORM = {
  issuer: "https://canvas.willowbrook.test",
  clientId: "10000000000042",
  authorizePath: "/outside/lms/authorize",
};

/**
 * The tests take the first and the third course by their position, so a new course belongs at the
 * end.
 */
export const DEMO_COURSES = [
  { id: "course-garden", name: "Garden Science", about: "connected to Room 12", classId: DEMO.room12 },
  {
    id: "course-books",
    name: "Books and Stories",
    about: "connected to Reading Club",
    classId: DEMO.readingClub,
  },
  { id: "course-numbers", name: "Numbers and Games", about: "not connected to a class yet" },
];

export interface PlatformUser {
  id: string;
  name: string;
  role: "teacher" | "student";
  about: string;
  /** Whom Kivora knows already. */
  personId?: string;
}

/**
 * A row with four entries leaves personId undefined: Jonas and Mateo have to sign in once before a
 * launch knows them.
 */
export const DEMO_USERS: PlatformUser[] = [
  ["lms-priya", "Priya Raghunathan", "teacher", "linked to her Kivora account", DEMO.teacher],
  ["lms-jonas", "Jonas Lindqvist", "teacher", "signs in once: coteacher@kivora.test"],
  ["lms-felix", "Felix Marchetti", "student", "of Room 12, linked to his Kivora account", "person.felix"],
  ["lms-mateo", "Mateo Herrera", "student", "of Reading Club, signs in once: student@kivora.test"],
].map(([id, name, role, about, personId]) => ({
  id: id!,
  name: name!,
  role: role as PlatformUser["role"],
  about: about!,
  personId,
}));

/** The demo district works with a learning platform, and two of its courses belong to classes. */
export function connectDemoPlatform({ db, now }: Service): void {
  const { issuer, clientId: client_id } = DEMO_PLATFORM;
  changeDistrictSettings(db, DEMO.district, { is_lti_enabled: true });
  db.put("lms_config", { district_id: DEMO.district, create_date: now() });
  db.put("lms_registration", { issuer, client_id, district_id: DEMO.district, create_date: now() });
  // Garden Science and Books and Stories get a row; Numbers and Games has no classId and is
  // skipped, so launchClass answers without a class_id for it.
  for (const { id: course_id, classId: class_id } of DEMO_COURSES) {
    if (class_id) db.put("lms_course", { issuer, course_id, class_id });
  }
  for (const { id: subject, personId } of DEMO_USERS) {
    if (personId) db.put("lms_user", { issuer, subject, person_id: personId });
  }
}

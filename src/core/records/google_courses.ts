import type { RecordList } from "./account";

/** How many are imported at once. */
export const MOST_COURSES = 20;

interface Awaited {
  /** The names of students who have an account already. They join when they have signed in at Google, or by the join code. */
  awaited: string[];
}

export interface ImportedClasses extends RecordList<{ class_id: string; name: string }>, Awaited {}

export interface UpdatedClass extends Awaited {
  name: string;
}

/** A course as Google describes it, with what Kivora notes on it. */
export interface GoogleCourse {
  id: string;
  name: string;
  section?: string;
  /** Only an "ACTIVE" one can be imported. */
  courseState: string;
  /** The name that its class gets: unlike those of the teacher's other classes. */
  normalizedName?: string;
  /** Absent until they were asked for. */
  students?: { objects: GoogleStudent[] };
}

export interface GoogleStudent {
  userId: string;
  profile: {
    id: string;
    emailAddress?: string;
    name: { givenName: string; familyName?: string; fullName: string };
    photoUrl?: string;
  };
}

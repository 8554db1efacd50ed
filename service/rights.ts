import { invalidSession, NoAccess } from "./http/errors";

interface AnySession {
  sessionId: string;
  /** Made by a launch from a learning platform. */
  isLti: boolean;
  /** "home_learning" for a student with a code of their own; otherwise how the person signed in. */
  method: string;
  /** From where they ask. */
  address?: string;
}

export interface PersonSession extends AnySession {
  kind: "person";
  personId: string;
}

/** A device that signed in with a class code: it may act for any student of that class, and for nobody else. */
interface ClassSession extends AnySession {
  kind: "class";
  classId: string;
  /** The student who works on the device, if the request names one of the class. */
  personId?: string;
}

export type Session = PersonSession | ClassSession;

/** Somebody with a name: signed in themselves, or picked as a student of the device's class. */
export type Actor = Session & { personId: string };

/** Says who may call an address at all. What they may see and do there is for the rights of each subsystem. */
export interface Access<Who> {
  (session: Session | null): Who;
  admitsVisitors?: boolean;
}

export const anyone: Access<Session | null> = Object.assign((session: Session | null) => session, {
  admitsVisitors: true,
});

export const signedIn: Access<Session> = (session) => {
  if (!session) throw invalidSession();
  return session;
};

export const actor: Access<Actor> = (session) => {
  if (!session) throw invalidSession();
  if (!session.personId) throw new NoAccess();
  return session as Actor;
};

/** An account of one's own: class devices are turned away. */
export const person: Access<PersonSession> = (session) => {
  if (!session) throw invalidSession();
  if (session.kind !== "person") throw new NoAccess();
  return session;
};

/**
 * Whoever decides what an account is, and who looks after it. A code for home only opens a student's journal, and somebody
 * else may have found it.
 */
export const owner: Access<PersonSession> = (session) => {
  const own = person(session);
  allow(own.method !== "home_learning");
  return own;
};

/** Ends the request with "no access" unless the right is there: `allow(isTeacherOf(db, personId, classId))`. */
export function allow(right: boolean): asserts right {
  if (!right) throw new NoAccess();
}

import { invalidSession, NoAccess } from "./http/errors";

export interface PersonSession {
  kind: "person";
  sessionId: string;
  personId: string;
  isLti: boolean;
}

/** A device that signed in with a class code: it may act for any student of that class, and for nobody else. */
export interface ClassSession {
  kind: "class";
  sessionId: string;
  classId: string;
  isLti: boolean;
}

export type Session = PersonSession | ClassSession;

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

export const person: Access<PersonSession> = (session) => {
  if (!session) throw invalidSession();
  if (session.kind !== "person") throw new NoAccess();
  return session;
};

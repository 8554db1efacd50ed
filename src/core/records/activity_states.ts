import type { ActivityState } from "./enums";

/** Those of a class's activity. Libraries have the others. */
export type StateInClass = Exclude<ActivityState, "new" | "library">;

export interface StateMeaning {
  /** Its students see it, and their families. */
  isShown: boolean;
  /** Its students can answer it. */
  isOpen: boolean;
  /** Where its teachers find it. */
  list: "assigned" | "scheduled" | "archived";
  /** It counts in the progress of the class. */
  isTask: boolean;
}

const STATES: Record<StateInClass, StateMeaning> = {
  draft: { isShown: false, isOpen: false, list: "scheduled", isTask: false },
  scheduled: { isShown: false, isOpen: false, list: "scheduled", isTask: true },
  published: { isShown: true, isOpen: true, list: "assigned", isTask: true },
  archived: { isShown: true, isOpen: false, list: "archived", isTask: true },
};

/** Nothing is so of activities in libraries. */
export const meaningOf = (state = ""): Partial<StateMeaning> => STATES[state as StateInClass] ?? {};

/** All states of which something is so. */
export const statesWhere = (isSo: (meaning: StateMeaning) => boolean): StateInClass[] =>
  (Object.keys(STATES) as StateInClass[]).filter((state) => isSo(STATES[state]));

import { observable } from "mobx";

interface Launch {
  id: string | null;
  /** Where the sign-in leads afterwards, as it stands in the address of the sign-in page. */
  continueUrl: string | null;
  /** Absent when the learning platform names both or neither. */
  role: "teacher" | "student" | null;
}

/** The launch from a school's learning platform that this page belongs to; it lives as long as the page. */
const launch: Launch = observable({ id: null, continueUrl: null, role: null });

/** Careless links write down what they don't know. */
const known = (id: string | null | undefined) => (id && id !== "undefined" ? id : null);

function setLaunch<Field extends keyof Launch>(field: Field, value: Launch[Field]): void {
  launch[field] = value;
}

export const setLtiLaunchId = (id: string | null | undefined) => setLaunch("id", known(id));
export const setLtiContinueUrl = (url: string | null) => setLaunch("continueUrl", url);
export const setLtiRole = (role: Launch["role"]) => setLaunch("role", role);

/** The address wins, also where the parameter stands behind the hash. */
export function getLtiLaunchId(): string | null {
  const address = globalThis.location?.href.replace("/#/", "/") ?? "";
  const query = address.split("#")[0].split("?")[1];
  return known(new URLSearchParams(query).getAll("lti_launch_id").at(-1)) ?? launch.id;
}

export const getLtiContinueUrl = () => launch.continueUrl;
export const getLtiRole = () => launch.role;
export const hasLtiRole = () => launch.role !== null;

/** Accounts of such a session are kept apart from the others. */
export function isLtiSession(): boolean {
  return getLtiLaunchId() !== null;
}

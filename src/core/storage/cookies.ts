import { isInFrame } from "../environment/is_in_frame";

export const COOKIES = {
  /** The token of the tab used last: it lets the browser itself open downloads and printable pages. */
  AUTH_TOKEN: "authToken",
  /** Marks of sign-ins that redirect through another service. */
  STATE_PARAM: "stateParam",
  HAS_MISSED_STATE_PARAM: "hasMissedStateParam",
  // Left by earlier versions; read once and removed.
  AUTHED_USER: "authedUser",
  CURRENT_ROLE: "currentRole",
  CURRENT_STUDENT_ID: "currentStudentId",
  LAST_ACCESSED_CLASS_ID: "lastAccessedClassId",
  LAST_ACCESSED_ORG_ID: "lastAccessedOrgId",
  VARID: "varid",
} as const;

interface CookieAttributes {
  /** Null makes a cookie that ends with the browser session. */
  expires?: Date | null;
  path?: string;
  sameSite?: "Strict" | "Lax" | "None";
  secure?: boolean;
  /** Only for this page within the one that frames it. */
  partitioned?: boolean;
}

/**
 * For cookies that must reach the service from inside a frame. Browsers drop them unless they are secure, and many also
 * unless they belong to the frame alone; so no other tab of Kivora changes them either.
 */
export const LTI_COOKIE_OPTIONS: CookieAttributes = {
  sameSite: "None",
  secure: true,
  partitioned: isInFrame(),
};

const LIFETIME_DAYS = 3650;

const find = (name: string) => document.cookie.split("; ").find((cookie) => cookie.startsWith(`${name}=`));
/** To write a cookie takes the browser long, also to remove one that isn't there. */
const has = (name: string) => find(name) !== undefined;

/** Absent as well when somebody else wrote it in a form of their own. */
export function get(name: string): unknown {
  const entry = find(name);
  if (entry === undefined) return undefined;
  try {
    return JSON.parse(decodeURIComponent(entry.slice(name.length + 1)));
  } catch {
    return undefined;
  }
}

export function set(name: string, value: unknown, attributes?: CookieAttributes): void {
  write(name, encodeURIComponent(JSON.stringify(value)), attributes);
}

export function remove(name: string, attributes?: CookieAttributes): void {
  write(name, "", { ...attributes, expires: new Date(0) });
}

function write(name: string, text: string, attributes: CookieAttributes = {}): void {
  const {
    expires = new Date(Date.now() + LIFETIME_DAYS * 86_400_000),
    path = "/",
    sameSite,
    secure,
    partitioned,
  } = attributes;
  document.cookie = [
    `${name}=${text}`,
    `path=${path}`,
    expires && `expires=${expires.toUTCString()}`,
    sameSite && `samesite=${sameSite}`,
    secure && "secure",
    partitioned && "partitioned",
  ]
    .filter(Boolean)
    .join("; ");
}

/** The subdomain comes from the address, where anybody may have written anything. */
export function getBlogTokenCookieKey(subDomain: string): string {
  return `${encodeURIComponent(subDomain)}_blogToken`;
}

/** At sign-out. */
export function clearAuthCookies(): void {
  removeEach([
    COOKIES.AUTH_TOKEN,
    COOKIES.AUTHED_USER,
    COOKIES.CURRENT_ROLE,
    COOKIES.CURRENT_STUDENT_ID,
    COOKIES.LAST_ACCESSED_CLASS_ID,
    COOKIES.LAST_ACCESSED_ORG_ID,
  ]);
}

export function clearBrowserCookies(): void {
  removeEach(Object.values(COOKIES));
}

/** A cookie only goes with the attributes that it came with. */
function removeEach(names: string[]): void {
  for (const name of names.filter(has)) {
    for (const attributes of [{}, { secure: false }, LTI_COOKIE_OPTIONS]) remove(name, attributes);
  }
}

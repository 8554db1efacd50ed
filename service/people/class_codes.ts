import { isRudeCode } from "./blocked_words";
import { giverOf, isStillGiven } from "./given";
import { newId } from "../ids";
import type { Service } from "../service";
import type { Database } from "../database/database";
import type { Tables } from "../database/tables";
import { DIGITS, randomText, READABLE } from "../secrets";

/**
 * text:   signs a device in as the class; children type it
 * qr:     the same, scanned from a poster
 * join:   lets students with accounts of their own join the class
 * family: connects a family member to one student, scanned from a handout
 * signup: the class's page where families ask to be let in
 * paper:  the same page, typed from a handout
 */
type CodeKind = "text" | "qr" | "join" | "family" | "signup" | "paper";

const HOUR = 3600;

interface CodeRules {
  length: number;
  characters: string;
  lives?: number;
  /** With less left it isn't given out any more: mails are read days later. */
  leastLeft?: number;
  isScanned?: boolean;
}

const CODES: Record<CodeKind, CodeRules> = {
  text: { length: 6, characters: READABLE, lives: HOUR },
  join: { length: 7, characters: READABLE, lives: 7 * 24 * HOUR, leastLeft: 2 * 24 * HOUR },
  qr: { length: 32, characters: READABLE, isScanned: true },
  family: { length: 32, characters: READABLE, isScanned: true },
  signup: { length: 24, characters: READABLE + DIGITS },
  paper: { length: 8, characters: READABLE },
};

export type ClassCode = Tables["class_code"] & { kind: CodeKind };

/** Of a whole class, or of one student, given by somebody. */
type Owner = Partial<Pick<ClassCode, "person_id" | "giver_id">>;

/** The code that holds, or a new one. */
export function classCode(service: Service, kind: CodeKind, class_id: string, owner: Owner = {}): ClassCode {
  const { db, now } = service;
  const { length, characters, lives, leastLeft = 0, isScanned } = CODES[kind];
  const wanted = { kind, class_id, person_id: null, giver_id: null, ...owner };
  const IS_WANTED =
    "kind = @kind AND class_id = @class_id AND person_id IS @person_id AND giver_id IS @giver_id";
  const present = db.get<ClassCode>(
    `SELECT * FROM class_code WHERE ${IS_WANTED} AND (expire_date IS NULL OR expire_date > @end)
     ORDER BY expire_date DESC LIMIT 1`,
    { ...wanted, end: now() + leastLeft },
  );
  if (present) return present;
  // One that others have read already runs out by itself.
  db.run(`DELETE FROM class_code WHERE ${IS_WANTED} AND expire_date <= @now`, { ...wanted, now: now() });
  const code: ClassCode = {
    ...wanted,
    code: politeCode(db, length, characters),
    image_id: isScanned ? newId("code") : null,
    is_shown: isScanned ? 0 : 1,
    expire_date: lives ? now() + lives : null,
  };
  db.put("class_code", { ...code });
  return code;
}

/** As a teacher shows or prints it. */
export function shownCode(service: Service, kind: CodeKind, classId: string, teacherId: string): ClassCode {
  return classCode(service, kind, classId, { giver_id: giverOf(service.db, teacherId, classId) });
}

/** The long ones are only scanned. */
function politeCode(db: Database, length: number, characters: string): string {
  let code: string;
  do code = randomText(length, characters);
  while (length < 10 && isRudeCode(db, code));
  return code;
}

/** Children type codes in small letters and with blanks. */
export function findClassCode({ db, now }: Service, typed: string, kinds: CodeKind[]): ClassCode | undefined {
  const code = db.get<ClassCode>(
    `SELECT class_code.* FROM class_code JOIN class USING (class_id)
     WHERE code = @code AND archive_date IS NULL AND (expire_date IS NULL OR expire_date > @now)
       AND ${isStillGiven("class_code")}`,
    { code: typed.replace(/\s/g, ""), now: now() },
  );
  return code && kinds.includes(code.kind) ? code : undefined;
}

export function codeImageUrl({ filesOrigin }: Service, { image_id }: ClassCode): string {
  return `${filesOrigin}/files/codes/${image_id}.svg`;
}

/** The full address of the page on which the families of a class ask to be let in. */
export function familySignupUrl(service: Service, classId: string): string {
  const { code } = classCode(service, "signup", classId);
  return `${service.pageOrigin}/#/class/${classId}/add_parent/${code}`;
}

/** The same page by an address that can be typed. */
export function typedSignupUrl(service: Service, classId: string): string {
  return `${service.pageOrigin}/a/family/${classCode(service, "paper", classId).code}`;
}

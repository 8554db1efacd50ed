import type { Database } from "../../database/database";
import { refused } from "../../http/errors";
import { isOpenToFamilies } from "../../people/families/access";
import { classRow } from "../../people/rows";
import type { Service } from "../../service";
import { familiesOfClass, isConnected } from "./families_of_class";

/** Refuses a choice of teachers that wouldn't count, as their school has decided for all classes. */
export function checkFamilyAccess(db: Database, classId: string, wanted: boolean): void {
  if (isOpenToFamilies(db, classId) === wanted) return;
  throw refused(
    "Your school decides about family access.",
    "Please ask your school's administrator to change it, or to let teachers decide.",
  );
}

/** Those who were connected before their class was opened hear that they can look in now. */
export function tellFamilies(service: Service, classId: string): void {
  const { db } = service;
  if (!isOpenToFamilies(db, classId)) return;
  const members = [...familiesOfClass(db, classId).values()].flatMap((family) => family.members);
  const emails = members.filter(isConnected).flatMap(({ email }) => email ?? []);
  for (const email of new Set(emails)) tellClassIsOpen(service, classId, email);
}

export function tellClassIsOpen({ db, outbox, pageOrigin }: Service, classId: string, to: string): void {
  outbox.sendSparingly({
    to,
    subject: `${classRow(db, classId)!.class_name} is open to families`,
    text: "You now have access to your child's class on Kivora. Have a look at what is new.",
    link: `${pageOrigin}/#/family/feed`,
  });
}

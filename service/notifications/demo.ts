import { DEMO } from "../people/demo";
import type { Service } from "../service";
import { markNewsRead } from "./news";

const HOUR = 3600;

/** They last looked some hours ago, so that there is something new. */
export function makeDemoNews({ db, now }: Service): void {
  for (const [personId, classId, hours] of [
    [DEMO.teacher, DEMO.room12, 2.3],
    [DEMO.family, "", 2],
    ["person.felix", DEMO.room12, 2.3],
  ] as const) {
    markNewsRead(db, { role: "student", personId, classId }, now() - hours * HOUR);
  }
}

import { DAY } from "../../days";
import type { Service } from "../../service";

/** Everybody in the demo has confirmed their address. Some have needed a second mail, or another look at the first. */
export function makeDemoMails({ db, now }: Service): void {
  const people = db.all<{ person_id: string }>(
    "SELECT person_id FROM person WHERE email_verified ORDER BY email",
  );
  for (const [place, { person_id }] of people.entries()) {
    const put = (name: string, days: number, dates: object) =>
      db.put("verification_mail", {
        token_hash: `demo ${name} ${person_id}`,
        person_id,
        send_date: now() - days * DAY,
        ...dates,
      });
    const read_date = now() - DAY;
    if (place % 3 === 0) put("first", 9, {});
    if (place % 4 === 0) put("second", 5, { click_date: read_date });
    put("last", 2, { click_date: read_date, complete_date: read_date });
  }
}

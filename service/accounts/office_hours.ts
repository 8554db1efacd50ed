/*
 * Saves or clears the office hours in a person's settings. Saving first asks for a teaching or
 * administrating role, then checks all fields together, so that bad input changes nothing.
 */
import type { OfficeHoursRecord } from "../../src/core/records/account_settings";
import { isTimeZone } from "../days";
import type { ApiRequest } from "../http/api";
import { refused } from "../http/errors";
import { allow, type PersonSession } from "../rights";
import { rolesOf } from "../people/roles";
import { changePersonSettings } from "../people/person_settings";

/**
 * Both parts have two digits, so comparing such texts as strings also orders them by time: "08:00"
 * < "16:00". The latest time is 23:59, and hours can't run past midnight.
 */
const TIME = /^([01]\d|2[0-3]):[0-5]\d$/;

export function updateOfficeHours({ db, parameters, session }: ApiRequest<PersonSession>): void {
  const roles = rolesOf(db, session.personId);
  allow(roles.some((role) => ["teacher", "org_admin", "district_admin"].includes(role)));
  const office_hours: OfficeHoursRecord & { timezone: string } = {
    start_time: parameters.text("start_time"),
    end_time: parameters.text("end_time"),
    active_days: [...new Set(parameters.list("active_days").map(Number))],
    timezone: parameters.text("timezone"),
  };
  const { start_time, end_time, active_days, timezone } = office_hours;
  // Days run from 0 to 6 and repeated ones were dropped above, [4, 4, 0] becoming [4, 0]. Text
  // that is no number became NaN, which Number.isInteger refuses.
  const isSound =
    TIME.test(start_time) &&
    TIME.test(end_time) &&
    start_time < end_time &&
    active_days.length > 0 &&
    active_days.every((day) => Number.isInteger(day) && day >= 0 && day <= 6) &&
    isTimeZone(timezone);
  if (!isSound) throw refused("These hours can't be saved.", "Choose a day, and an end after the start.");
  changePersonSettings(db, session.personId, { office_hours });
}

export function deleteOfficeHours({ db, session }: ApiRequest<PersonSession>): void {
  changePersonSettings(db, session.personId, { office_hours: null });
}

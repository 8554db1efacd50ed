export const WEEK_DAYS = [
  "Sunday",
  "Monday",
  "Tuesday",
  "Wednesday",
  "Thursday",
  "Friday",
  "Saturday",
] as const;
/** Those of office hours, which count from Monday. */
export const OFFICE_DAYS = [...WEEK_DAYS.slice(1), WEEK_DAYS[0]] as const;

import { Refusal } from "./schema";

/** ISO 8601 in UTC, without the zone's letter. */
export function dateTime(seconds: number): string {
  return new Date(Math.round(seconds * 1000)).toISOString().slice(0, -1);
}

/** Seconds since 1970. A text without a zone is in UTC. */
export function secondsOf(text: string): number {
  const hasZone = /(Z|[+-]\d\d:?\d\d)$/i.test(text);
  const milliseconds = Date.parse(hasZone ? text : `${text}Z`);
  if (Number.isNaN(milliseconds)) throw new Refusal("InvalidArgument", `"${text}" is no date.`);
  return milliseconds / 1000;
}

import { t } from "../../strings";

export const amount = (value: number): string => value.toLocaleString("en-US");

/** Where nothing is there yet, a share of it is nothing, too. */
export function percentage(value: number, digits = 0): string {
  return `${(Number.isFinite(value) ? value * 100 : 0).toFixed(digits)}%`;
}

/** Of a moment in seconds since 1970. */
export const dateOf = (seconds: number): string =>
  t("dates:angularMediumDate", { date: new Date(seconds * 1000) });

/** As the service answers it, for people to read. */
export const recordText = (value: unknown): string => JSON.stringify(value, null, 4);

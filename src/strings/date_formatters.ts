/*
 * Turns date values into words within texts, either by a pattern or by their distance from now.
 */
import { dayjs, formatDate } from "./dates";
import type { Formatter } from "./formatters";

/** As in "{{date # dayjs(format: LL)}}". */
export const dateFormatters = {
  dayjs: (value: Parameters<typeof formatDate>[0], { format }) => formatDate(value, format),

  relative: (value: Parameters<typeof dayjs>[0]) => dayjs(value).fromNow(),
} satisfies Record<string, Formatter>;

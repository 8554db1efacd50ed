import { dayjs } from "../../../strings";
import type { DateTime } from "../../graphql/records";

/** Today the time, in the last week the day, else the date. */
export function ConversationTimestamp({ timestamp }: { timestamp: DateTime }) {
  const date = dayjs(`${timestamp}Z`);
  const now = dayjs();
  const format = date.isSame(now, "day") ? "LT" : date.isAfter(now.subtract(7, "day")) ? "ddd" : "L";
  return <time dateTime={date.toISOString()}>{date.format(format)}</time>;
}

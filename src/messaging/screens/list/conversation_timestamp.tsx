import { observer } from "mobx-react-lite";
import { dayjs, today } from "../../../strings";
import type { DateTime } from "../../graphql/records";

/** Today the time, in the last week the day, else the date. */
export const ConversationTimestamp = observer(function ConversationTimestamp({
  timestamp,
}: {
  timestamp: DateTime;
}) {
  const date = dayjs(`${timestamp}Z`);
  const isToday = date.isSame(today(), "day");
  const format = isToday ? "LT" : date.isAfter(dayjs().subtract(7, "day")) ? "ddd" : "L";
  return <time dateTime={date.toISOString()}>{date.format(format)}</time>;
});

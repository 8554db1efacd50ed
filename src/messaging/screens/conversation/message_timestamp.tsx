import { dayjs, t } from "../../../strings";
import type { DateTime } from "../../graphql/records";

/** "Yesterday at 2:58 PM" */
export function MessageTimestamp({ timestamp }: { timestamp: DateTime }) {
  const date = dayjs(`${timestamp}Z`);
  const time = date.format("LT");
  return (
    <time dateTime={date.toISOString()}>
      {date.isToday()
        ? t("dates:todayAtTime", { time })
        : date.isYesterday()
          ? t("dates:yesterdayAtTime", { time })
          : t("dates:dateAtTime", { date: date.format("L"), time })}
    </time>
  );
}

import { observer } from "mobx-react-lite";
import { dayjs, t, today } from "../../../strings";
import type { DateTime } from "../../graphql/records";

/** "Yesterday at 2:58 PM". Where messages are the first page, its texts come later than the messages. */
export const MessageTimestamp = observer(function MessageTimestamp({ timestamp }: { timestamp: DateTime }) {
  const date = dayjs(`${timestamp}Z`);
  const time = date.format("LT");
  return (
    <time dateTime={date.toISOString()}>
      {date.isSame(today(), "day")
        ? t("dates:todayAtTime", { time })
        : date.isSame(today().subtract(1, "day"), "day")
          ? t("dates:yesterdayAtTime", { time })
          : t("dates:dateAtTime", { date: date.format("L"), time })}
    </time>
  );
});

import { MINIMUM_MINUTES_IN_FUTURE } from "../../../core/utils/datetime_utils";
import { offeredTimes } from "../../../design/inputs/time_values";
import { dayjs, today } from "../../../strings";

/** Minutes between the times that are offered. */
export const TIME_STEP = 30;

/** On which something can still be sent. Late in the evening that may take a time which can only be typed. */
export function firstDay(mayType: boolean): Date {
  const earliest = dayjs().add(MINIMUM_MINUTES_IN_FUTURE, "minute").toDate();
  const hasTimeToday = mayType || offeredTimes(TIME_STEP, earliest).length > 0;
  return hasTimeToday ? earliest : today().add(1, "day").toDate();
}

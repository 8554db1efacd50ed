import type { OfficeHours } from "../../graphql/records";

/** By the reader's own clock and calendar: that is when they would wait for an answer. */
export function isOutsideOfficeHours(
  { startTime, endTime, activeDays }: OfficeHours,
  now = new Date(),
): boolean {
  const today = (now.getDay() + 6) % 7;
  if (!activeDays.includes(today)) return true;
  const second = (time: string) => {
    const [hour = 0, minute = 0] = time.split(":").map(Number);
    return (hour * 60 + minute) * 60;
  };
  const current = (now.getHours() * 60 + now.getMinutes()) * 60 + now.getSeconds();
  return current < second(startTime) || current > second(endTime);
}

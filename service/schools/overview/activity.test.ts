/*
 * Asks the three overview endpoints of a school on a test service, and checks that their numbers
 * agree and that bad dates and a teacher's request are refused.
 */
import { expect, test } from "vitest";
import type { SchoolStats, SchoolTotals, SchoolWeek } from "../../../src/core/records/school_overview";
import { DEMO } from "../../people/demo";
import { startTestService } from "../../test_service";

const kivora = await startTestService();
const admin = kivora.as(DEMO.schoolAdmin);
const SCHOOL = { org_id: DEMO.school };
/**
 * The service counts time in seconds and Date in milliseconds; the result is a day in UTC.
 */
const day = (time: number) => new Date(time * 1000).toISOString().slice(0, 10);

test("a school's week, all its time and its single days count the same posts", async () => {
  const { response: week } = await admin.get<SchoolWeek>("/api/org/overview", SCHOOL);
  const { response: totals } = await admin.get<SchoolTotals>("/api/org/all_time_stats", SCHOOL);
  const now = kivora.service.now();
  const { response: stats } = await admin.get<SchoolStats>("/api/org/stats", {
    ...SCHOOL,
    start_date: day(now - 6 * 24 * 3600),
    end_date: day(now),
  });
  // Each line ends with a break, so without trim the split would add an empty line and make eight
  // days.
  const [heading, ...days] = stats.display_stats.posts_added!.trim().split("\r\n");
  expect(heading).toBe("Date,Posts added");
  expect(days).toHaveLength(7);
  const counted = days.reduce((sum, line) => sum + Number(line.split(",")[1]), 0);
  expect(counted).toBe(week.overview.week_data.num_items);
  // All time includes the week, so it may be more but not less.
  expect(totals.overview.num_total_items).toBeGreaterThanOrEqual(counted);
  expect(week.overview.recent_items.objects.length).toBeGreaterThan(0);
});

test("days that make no sense are refused with words, and others see nothing", async () => {
  const ask = (start_date: string, end_date: string) =>
    admin.get("/api/org/stats", { ...SCHOOL, start_date, end_date });
  expect((await ask("2026-10-02", "2026-10-01")).outcome).toBe(400);
  // Reads as a date, but the span is far beyond the twenty years that are allowed.
  expect((await ask("0001-01-01", "2026-10-01")).outcome).toBe(400);
  expect((await ask("yesterday", "2026-10-01")).error?.error_title).toBe("This date can't be read.");
  expect((await kivora.as(DEMO.teacher).get("/api/org/overview", SCHOOL)).outcome).toBe(403);
});

/*
 * Checks that loaded figures keep their own days when a refused range moves the chart's days on
 * without a new load.
 */
import { beforeAll, expect, test } from "vitest";
import { DEMO } from "../../../service/people/demo";
import { startTestConsole } from "../../console/test_console";
import type { SchoolDashboard } from "../dashboard/school_dashboard";

const { kivora, alerts } = await startTestConsole(["/"]);
/**
 * Imported dynamically, so that these modules run after the test console has started.
 */
const { openAccount } = await import("../../core/account/open_account");
const { SchoolChart } = await import("./school_chart");

beforeAll(() => openAccount({ personId: DEMO.schoolAdmin, authToken: kivora.as(DEMO.schoolAdmin).token }));

test("figures keep the days that they are about when no others can come", async () => {
  const dashboard = { orgId: DEMO.school, org: { create_date_timestamp: 0 }, track: () => {} };
  const chart = new SchoolChart(dashboard as unknown as SchoolDashboard);
  await chart.stats.ensure();
  const { days } = chart;
  // Months count from 0, so this is 1 February 2016, long before the start about a month ago.
  chart.choose(1, new Date(2016, 1, 1));
  expect(alerts.at(-1)).toContain("Your end date cannot be before your start date.");
  expect(chart.days).not.toEqual(days);
  expect(chart.stats.value?.days).toEqual(days);
});

import type { Subsystem } from "../subsystem";
import { blogs } from "./blogs";
import { browsers } from "./browsers";
import { creation } from "./creation";
import { dashboards } from "./dashboards";
import { domains } from "./domains";
import { library } from "./library";
import { mailTests } from "./mail_tests";
import { staffNotifications } from "./notifications";
import { people } from "./people";
import { pushes } from "./push";
import { scheduledTasks } from "./scheduled_tasks";
import { schoolRecords } from "./school_records";
import { staffAccounts } from "./staff_accounts";
import { testData } from "./test_data";
import { tools } from "./tools";
import { contentTools } from "./tools/content";
import { dataTools } from "./tools/data";
import { uploads } from "./uploads";
import { verification } from "./verification";

/** With what Kivora's own staff see how schools fare, and help them. */
export const staff: Subsystem[] = [
  dashboards,
  domains,
  staffNotifications,
  people,
  creation,
  tools,
  contentTools,
  dataTools,
  testData,
  pushes,
  library,
  blogs,
  schoolRecords,
  staffAccounts,
  verification,
  mailTests,
  scheduledTasks,
  uploads,
  browsers,
];

import { useState } from "react";
import { defineScreen, ScreenController } from "../../console/screen";
import { get } from "../../core/api/request";
import type { NotificationStats } from "../../core/records/staff_notifications";
import { Loaded } from "../../core/store/loaded";
import { Tab, Tabs } from "../../design/core/tabs";
import { StaffPage, staffFrame } from "../frame/staff_page";
import { ClassNotifications } from "./class_notifications";
import { ClassTab } from "./class_tab";
import styles from "./notifications.module.css";
import { NotificationSearch } from "./search";
import { SearchTab } from "./search_tab";
import { StatsTab } from "./stats_tab";

class Notifications extends ScreenController {
  readonly stats = new Loaded(() => get<NotificationStats>("/api/admin/util/notification_stats"));
  readonly ofClass = new ClassNotifications();
  readonly ofPerson = new NotificationSearch("person", "person_id_or_email");
  readonly ofOrg = new NotificationSearch("org", "org_id");
  readonly ofItem = new NotificationSearch("item", "item_id");
}

/** All tabs stand there all the time, so that nothing typed or found is lost with a look at another. */
function NotificationsScreen({ controller }: { controller: Notifications }) {
  const { stats, ofClass, ofPerson, ofOrg, ofItem } = controller;
  const tabs = {
    "Notification Stats": <StatsTab stats={stats} />,
    "Class Notification": <ClassTab tab={ofClass} />,
    "Person Notification": <SearchTab search={ofPerson} takes="Person Id or Email" />,
    "Org Notification": <SearchTab search={ofOrg} takes="Org ID" />,
    "Item Notification": <SearchTab search={ofItem} takes="Item ID" />,
  };
  const [open, setOpen] = useState("Notification Stats");
  return (
    <StaffPage>
      <Tabs value={open} onChange={setOpen} aria-label="Notifications">
        {Object.keys(tabs).map((title) => (
          <Tab key={title} value={title} label={title} />
        ))}
      </Tabs>
      {Object.entries(tabs).map(([title, content]) => (
        <section key={title} aria-label={title} hidden={title !== open} className={styles.tab}>
          {content}
        </section>
      ))}
    </StaffPage>
  );
}

export default defineScreen(Notifications, NotificationsScreen, {
  frame: staffFrame("Notifications Dashboard"),
});

import { actor, person, signedIn } from "../rights";
import type { Subsystem } from "../subsystem";
import { makeDemoNews } from "./demo";
import { pollCounts } from "./notification_counts";
import { parentNotifications, studentNotifications, teacherNotifications } from "./pages";

export const notifications: Subsystem = {
  schema: new URL("schema.sql", import.meta.url),
  makeDemoData: makeDemoNews,

  addRoutes(api) {
    api.get("/api/poll/notifications_count", signedIn, pollCounts);
    api.get("/api/class/teacher_notifications", person, teacherNotifications);
    api.get("/api/class/student_notifications", actor, studentNotifications);
    api.get("/api/person/parent/notifications", person, parentNotifications);
  },
};

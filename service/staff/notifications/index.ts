/*
 * Puts the staff tools for notifications on the API. Reading goes through the handlers in lists,
 * while sending, deleting and the mail page come from sending. Each route names person as its
 * access rule and wraps its handler in forStaff, so a handler gets a StaffRequest and does no
 * rights check of its own; a new route needs both.
 */
import { person } from "../../rights";
import type { Subsystem } from "../../subsystem";
import { forStaff } from "../rights";
import {
  classNotifications,
  itemNotifications,
  notificationStats,
  orgNotifications,
  personInfo,
  personNotifications,
  searchNotifications,
} from "./lists";
import { deleteNotification, notificationMail, sendNotification } from "./sending";

/** What people have heard from Kivora, to find out why somebody has or hasn't. */
export const staffNotifications: Subsystem = {
  addRoutes(api) {
    api.get("/api/admin/util/notification_stats", person, forStaff(notificationStats));
    api.get("/api/admin/search_notifications", person, forStaff(searchNotifications));
    api.get("/api/admin/class_notifications", person, forStaff(classNotifications));
    api.get("/api/admin/person_notifications", person, forStaff(personNotifications));
    api.get("/api/admin/org_notifications", person, forStaff(orgNotifications));
    api.get("/api/admin/item_notifications", person, forStaff(itemNotifications));
    api.get("/api/admin/util/get_person_info", person, forStaff(personInfo));
    api.post("/api/admin/util/send_notification", person, forStaff(sendNotification));
    api.post("/api/admin/util/delete_notification", person, forStaff(deleteNotification));
    // Unlike its neighbours this one answers with a whole HTML page, to be opened in a browser.
    api.open("/admin/pages/notification/email", person, forStaff(notificationMail));
  },
};

/*
 * Checks how the actions of notifications and the paths of links become routes, with tables of
 * examples for the plain cases.
 */
import { expect, test, vi } from "vitest";
import { isForSignedOut, readPushNotification, readUniversalLink } from "./native_entry_target";

// The class, not the host, picks between the class and family inbox. An empty class id counts as
// none, which is why p_nc leads to the parent's notifications.
test.each([
  ["kivora://view_item?id=item.1", undefined, "/item/item.1"],
  ["kivora://comments?id=item.1", undefined, "/comments/item.1"],
  ["kivora://convo_c?conversationId=7", "class.1", "/inbox/class/class.1?conversationId=7"],
  ["kivora://convo_p?conversationId=7", undefined, "/inbox/family?conversationId=7"],
  ["kivora://c_nc", "class.1", "/class_notifications/class.1"],
  ["kivora://p_nc", "", "/parent/notifications"],
  ["kivora://approvalf", "class.1", "/class/class.1/display/unapproved"],
  ["kivora://accnt_set", undefined, "/account_settings"],
  ["kivora://something_new", undefined, undefined],
])("the notification %s of class %s opens %s", (action, c, route) => {
  expect(readPushNotification({ action, c })?.route).toBe(route);
});

test("notifications of messages open the messaging screens, for their recipient", () => {
  const message = { category: "BREVOLIN_MESSAGING", person_id: "person.1", role: "parent", c: "" };
  // Everything up to the last "://" is cut off, so this odd action still yields the host
  // view_convo. toEqual ignores keys that are undefined, so the empty classId needn't be listed.
  expect(readPushNotification({ ...message, action: "a://b://view_convo?conversationId=conv.1" })).toEqual({
    route: "/c/conv.1",
    isShellRoute: true,
    recipientId: "person.1",
    recipientRole: "parent",
  });
  // The category is looked at before the table of routes: the same action without it would open
  // /item/item.1.
  expect(readPushNotification({ ...message, action: "kivora://view_item?id=item.1" })).toBeUndefined();
});

test("a notification whose action is no address opens nothing", () => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  // Without "://" nothing is replaced, and "view_item" alone can't be parsed. A missing action is
  // read as empty text and ends the same way.
  expect(readPushNotification({ action: "view_item" })).toBeUndefined();
  expect(readPushNotification({})).toBeUndefined();
});

// The underscore before app_redirect keeps messaging links out of the general redirect, and their
// closing slash is dropped. /data/x shows that "a" must be a whole part of the path.
test.each([
  ["/class_app_redirect/item/item.1", "/item/item.1"],
  ["/messaging_app_redirect/c/conv.6f1c-2_d/", "/c/conv.6f1c-2_d"],
  ["/a/activity.1", "/activity/student_link/activity.1"],
  ["/data/x", undefined],
  ["/auth/clever/callback", "/thirdpartymobilesignin"],
  ["/", undefined],
])("the link %s opens %s", (path, route) => {
  // The added query must not turn up in the route, as only the path is read.
  expect(readUniversalLink(`https://kivora.test${path}?x=1`)?.route).toBe(route);
});

test("only links for people who can't sign in yet are opened without an account", () => {
  expect(isForSignedOut("https://kivora.test/app_redirect/reset_password/abc")).toBe(true);
  expect(isForSignedOut("https://kivora.test/a/activity.1")).toBe(false);
});

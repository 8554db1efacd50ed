import { buildSettings } from "../core/build_settings";

/** What a deployment sets for the pages of its staff, as variables of the build's environment. */
const set: Record<string, string | undefined> = import.meta.env ?? {};

const article = (name: string) => `${buildSettings.helpCenterUrl}/hc/en-us/articles/${name}`;

export const staffSettings = {
  /** Names the copies of link previews at the delivery network. */
  linkPreviewDistributionId: set.VITE_LINK_PREVIEW_DISTRIBUTION_ID ?? "KIVORALINKPREVIEWS",
  /** How the pages of the activity library are written, for those who arrange them. */
  libraryManualUrl: set.VITE_LIBRARY_MANUAL_URL ?? "/api/admin/prompt_library/manual",
  /** What somebody who begins a push finds filled in. The service puts the name into the greeting. */
  push: {
    domain: set.VITE_STAFF_PUSH_DOMAIN ?? buildSettings.webDomain,
    itemId: set.VITE_STAFF_PUSH_ITEM_ID ?? "item.00000000-0000-4000-8000-000000000001",
    message: set.VITE_STAFF_PUSH_MESSAGE ?? "Hi {{first_name}}, there is something new in your journal!",
    examplesUrl: set.VITE_STAFF_PUSH_EXAMPLES_URL ?? article("Who-gets-a-push"),
  },
  /** What the pages for trying things out are filled with: the demo school, unless a build names others. */
  tests: {
    teacher: set.VITE_TEST_TEACHER_ID ?? "person.priya",
    coteacher: set.VITE_TEST_COTEACHER_ID ?? "person.jonas",
    administrator: set.VITE_TEST_ADMINISTRATOR_ID ?? "person.margaret",
    student: set.VITE_TEST_STUDENT_ID ?? "person.felix",
    parent: set.VITE_TEST_PARENT_ID ?? "person.rosa",
    /** Isn't connected with the student. */
    otherParent: set.VITE_TEST_OTHER_PARENT_ID ?? "person.kwame",
    /** No teacher has let them in yet. */
    waitingParent: set.VITE_TEST_WAITING_PARENT_ID ?? "person.ben",
    schoolClass: set.VITE_TEST_CLASS_ID ?? "class.room-12",
    secondClass: set.VITE_TEST_SECOND_CLASS_ID ?? "class.room-3",
    school: set.VITE_TEST_SCHOOL_ID ?? "org.willowbrook-primary",
    district: set.VITE_TEST_DISTRICT_ID ?? "district.willowbrook",
    activity: set.VITE_TEST_ACTIVITY_ID ?? "prompt.demo-weather",
    /** Read by the staff. */
    mailbox: set.VITE_TEST_MAILBOX ?? "staff@kivora.test",
    /** Of a network that exists only in examples. */
    ipAddress: set.VITE_TEST_IP_ADDRESS ?? "192.0.2.1",
  },
  /** Typed before a notification is deleted, so that nobody does so by accident. The service has the last word. */
  debugLock: {
    word: set.VITE_STAFF_DEBUG_LOCK_WORD ?? "Qoj",
    question:
      set.VITE_STAFF_DEBUG_LOCK_QUESTION ??
      "To delete this notification, type the debug lock word. (ONLY WORKS ON DEBUG)",
  },
  /** How the staff's tool for records as files is used, and the files with which districts and schools begin. */
  dataTool: {
    helpUrl: set.VITE_STAFF_DATA_TOOL_HELP_URL ?? article("How-staff-change-records-by-file"),
    templateUrl: set.VITE_STAFF_DATA_TOOL_TEMPLATE_URL ?? article("Files-for-new-districts-and-schools"),
  },
};

/*
 * Gathers the addresses of help pages and the texts, addresses and parameter names that concern
 * data protection. Addresses are put together from `buildSettings` once, when the module loads, so
 * a later change to the settings wouldn't reach them.
 */
import { buildSettings } from "../../core/build_settings";

/**
 * "360059017052" becomes the help centre's address followed by `/hc/en-us/articles/360059017052`.
 * The name goes in unescaped, so it must already be fit for a path, and the base address must not
 * end in a slash.
 */
const article = (name: string) => `${buildSettings.helpCenterUrl}/hc/en-us/articles/${name}`;
/**
 * Offered through `GDPR_CONSTANTS` and not in the table below, whose entries `links.test.ts`
 * visits one by one.
 */
const PARENTAL_CONSENT_URL = article("360002574251");

/** Pages of the help centre. */
export const HELP_CENTER_URLS = {
  activityReport: article("How-to-read-the-student-activity-report"),
  addPost: article("115001096743"),
  addStudentClassCode: article("205070879-How-do-I-add-a-student-to-my-class-"),
  addStudentEmailOrGoogle: article("206446885-How-do-students-join-an-email-or-Google-account-class-"),
  announcements: article("115003336703-How-do-I-send-announcements-"),
  blogPrivacy: article("Who-can-see-a-class-blog"),
  cameraPermissions: article("207891173-How-to-give-camera-and-mic-permissions"),
  contributeActivities: article("How-to-share-activities-with-the-community"),
  helpCenter: buildSettings.helpCenterUrl,
  homeLearning: article("Learning-at-home-with-Kivora"),
  inviteFamilies: article("203012019-How-to-Invite-Families-to-Their-Child-s-Journal-"),
  officeHours: article("How-to-set-office-hours"),
  messagingSettings: article("How-schools-set-who-may-write-messages"),
  progressDashboard: article("360059017052"),
  ratingScaleChanges: article("360019784112"),
  scheduleActivities: article("How-to-schedule-activities"),
  networkRanges: article("How-to-write-network-ranges"),
  schoolSettings: article("How-schools-set-defaults-for-their-classes"),
  schoolsInviteFamilies: article("How-schools-invite-families"),
  setupBlog: article("207576603-How-to-Use-Kivora-Blogs"),
  setupFolders: article("204087419-How-to-Setup-and-Use-Folders"),
  signInStudents: article("203495019-How-do-students-sign-in-to-Kivora-"),
  thirdPartyCookies: article("115001880506"),
  troubleSigningIn: article("205651249-I-can-t-sign-in-What-can-I-do-"),
  useActivities: article("How-to-use-activities"),
  useSkills: article("115004160546"),
} as const;

/**
 * `as const` makes the fields read-only for the type checker, not at run time. The default start
 * is in seconds, while a JavaScript `Date` counts milliseconds, so it has to be multiplied by 1000
 * before the two are compared.
 */
export const GDPR_CONSTANTS = {
  TERMS_OF_SERVICE_URL: `${buildSettings.webSiteUrl}/terms-of-service`,
  PRIVACY_POLICY_URL: `${buildSettings.webSiteUrl}/privacy-policy`,
  PARENTAL_CONSENT_TEXT_PART1: "I agree to obtain parental consent before using Kivora with students.",
  PARENTAL_CONSENT_TEXT_PART2: "Learn More.",
  PARENTAL_CONSENT_URL,
  /** Seconds since 1970 from which the rules hold, where the service names no other day. */
  DEFAULT_START_DATE: 1_527_206_400,
  /** With this the real country counts; testers may name another. */
  DEFAULT_GDPR_SPOOF_COUNTRY: "IP",
  PRIVACY_PARAMETER_NAME: "tos_and_privacy_policy",
  PARENTAL_CONSENT_PARAMETER_NAME: "parental_consent",
  ANALYTICS_PAGE_VIEW_NAME: "/data_protection",
} as const;

/** Where visitors look for activities, without an account. */
export const PUBLIC_LIBRARY = "/activities";

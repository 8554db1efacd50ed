/*
 * Builds the addresses that a school's pages link to, once, as the module loads. Articles and the
 * landing page hang on the local outside services, while the blank spreadsheets and the video are
 * paths without a host.
 */
import type { BulkUpdateModelType, SchoolLinks } from "../../src/core/records/bulk_update";
import { LOCAL_OUTSIDE_SERVICES } from "../../src/core/records/outside_services";

const { helpCenter, webSite } = LOCAL_OUTSIDE_SERVICES;
const article = (name: string) => `${helpCenter}/hc/en-us/articles/${name}`;

/** Both kinds of spreadsheets open the same blank file. */
const template = (type: BulkUpdateModelType) => `/api/org/blank_bulk_data_csv?model_type=${type}`;
/**
 * The Record type wants an entry for each model type, so a new one doesn't compile until it stands
 * here. "skill" becomes /api/org/blank_bulk_data_csv?model_type=skill.
 */
const templates: Record<BulkUpdateModelType, string> = {
  class: template("class"),
  family: template("family"),
  lesson_restrictions: template("lesson_restrictions"),
  skill: template("skill"),
  student: template("student"),
  teacher: template("teacher"),
};

/**
 * With satisfies the compiler checks the object against SchoolLinks but keeps its own inferred
 * type. Both template entries hold the same object, so a change to one would show in the other.
 */
export const SCHOOL_LINKS = {
  addAdditionalAdminsLink: article("How-to-add-administrators"),
  addExistingTeachersLink: article("How-to-bring-teachers-to-a-school"),
  addSkillsHelpLink: article("How-schools-set-up-skills"),
  adminHelpCenter: article("How-to-run-a-school-on-Kivora"),
  adminLandingPageLink: `${webSite}/schools`,
  analyticsHelpLink: article("What-a-schools-analytics-show"),
  bulkUpdateHelpLink: article("How-to-change-a-school-by-CSV-file"),
  classLinkHelpLink: article("How-to-sync-a-roster"),
  classRostersHelpLink: article("How-to-set-up-class-rosters"),
  cleverHelpLink: article("How-to-sync-a-roster"),
  connectFamiliesHelpLink: article("203012019-How-to-Invite-Families-to-Their-Child-s-Journal-"),
  helpCenterLink: helpCenter,
  invalidCsvSupportLink: article("What-to-do-when-a-CSV-file-cant-be-read"),
  skillsVideoLink: "/teacher_onboarding/teacher_onboarding_video_v1.mp4",
  skillsWebinarLink: article("Skills-webinar"),
  supportEmail: "support@kivora.test",
  blankExcelCSVTemplateUrls: templates,
  blankGoogleSheetCSVTemplateUrls: templates,
} satisfies SchoolLinks;

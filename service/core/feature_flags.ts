/*
 * Works out the value of every feature flag for one caller. It starts from a copy of the built-in
 * values, switches on the support tools for staff, and then lays stored values over them, from the
 * widest scope to the narrowest. Stored values are written here too, as JSON text in the same
 * table that is read, one scope to a row. Nothing is kept between calls, so a new value counts
 * from the next call on.
 */
import type { FeatureFlagKey, FeatureFlagValue } from "../../src/core/flags/feature_flags";
import { LOCAL_OUTSIDE_SERVICES } from "../../src/core/records/outside_services";
import { orgRow } from "../people/rows";
import type { Service } from "../service";
import { SCHOOL_LINKS } from "./school_links";

/**
 * Ends without a slash; the links to articles further down add it together with the article's
 * name.
 */
const ARTICLES = `${LOCAL_OUTSIDE_SERVICES.helpCenter}/hc/en-us/articles`;

/**
 * Asks for a value for each key, so a flag added to FeatureFlagKey doesn't pass the type check
 * until FLAGS has a value for it, and a misspelt name is caught as well. It says nothing about
 * whether a value has the kind its flag needs: a number where "ON" belongs would still pass.
 */
type FeatureFlags = Record<FeatureFlagKey, FeatureFlagValue>;

/** The value of every flag, unless the table "feature_flag" holds another. */
const FLAGS: FeatureFlags = {
  "clever-ios-sso-redirect": false,
  "delete-your-own-account": true,
  "enable-account-activity-details": true,
  "enable-account-switching": true,
  "enable-classlink-sso-button": true,
  "enable-google-identity-services": true,
  "enable-internationalization": true,
  "enable-new-google-sign-in-button": true,
  enable_terms_privacy_policy_banner: false,
  "teacher-invite-banner-in-school-selection": "OFF",
  show_school_selection: true,
  "bts-student-login-flow-v-2": true,

  "animate-feed-item-paging-buttons": true,
  "approval-feed-page-size": 20,
  "asset-upload-improvements": true,
  "edit-item-in-new-tab": false,
  "enable-asynchronous-journal-downloads": true,
  "enable-async-journal-downloads-class-app": true,
  "enable-feed-state": true,
  "enable-react-filter-bar": false,
  "enable-student-groups-filtering": true,
  "feed-thumbnail-size": 720,
  "in-product-marketing-banner": false,
  "item-upload-debounce-interval": 500,
  "journal-feed-cache-expiration-seconds": 30,
  "activity-feed-cache-expiration-seconds": 30,
  "student-activity-feed-cache-expiration-seconds": 30,

  "allow-canvas-interaction-behind-pens": true,
  "cancellable-progress-dialog-cancel-visible": false,
  "cancellable-progress-dialog-show-cancel-after-duration": 0,
  "canvas-aspect-ratio-behavior": "editable",
  "canvas-page-deserialization-max-retry-attempts": 0,
  "creative-tools-drop-zones": "ON",
  "creative-tools-frames-beta-tag": false,
  "creative-tools-frames-replace-on-delete": true,
  "disable-link-tool": false,
  "enable-can-delete-page-setting": true,
  "enable-creative-tools-comments": true,
  "enable-creative-tools-new-audio-comments": true,
  "enable-creative-tools-new-comments": true,
  "enable-per-change-frame-capture": false,
  enable_s3_pdf_upload: true,
  "enable-tool-keyboard-shortcuts": true,
  "google-drive-picker-in-creative-tools": true,
  "hide-lock-status-notifications": false,
  "image-resize-max-dimension": 2048,
  "max-number-of-label-cache-canvases": 25,
  "max-pages-creative-tools": 20,
  "max-pages-file-picker": 10,
  "max-pixels-for-pdfs": 4_000_000,
  "max-video-size-creative-tools": 100_000_000,
  "minimize-cache-canvas-memory": false,
  "pdf-import-image-scale": 2,
  "should-always-clip-to-bounds": false,
  "show-fine-tuned-order-options": true,
  "unexpected-canvas-resizing-bug-fixes": false,
  "use-v8-codec-for-web-videos": true,
  "use-vp8-codec-for-web-screen-recording": true,
  "video-captions-mode": "ON",
  "video-upload-poster-timestamp": 0,

  "add-students-from-school-directory": true,
  "admin-family-invites-csv-generation": true,
  "enable-class-nav-show-hide-toggle": false,
  "show-rating-scale-class-setting": true,
  enable_sample_student: true,
  "google-rozoruviv-import": true,
  "student-home-login-generation-feed-banner-admin": false,
  "student-home-login-generation-feed-banner": false,
  "student-home-login-code-generation": true,

  "allow-activity-library-on-mobile-web": true,
  "bts-2023-activity-playlists": true,
  "skills-activity-share-flow-and-approval-flow-improvements": true,
  "enable-bulk-archive-activities": true,
  "enable-contribute-banner": true,
  "enable-district-activity-library": true,
  enable_prompt_collections_editorial_options: true,
  "enable-prompt-response-thumbnails-react": true,
  enable_prompt_sharing: true,
  "enable-public-activity-library": false,
  "enable-public-library-redirect": false,
  "enable-quiz-reporting": true,
  "enable-related-activities": true,
  "explicit-send-activity": true,
  "hide-activity-library-back-button": false,
  "prompt-details-email-activity": true,
  "prompt-details-as-page-state": true,
  "remove-student-template": false,
  "kivora-lessons-present-with-creative-tools": true,
  "kivora-lessons-present-with-creative-tools-heartbeat": false,
  "share-activity-with-other-teachers": true,
  "show-share-button": true,
  "student-activity-link": true,
  "use-activity-library-new-teacher-experience": false,

  "admin-visibility-for-messages": true,
  "messaging-gc-free-class-migration": false,
  "messaging-shortcut-from-journal": true,
  "messaging-shortcut-from-progress": true,
  "poll-notification-counts": true,
  "messaging-gc-show-send-announcement": true,
  "teacher-office-hours": true,

  "allow-incremental-csv-rostering": true,
  "district-wide-settings-survey-link": "",
  "email-2-fa-required-org-setting": true,
  "enable-class-link-rostering": true,
  "enable-district-user-lookup": true,
  "enable-student-activity-report-download-v2-for-districts": true,
  "enable-student-activity-report-download-v2": true,
  "org-dashboard-links": SCHOOL_LINKS,
  schoolwide_settings: true,
  "school-search-query-expansion": false,
  "send-teacher-activation-emails-bulk-data-tool": true,
  "show-new-school-dashboard-overview-tab": true,
  "show-org-families-tab": true,
  "show-regional-data-storage": true,
  trusted_ip_settings: true,
  "sso-required-org-setting": true,
  "use-generic-csv-skills-import": true,
  "use-peaceful-coexistence-csv-setup": true,
  "use-test-behavior-for-bulk-update-school-setup-checklist": false,
  "zip-download-admin-buttons": true,

  "lms-integration-canvas-help-link-json": {
    "help-link": `${ARTICLES}/Kivora-in-your-learning-platform`,
    "teacher-help-link": `${ARTICLES}/Kivora-activities-in-your-courses`,
    "admin-help-link": `${ARTICLES}/Connect-your-learning-platform`,
  },

  "support-change-email": false,
  "support-delete-user": false,
  "support-mark-email-valid": false,
  "support-switch-account-type": false,
  "view-support-dashboard": false,

  "datadog-rum-session-sample-rate": 0,
  "device-network-status-monitor": "navigator-online",
  "device-network-status-monitor-http-polling-interval": 3000,
  "enable-amplitude": false,
  "enable-app-init-flag-change-reloads": true,
  "enable-datadog-rum-replay": false,
  show_chatbot_web: false,

  "camera-keyboard-shortcut-tooltip": 3000,
  "canvas-custom-alt-text": true,
  "canvas-keyboard-navigation": true,
  "canvas-object-infinite-clone": "ON",
  "creative-tools-drop-zones-drag-drop": true,
  "enable-copy-paste-item-page": true,
  "enable-lock-size": true,
  "enable-mirrorcam-button": true,
  "enable-question-generation": true,
  "enable-quiz-canvas-widget": "ON",
  "enable-quiz-drag-and-drop": "ON",
  "max-audio-objects-per-page": 10,
  "max-audio-recording-duration": 600,
  "max-uploadable-video-duration": 600,
  "max-video-recording-duration": 300,

  "allow-manual-closing-of-conversations": true,
  "announcement-reply-snippet-v2": true,
  "audit-conversation-info-drawer": true,
  "debounce-delay-for-messages-search": 300,
  "enable-hide-conversations": true,
  "gc-apply-messaging-settings-to-class-group-conversations": true,
  "gc-archived-conversations-modal": false,
  "gc-indicate-users-cannot-view-conversation": true,
  "gc-relationship-context-show-multiple-children": true,
  "messaging-gc-context-visual-improvements": true,
  "messaging-gc-enable-message-edit": true,
  "messaging-gc-enable-profiler": false,
  "messaging-gc-relationship-context-refactor": true,
  "messaging-gc-reply-button-in-announcements": true,
  "messaging-gc-welcome-message": true,
  "messaging-link-preview-kill-switch": false,
  "messaging-reply-education": false,
  "messaging-search-ui": true,
  "private-replies-v2": true,
  "show-more-related-people-on-search": true,
  "suggested-recipients-for-families": true,
  "teacher-office-hours-banner": true,

  /** Plays a visit from another country; "IP" leaves it at the real one. */
  spoof_country_of_origin: "IP",
  /** Seconds since 1970, from which the rules of data protection hold. */
  gdpr_start_date: 1_527_206_400,
};

/**
 * These are false in FLAGS and become true through the role of the person. A flag listed here
 * needs its entry in FLAGS all the same, since that is what everybody else gets.
 */
const STAFF_FLAGS: FeatureFlagKey[] = [
  "support-change-email",
  "support-delete-user",
  "support-mark-email-valid",
  "support-switch-account-type",
  "view-support-dashboard",
];

/** All flags for a person, at one of their schools if one is given; for a visitor without both. */
export function featureFlags({ db, now }: Service, personId?: string, orgId?: string): FeatureFlags {
  // FLAGS serves all calls, so the changes below must go into a copy; written into the original,
  // one person's values would show up for the next. The copy is shallow: values that are objects,
  // such as the links for the dashboard, are still shared and may be replaced but not altered in
  // place.
  const flags = { ...FLAGS };
  // The role counts wherever the person has it; the school asked for plays no part.
  const isStaff = db.has(
    "SELECT 1 FROM person_role WHERE person_id = @personId AND role IN ('admin', 'support')",
    { personId },
  );
  // Comes before the stored values, so a row in the table still has the last word, even over a
  // staff member's role.
  if (isStaff) for (const flag of STAFF_FLAGS) flags[flag] = true;
  // The district is found only by way of the school: if no school is found, no district's values
  // apply, even if the person works in one. The school itself is taken as given. Whether this
  // person may ask for it has to be settled by the caller.
  const districtId = orgRow(db, orgId)?.district_id;
  // The narrower scope wins.
  for (const scopeId of ["", districtId, orgId, personId]) {
    // A missing school, person or district is passed over. The test names undefined and null
    // instead of asking for a truthy value, so that the first scope, the one for everybody, isn't
    // passed over with them.
    if (scopeId === undefined || scopeId === null) continue;
    // A value with an end holds only before that moment: with an end_date of 5000 it counts at
    // 4999 and no longer at 5000. An ended row may stay in the table; the next wider scope, or the
    // built-in value, then shows through again. The end must be in the unit of the service's
    // clock, as the two are compared directly.
    const rows = db.all<{ flag: FeatureFlagKey; value: string }>(
      `SELECT flag, value FROM feature_flag
       WHERE scope_id = @scopeId AND (end_date IS NULL OR end_date > @now)`,
      { scopeId, now: now() },
    );
    // Later scopes overwrite earlier ones. "feed-thumbnail-size" starts at 720; with 100 stored
    // for everybody, 200 for the school and 300 for the person it goes 720, 100, 200, 300. A value
    // is replaced whole, so an object stored for a school must hold all its fields, as nothing is
    // merged. The text must be valid JSON: a bare ON without quotes would make JSON.parse throw,
    // and the caller would get no flags at all.
    for (const { flag, value } of rows) flags[flag] = JSON.parse(value) as FeatureFlagValue;
  }
  return flags;
}

/** Gives a flag another value: for everybody, or for a district, school, class or person. */
export function setFeatureFlag(
  { db }: Service,
  flag: FeatureFlagKey,
  value: FeatureFlagValue,
  { scope_id = "", end_date }: { scope_id?: string; end_date?: number } = {},
): void {
  // Stored as JSON so that the kind of the value survives: true comes back as a boolean, 100 as a
  // number and "ON" as a string. Ids of all kinds share the one column scope_id, and nothing in
  // the row says which kind it is, so an id must not mean both a school and a person. Without an
  // end_date the value has no end.
  db.put("feature_flag", { flag, scope_id, value: JSON.stringify(value), end_date });
}

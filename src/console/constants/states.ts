/** The tabs of the activity library. */
export const LibraryTabId = {
  community: "community_prod",
  my_library: "same_author",
  school: "same_org",
  my_profile: "my_profile",
} as const;

/** The `feedType` of a class feed's address. */
export const FEED_TYPES = {
  approved: "approved",
  calendar: "calendar",
  unapproved: "unapproved",
  blog: "blog",
  family: "family",
} as const;

/** What the panel of the class marks as open. */
export const SELECTED_FEED_TYPES = {
  journal: "journal",
  blog: "blog",
  inbox: "inbox",
  skills: "skills",
  prompts: "prompts",
} as const;

export const MIME_TYPES = { jpeg: "image/jpeg", pdf: "application/pdf", png: "image/png" } as const;

/** How far a school has come with the newer messages. */
export const MESSAGING_MIGRATION_STATUS = {
  success: "success",
  failed: "failed",
  started: "started",
  notStarted: "not_started",
} as const;

export const SKILL_RATING_SCALE_OPTIONS = [3, 4, 5, 6].map((value) => ({ value, text: `${value} Stars` }));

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

export const SKILL_RATING_SCALE_OPTIONS = [3, 4, 5, 6].map((value) => ({ value, text: `${value} Stars` }));

/** Hints that are shown once. */
export const NUX_KEYS = {
  FRAMES_ITEM: "FRAMES_ITEM",
  ZORBEL_CHALLENGE: "ZORBEL_CHALLENGE",
  TEACHER_OFFICE_HOURS: "TEACHER_OFFICE_HOURS",
  KIVORA_LIBRARY_AWARENESS: "KIVORA_LIBRARY_AWARENESS",
} as const;

/** With fewer students than this, the class screens help with adding some. A sample student doesn't count. */
export const ADD_STUDENTS_NUX_THRESHOLDS = {
  addStudentsModalNux: 5,
  skipSignInMode: 5,
} as const;

/** The courses for ambassadors, at the provider of the training pages. */
export const AMBASSADOR_COURSE_IDS = { teacherOrLibrarian: "aoev5n", other: "9sa9zk" } as const;

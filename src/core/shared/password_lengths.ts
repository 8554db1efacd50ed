export const MIN_PASSWORD_LENGTH = 8;

/** Of those that a teacher sets for a student: children type them. */
export const MIN_STUDENT_PASSWORD_LENGTH = 4;

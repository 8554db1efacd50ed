/*
 * Holds the fixed choices for sign-in mode, folders, grade and rating scale, and finds the text
 * that belongs to a stored value. The list of settings shows that text in its rows, and the pages
 * offer the same arrays to choose from, so both use the same words.
 */
import { GRADE_LEVELS } from "../../console/constants/grades";
import { SKILL_RATING_SCALE_OPTIONS } from "../../console/constants/states";
import { ClassSignInMode, FolderSelectionMode } from "../../core/records/enums";
import type { Option } from "./choices";

/**
 * The value is what gets saved and compared; text and description are only for reading and can
 * change freely.
 */
export const SIGN_IN_OPTIONS: readonly Option[] = [
  {
    value: ClassSignInMode.CLASS_CODE_SHARED_DEVICE,
    text: "Class Code - Shared Devices",
    description:
      "Students sign in to your class using the QR or Text Student Code. Students can add items to their journal and other journals in the class. Recommended for shared device environments.",
  },
  {
    value: ClassSignInMode.CLASS_CODE_SINGLE_DEVICE,
    text: "Class Code - 1:1 Devices",
    description:
      "Students sign in to your class using the Student Code, choose their name from the class list, then stay signed in as that student. Students can add items to their own journal and save drafts. Recommended only for 1:1 environments.",
  },
  {
    value: ClassSignInMode.ACCOUNT_SIGN_IN,
    text: "Email/Google",
    description:
      "Students sign in using their email address and password or Google account. Students can add items to their own journal and save drafts. Recommended for students who are comfortable signing in with an email/password or Google account.",
  },
];

/** Who chooses folders for a new post. */
export const FOLDER_OPTIONS: readonly Option[] = [
  { value: FolderSelectionMode.NEVER, text: "Never" },
  { value: FolderSelectionMode.TEACHER, text: "Teachers" },
  { value: FolderSelectionMode.TEACHER_STUDENT, text: "Students & Teachers" },
];

/**
 * The grade is its own label, so what is stored is also what is shown.
 */
export const GRADE_OPTIONS = GRADE_LEVELS.map((grade) => ({ value: grade, label: grade }));

/**
 * Numbers become strings for the choice row; the list turns the chosen one back with Number before
 * it is saved.
 */
export const SCALE_OPTIONS = SKILL_RATING_SCALE_OPTIONS.map(({ value, text }) => ({
  value: String(value),
  label: text,
}));

/**
 * Compares strictly and gives an empty string for a missing or unknown value, so a row stays blank
 * instead of failing. FolderSelectionMode.TEACHER, for example, gives "Teachers".
 */
export function textOf(options: readonly Option[], value: string | undefined): string {
  return options.find((option) => option.value === value)?.text ?? "";
}

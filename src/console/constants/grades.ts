/**
 * Derives the grade lists and their labels from one row of school years, so that a year has the
 * same key in the lists and in the label tables.
 */
const SCHOOL_YEARS = ["1", "2", "3", "4", "5", "6", "7", "8", "9", "10", "11", "12"] as const;

export const GRADE_LEVELS = ["Pre-K", "K", ...SCHOOL_YEARS, "other"] as const;
export const GRADE_LEVELS_WITH_ALL = [...GRADE_LEVELS, "All"] as const;
export const ALL_AND_GRADE_LEVELS = ["All", ...GRADE_LEVELS] as const;

/** New classes of these grades sign in with a class code, and their notes look handwritten. */
export const CLASS_CODE_GRADE_LEVELS: readonly string[] = ["Pre-K", "K", "1", "2", "3", "other"];

/**
 * "2" looks up index 1 and gives "2nd"; "4" finds nothing at index 3 and gives "4th", as do "11"
 * and "12" with "th". This holds up to 20 only.
 */
const ordinal = (year: string) => year + (["st", "nd", "rd"][Number(year) - 1] ?? "th");

/** Short: "1st". */
export const DISPLAY_GRADE_LEVELS: Record<string, string> = {
  "Pre-K": "Pre-K",
  K: "K",
  ...Object.fromEntries(SCHOOL_YEARS.map((year) => [year, ordinal(year)])),
  other: "Other",
};
export const DISPLAY_GRADE_LEVELS_WITH_ALL: Record<string, string> = { ...DISPLAY_GRADE_LEVELS, All: "All" };

/** Long: "1st Grade". */
export const GRADE_LEVEL_STRING: Partial<Record<string, string>> = {
  "Pre-K": "Pre-K",
  "pre-k": "Pre-K",
  K: "K",
  k: "K",
  ...Object.fromEntries(SCHOOL_YEARS.map((year) => [year, `${ordinal(year)} Grade`])),
};

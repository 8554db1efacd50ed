/*
 * Picks the picture for an empty activity library by grade, with several grades sharing one
 * picture from middle school on.
 */
import { IMAGE_PATHS } from "../../design/pictures/image_paths";

const { ACTIVITIES_BY_GRADE } = IMAGE_PATHS.EMPTY_STATES;
const EMPTY_STATES: Partial<Record<string, string>> = {
  "Pre-K": ACTIVITIES_BY_GRADE.pre_k,
  K: ACTIVITIES_BY_GRADE.k,
  2: ACTIVITIES_BY_GRADE.second,
  3: ACTIVITIES_BY_GRADE.third,
  4: ACTIVITIES_BY_GRADE.fourth,
  5: ACTIVITIES_BY_GRADE.fifth,
  6: ACTIVITIES_BY_GRADE.middle_school,
  7: ACTIVITIES_BY_GRADE.middle_school,
  8: ACTIVITIES_BY_GRADE.middle_school,
  9: ACTIVITIES_BY_GRADE.high_school,
  10: ACTIVITIES_BY_GRADE.high_school,
  11: ACTIVITIES_BY_GRADE.high_school,
  12: ACTIVITIES_BY_GRADE.high_school,
  other: ACTIVITIES_BY_GRADE.high_school,
};

/** The picture of an activity library without activities. */
export function emptyStateImageForGrade(grade: string): string {
  // Grade "1" has no entry above and gets its picture from this fallback, as does any unlisted
  // name, such as "All". "7" finds the middle school picture.
  return EMPTY_STATES[grade] ?? ACTIVITIES_BY_GRADE.first;
}

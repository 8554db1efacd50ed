/*
 * Holds the subjects that an activity can carry and finds one by its keyword.
 */
import type { SubjectKeyword } from "../../src/core/records/activity";

/** What activities are about. */
export const SUBJECTS: SubjectKeyword[] = [
  { keyword: "reading", display_name: "Reading" },
  { keyword: "writing", display_name: "Writing" },
  { keyword: "math", display_name: "Math" },
  { keyword: "science", display_name: "Science" },
  { keyword: "social_studies", display_name: "Social Studies" },
  { keyword: "art", display_name: "Art" },
  { keyword: "music", display_name: "Music" },
  { keyword: "languages", display_name: "Languages" },
  { keyword: "sel", display_name: "Social and Emotional Learning" },
  { keyword: "physical_education", display_name: "Physical Education" },
  { keyword: "technology", display_name: "Technology" },
];

/**
 * The comparison is exact, so "Math" doesn't find `math`. An unknown keyword serves as its own
 * display name: "chess" gives `{ keyword: "chess", display_name: "chess" }`, and callers never get
 * undefined.
 */
export function subjectOf(keyword: string): SubjectKeyword {
  return SUBJECTS.find((subject) => subject.keyword === keyword) ?? { keyword, display_name: keyword };
}

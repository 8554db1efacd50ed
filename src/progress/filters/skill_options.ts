/*
 * Translates between the progress filters and the options of a filter box, in both directions.
 * Known skills become a sorted and searched list, filters already set become the chosen options,
 * and chosen options become filters again. The way back reads nothing but the option ids, so both
 * ways depend on the same id format.
 */
import { NO_SKILL_TAGGED } from "../../core/records/progress";
import type { SkillRecord } from "../../core/records/skill";
import { t } from "../../strings";
import type { ProgressFilters } from "../data/address";
import { holdsText } from "../../core/shared/search_text";
import type { FilterOption } from "./filter_box";

/** A skill, or all of a subject or category at once. */
interface SkillOption extends FilterOption {
  /** What a search looks through. */
  words: string;
}

type SkillFilter = "skills" | "subjects" | "categories";
const FILTERS: readonly SkillFilter[] = ["skills", "subjects", "categories"];

/**
 * The filter's name in front keeps a subject and a category of the same name apart: "subjects art"
 * and "categories art" are two options.
 */
const idOf = (filter: SkillFilter, value: string) => `${filter} ${value}`;

const untagged = (): SkillOption => {
  const label = t("progressDashboard:noSkill");
  return { id: idOf("skills", NO_SKILL_TAGGED), label, words: label };
};

const subjectOption = (subject: string): SkillOption => ({
  id: idOf("subjects", subject),
  words: subject,
  isHeading: true,
  label: t("progressDashboard:subjectFilterText", { subject }),
});

const categoryOption = (category: string): SkillOption => ({
  id: idOf("categories", category),
  words: category,
  isHeading: true,
  label: t("progressDashboard:categoryFilterText", { category }),
});

const skillOption = ({ id, name, code, subject, category, display_name }: SkillRecord): SkillOption => ({
  id: idOf("skills", id),
  label: display_name,
  words: [name, code, subject, category].filter(Boolean).join(" "),
});

const lowerCase = (text = "") => text.toLowerCase();

/** The skills below their subjects, those without one first; then what has no skill, and the categories. */
export function findSkillOptions(skills: readonly SkillRecord[], text: string): SkillOption[] {
  // Lower case brings "Art" and "art" under one heading. A missing subject becomes an empty
  // string, which sorts first and gets no heading.
  const subjects = [...new Set(skills.map(({ subject }) => lowerCase(subject)))].toSorted();
  const categories = [...new Set(skills.map(({ category }) => lowerCase(category)))].filter(Boolean);
  const options = [
    ...subjects.flatMap((subject) => [
      ...(subject ? [subjectOption(subject)] : []),
      ...skills.filter((skill) => lowerCase(skill.subject) === subject).map(skillOption),
    ]),
    untagged(),
    ...categories.map(categoryOption),
  ];
  // Headings are sifted by their own words, so one can drop out while skills that match by name
  // stay.
  return options.filter(({ words }) => holdsText(words, text));
}

/** What the address asks for. A skill has no name until that has come. */
export function chosenSkills(
  filters: ProgressFilters,
  find: (id: string) => SkillRecord | undefined,
): FilterOption[] {
  const skillOf = (id: string) => {
    const skill = find(id);
    return skill
      ? skillOption(skill)
      : { id: idOf("skills", id), label: t("progressDashboard:unknownSkillName") };
  };
  return [
    ...(filters.skills ?? []).map((id) => (id === NO_SKILL_TAGGED ? untagged() : skillOf(id))),
    ...(filters.subjects ?? []).map(subjectOption),
    ...(filters.categories ?? []).map(categoryOption),
  ];
}

export function toSkillFilters(chosen: readonly FilterOption[]): ProgressFilters {
  // Cuts off the filter's name and the blank: "skills 42" loses seven characters and leaves "42".
  // Blanks within a value survive. A filter with nothing chosen gets an empty list.
  const valuesOf = (filter: SkillFilter) =>
    chosen.filter(({ id }) => id.startsWith(idOf(filter, ""))).map(({ id }) => id.slice(filter.length + 1));
  return Object.fromEntries(FILTERS.map((filter) => [filter, valuesOf(filter)]));
}

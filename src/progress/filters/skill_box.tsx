/*
 * Draws the filter box for skills and ties it to the progress data. What is typed goes to a search
 * of the known skills. What is chosen goes through toSkillFilters into the filters, from which the
 * observer draws the box again.
 */
import { observer } from "mobx-react-lite";
import { useEffect } from "react";
import { NO_SKILL_TAGGED } from "../../core/records/progress";
import { t } from "../../strings";
import type { ProgressDashboardController } from "../dashboard/dashboard_controller";
import { FilterBox } from "./filter_box";
import { chosenSkills, findSkillOptions, toSkillFilters } from "./skill_options";

/** Offers what the class has been tagged with, and to whoever types all other skills, too. */
export const SkillBox = observer(function SkillBox({
  controller: { progress },
}: {
  controller: ProgressDashboardController;
}) {
  const { filters, knownSkills } = progress;
  const { skills } = filters;
  // The filters hold skills by id alone, so their records are asked for here; until one can be
  // found, chosenSkills shows a general label. The mark for untagged work belongs to no record and
  // is left out.
  useEffect(() => {
    void knownSkills.need((skills ?? []).filter((id) => id !== NO_SKILL_TAGGED));
  }, [knownSkills, skills]);
  return (
    <FilterBox
      event="changeSkillsFilter"
      testId=":use-skill-filters"
      label={t("progressDashboard:skillFilterLabel")}
      placeholder={t("progressDashboard:skillFilterPlaceholder")}
      findOptions={(text) => [
        { items: findSkillOptions(text ? knownSkills.all : (knownSkills.ofClass ?? []), text) },
      ]}
      chosen={chosenSkills(filters, (id) => knownSkills.find(id))}
      onChange={(chosen) => progress.setFilters(toSkillFilters(chosen))}
      onType={(text) => knownSkills.search(text)}
    />
  );
});

/*
 * Offers three kinds of choice in one FilterBox: a search for words in names, ticks for states,
 * and single activities. Each becomes a FilterOption, and the prefix of its id, or the lack of
 * one, tells toActivityFilters which filter it belongs to. The choices are read from
 * progress.filters and written back with setFilters, so nothing is kept here.
 */
import { observer } from "mobx-react-lite";
import type { GridActivity } from "../../core/records/progress";
import { Avatar } from "../../design/core/avatar";
import { t } from "../../strings";
import type { ProgressDashboardController } from "../dashboard/dashboard_controller";
import { ActivityThumbnail } from "../marks/activity_thumbnail";
import { ActivityStateChip, stateText } from "../marks/activity_state_chip";
import { queryOption, STATE, statesOf, TASK_STATES, toActivityFilters } from "./activity_options";
import { FilterBox, type FilterOption, type OptionGroup } from "./filter_box";
import { holdsText } from "../../core/shared/search_text";

/** Single activities, all with some words in their names, and those of some states. */
export const ActivityBox = observer(function ActivityBox({
  controller: { progress },
}: {
  controller: ProgressDashboardController;
}) {
  const { filters, allActivities, isLoading } = progress;
  // Without picked states this is the full list, so all boxes begin ticked.
  const states = statesOf(filters);
  const activities = allActivities.map(({ activity }) => activity);
  // The ticks also narrow the activities offered below them: one whose state is not ticked is
  // missing from the list, though it stays a chip if it was chosen.
  const findOptions = (text: string): OptionGroup[] => [
    { label: t("progressDashboard:activityFilterSearchLabel"), items: text ? [queryOption(text)] : [] },
    {
      label: t("progressDashboard:activityFilterStatusLabel"),
      items: TASK_STATES.map((state) => ({
        id: STATE + state,
        label: stateText(state),
        picture: <ActivityStateChip size="small" state={state} />,
        isTicked: states.includes(state),
      })),
    },
    {
      label: t("progressDashboard:activityFilterLabel"),
      items: activities
        .filter(({ name, state }) => states.includes(state) && holdsText(name, text))
        .map((activity) => toOption(activity, 53, 40)),
    },
  ];
  const ids = filters.prompts ?? [];
  const known = activities.filter(({ prompt_id }) => ids.includes(prompt_id));
  // Ids in the filters for which no activity is loaded.
  const unknown = ids.filter((id) => !known.some(({ prompt_id }) => prompt_id === id));
  return (
    <FilterBox
      event="changeActivityFilter"
      label={t("progressDashboard:activityFilterLabel")}
      placeholder={t("progressDashboard:activityFilterPlaceholder")}
      findOptions={findOptions}
      chosen={[
        ...(filters.promptQueries ?? []).map(queryOption),
        ...known.map((activity) => toOption(activity, 24, 24)),
        // They may still come.
        ...(isLoading ? [] : unknown.map(unknownOption)),
      ]}
      onChange={(chosen) => {
        // A clicked state arrives among the chosen options and is toggled there. If the last
        // ticked state is taken away, the list becomes empty, which statesOf reads as all states
        // again.
        const changes = toActivityFilters(chosen, filters);
        // During loading the unknown ids have no chips and so are absent from chosen. Without this
        // line, any change made in that time would drop them from the filters.
        if (isLoading) changes.prompts = [...changes.prompts!, ...unknown];
        progress.setFilters(changes);
      }}
    />
  );
});

/**
 * The id has no prefix, which is what marks it as a single activity.
 */
function toOption(activity: GridActivity, width: number, height: number): FilterOption {
  const picture = <ActivityThumbnail activity={activity} width={width} height={height} />;
  return { id: activity.prompt_id, label: activity.name, picture };
}

/**
 * Keeps the real id, so other changes preserve the filter and removing the chip deletes it.
 */
function unknownOption(id: string): FilterOption {
  return {
    id,
    label: t("progressDashboard:unknownActivityName"),
    picture: (
      <Avatar size={24} imageOnly>
        ?
      </Avatar>
    ),
  };
}

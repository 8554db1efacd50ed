import { ActivityState } from "../../core/records/enums";
import { t } from "../../strings";
import type { ProgressFilters } from "../data/address";
import type { FilterOption } from "./filter_box";

/** Those that a class can have, in the order of the list. */
export const ACTIVITY_STATES: readonly ActivityState[] = [
  ActivityState.SCHEDULED,
  ActivityState.PUBLISHED,
  ActivityState.ARCHIVED,
];

const QUERY = "query ";
export const STATE = "state ";

/** Without a choice all states are shown. */
export function statesOf({ promptStates }: ProgressFilters): readonly string[] {
  return promptStates?.length ? promptStates : ACTIVITY_STATES;
}

/** Finds the activities that have the text in their names. */
export const queryOption = (query: string): FilterOption => ({
  id: QUERY + query,
  label: t("progressDashboard:promptTextQuery", { query }),
});

/** Every choice writes all that the box is about. A state that was picked comes or goes. */
export function toActivityFilters(
  chosen: readonly FilterOption[],
  filters: ProgressFilters,
): ProgressFilters {
  const picked = chosen.flatMap(({ id }) => (id.startsWith(STATE) ? id.slice(STATE.length) : []));
  const states = statesOf(filters);
  return {
    prompts: chosen.map(({ id }) => id).filter((id) => !id.startsWith(STATE) && !id.startsWith(QUERY)),
    promptQueries: chosen.flatMap(({ id }) => (id.startsWith(QUERY) ? id.slice(QUERY.length) : [])),
    promptStates: [
      ...states.filter((state) => !picked.includes(state)),
      ...picked.filter((state) => !states.includes(state)),
    ],
  };
}

import { statesWhere } from "../../core/records/activity_states";
import { t } from "../../strings";
import type { ProgressFilters } from "../data/address";
import type { FilterOption } from "./filter_box";

export const TASK_STATES = statesWhere(({ isTask }) => isTask);

const QUERY = "query ";
export const STATE = "state ";

/** Without a choice all states are shown. */
export function statesOf({ promptStates }: ProgressFilters): readonly string[] {
  return promptStates?.length ? promptStates : TASK_STATES;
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

/*
 * Turns the state of an activity in a class into a chip or into bare text, both from one table, so
 * that their wording agrees. A draft has no look there: its text is empty, and its chip is drawn
 * as nothing.
 */
import type { StateInClass } from "../../core/records/activity_states";
import { Chip, type ChipProps } from "../../design/core/chip";
import { t, type TextKey } from "../../strings";

const LOOKS: Record<StateInClass, { tone: ChipProps["tone"]; label: TextKey } | undefined> = {
  // Nobody's task yet.
  draft: undefined,
  scheduled: { tone: "info", label: "progressDashboard:scheduled" },
  published: { tone: "done", label: "progressDashboard:published" },
  archived: { tone: "draft", label: "progressDashboard:archived" },
};

export function stateText(state: StateInClass): string {
  const label = LOOKS[state]?.label;
  return label ? t(label) : "";
}

export function ActivityStateChip({ state, ...chip }: Omit<ChipProps, "label"> & { state: StateInClass }) {
  return LOOKS[state] && <Chip {...chip} tone={LOOKS[state].tone} label={stateText(state)} />;
}

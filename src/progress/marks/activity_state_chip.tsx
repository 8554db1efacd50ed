import { ActivityState } from "../../core/records/enums";
import { Chip, type ChipProps } from "../../design/core/chip";
import { t } from "../../strings";

const CHIPS = {
  [ActivityState.ARCHIVED]: { tone: "draft", label: "progressDashboard:archived" },
  [ActivityState.SCHEDULED]: { tone: "info", label: "progressDashboard:scheduled" },
  [ActivityState.PUBLISHED]: { tone: "done", label: "progressDashboard:published" },
} as const;

/** Nothing for activities that no class has got. */
export function ActivityStateChip({ state, ...chip }: Omit<ChipProps, "label"> & { state: ActivityState }) {
  const look = state in CHIPS && CHIPS[state as keyof typeof CHIPS];
  return look && <Chip {...chip} tone={look.tone} label={t(look.label)} />;
}

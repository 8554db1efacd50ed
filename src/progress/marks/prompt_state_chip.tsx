/*
 * Shows the state of a prompt as a chip, with tone and label from a table. A state without an
 * entry gives false, which React draws as nothing; the `in` test is what makes the cast hold.
 */
import { PromptState } from "../../core/records/enums";
import { Chip, type ChipProps } from "../../design/core/chip";
import { t } from "../../strings";

const CHIPS = {
  [PromptState.ARCHIVED]: { tone: "draft", label: "progressDashboard:archived" },
  [PromptState.SCHEDULED]: { tone: "info", label: "progressDashboard:scheduled" },
  [PromptState.PUBLISHED]: { tone: "done", label: "progressDashboard:published" },
} as const;

/** Nothing for activities that no class has got. */
export function PromptStateChip({
  promptState,
  ...chip
}: Omit<ChipProps, "label"> & { promptState: PromptState }) {
  const look = promptState in CHIPS && CHIPS[promptState as keyof typeof CHIPS];
  return look && <Chip {...chip} tone={look.tone} label={t(look.label)} />;
}

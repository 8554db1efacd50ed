import type { Frame } from "../../console/frame/frame";
import type { ClassInfo } from "../../core/records/class_info";

type View = "journal" | "unapprovedJournal" | "calendarJournal" | "prompts" | "progress" | "inbox" | "blog";

/** Around the screens of a class stand its panel and its name. */
export function classFrame({ name }: Partial<ClassInfo>, view: View, more: Frame): Frame {
  return {
    hasClassPanel: true,
    title: name,
    windowTitle: name && { i18nKey: `windowTitles:teacher.${view}` as const, values: { className: name } },
    ...more,
  };
}

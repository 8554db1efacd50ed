import type { Activity } from "../../core/records/activity";
import { libraryFrame } from "./frame";

/**
 * The page learns which copies the teacher has now. Answers that of one activity. The lesson may have changed since the page
 * came, so each is found by what it was copied from.
 */
export function writeLessonCopies(lessonCopy: Activity, promptId: string): string | undefined {
  const { prompt_id, contained_prompt_ids = [], contained_source_ids = [] } = lessonCopy;
  const copyOf = (id: string | null) =>
    contained_prompt_ids.find((copyId, place) => id === copyId || id === contained_source_ids[place]);
  const page = libraryFrame.window?.document;
  page
    ?.getElementById("st-prompt-library-lesson-container-data")
    ?.setAttribute("data-user-prompt-id", prompt_id);
  for (const element of page?.querySelectorAll(".st-prompt-library-lesson-contained-data") ?? []) {
    element.setAttribute("data-user-prompt-id", copyOf(element.getAttribute("data-prompt-id")) ?? "");
  }
  return copyOf(promptId);
}

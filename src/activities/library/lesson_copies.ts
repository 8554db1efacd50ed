import { libraryFrame } from "./frame";

/** The page learns which copies the teacher has now. Both stand in the order of the lesson. */
export function writeLessonCopies(
  lessonCopyId: string,
  containedCopyIds: readonly string[],
  promptId: string,
): string | undefined {
  const page = libraryFrame.window?.document;
  page
    ?.getElementById("st-prompt-library-lesson-container-data")
    ?.setAttribute("data-user-prompt-id", lessonCopyId);
  const contained = [...(page?.querySelectorAll(".st-prompt-library-lesson-contained-data") ?? [])];
  for (const [position, element] of contained.entries()) {
    element.setAttribute("data-user-prompt-id", containedCopyIds[position] ?? "");
  }
  const position = contained.findIndex((element) => element.getAttribute("data-prompt-id") === promptId);
  return containedCopyIds[position];
}

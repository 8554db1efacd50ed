// Who imports only light things from here loads nothing else: package.json beside this file tells the bundler that the
// index itself does nothing.

export * from "./requests";
export * from "./library_requests";
export * from "./confirmations";
export { openResponse, openShareWithTeachers } from "./dialogs";
export { openActivityResponses, openPromptViewModal } from "./open_activity";
export { ActivityCard } from "./card/activity_card";
export { ActivityPaper } from "./details/activity_paper";
export { toLines, toStored } from "./editorial/search_keywords";
export { ActivityResponses } from "./responses/activity_responses";
export { ResponsesSummary } from "./responses/responses_summary";
export { libraryFrame, safePagePath } from "./library/frame";
export type { LibraryMessage } from "./library/messages";
export { writeLessonCopies } from "./library/lesson_copies";

// It only passes on what other files make: then whoever takes light things from here loads nothing else. The bundler
// counts on it (scripts/treeshake.ts).

export { getActivityLibraryInfo, getSharedActivity } from "./library_requests";
export { openResponse, openShareWithTeachers } from "./dialogs";
export { openActivityResponses, openActivityViewModal } from "./open_activity";
export { isOnOwnShelf } from "./card/card_texts";
export { ActivityCard } from "./card/activity_card";
export { ActivityPaper } from "./details/activity_paper";
export { toLines, toStored } from "./editorial/search_keywords";
export { ActivityResponses } from "./responses/activity_responses";
export { ResponsesSummary } from "./responses/responses_summary";
export { libraryFrame, safePagePath } from "./library/frame";
export type { LibraryMessage, PageParameters } from "./library/frame";
export { writeLessonCopies } from "./library/lesson_copies";

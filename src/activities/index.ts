// Who imports only light things from here loads nothing else: package.json beside this file tells the bundler that the
// index itself does nothing.

export { activities } from "./activity_store";
export * from "./requests";
export * from "./library_requests";
export * from "./confirmations";
export { openActivityResponses, openPromptViewModal, openTryItSignupModal } from "./dialogs";
export { openStudentLink } from "./open_student_link";

// Who imports only light things from here loads nothing else: package.json beside this file tells the bundler that the
// index itself does nothing. So it only passes on what other files make.

export { openInternalNotes } from "./internal_notes/dialogs";
export { openAddTeacher } from "./people/new_teacher/dialogs";
export { TaughtClasses, TeacherRemoved, UntaughtClasses } from "./people/in_other_screens";

// It only passes on what other files make: then whoever takes light things from here loads nothing else. The bundler
// counts on it (scripts/treeshake.ts).

export { openInternalNotes } from "./internal_notes/dialogs";
export { openAddTeacher } from "./people/new_teacher/dialogs";
export { OLDER_CHOICES } from "./settings/class_choices";
export { confirmForAllClasses, sendOlderChoices } from "./settings/older_choices";
export { TaughtClasses, TeacherRemoved, UntaughtClasses } from "./people/in_other_screens";

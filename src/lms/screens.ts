export { default as activity } from "./activity/activity_screen";
export { default as post } from "./activity/post_screen";
export { default as responses } from "./activity/responses_screen";
export { default as login } from "./launch/login_screen";
export { default as library } from "./library/library_screen";
export { default as teacherSetup } from "./teacher_setup/teacher_setup_screen";

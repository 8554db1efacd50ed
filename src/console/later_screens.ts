// The console's second script: all screens but those one meets while signing in. A screen is offered here once, as in
//
//   export { default as classScreen } from "../journal/class_screen";
//
// and then named in the route table. What is heavy or rare comes in a script of its own instead.
import "../accounts/account_menu_modals";
import "./later_services";

export { default as emptyUserScreen } from "./navigation/empty_user_screen";
export { default as classScreen } from "../journal/feeds/class_screen";
export { default as studentFeedScreen } from "../journal/feeds/student_feed_screen";
export { default as familyFeedScreen } from "../journal/feeds/family/family_feed_screen";
export { default as familyJournalsNavScreen } from "../journal/feeds/family/family_journals_nav_screen";
export { default as familyJournalsNavClassesScreen } from "../journal/feeds/family/family_journals_nav_classes_screen";
export { default as studentClassFeedScreen } from "../journal/feeds/family/student_class_feed_screen";
export { default as accountSettingsRedirectScreen } from "../accounts/settings/account_settings_redirect_screen";

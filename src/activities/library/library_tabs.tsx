/*
 * Renders the library's tabs from the description kept in libraryLocations, and marks the one to
 * which the console's address belongs. Choosing a shelf rewrites that address through goToTab,
 * while the profile tab asks its parent to open a page by path.
 */
import { observer } from "mobx-react-lite";
import { Avatar } from "../../design/core/avatar";
import { Tab, Tabs } from "../../design/core/tabs";
import { useIsWidescreen } from "../../design/theme/use_is_widescreen";
import { LIBRARY_TABS } from "../../core/records/activity";
import { libraryLocations } from "./locations";
import styles from "./library_screen.module.css";

interface LibraryTabsProps {
  /** Opens a page of the library. */
  goToPage(path: string): void;
}

/** The shelves of the library, and the teacher's own profile. */
export const LibraryTabs = observer(function LibraryTabs({ goToPage }: LibraryTabsProps) {
  const isWide = useIsWidescreen();
  const { info } = libraryLocations;
  const choose = (id: string) => {
    const tab = libraryLocations.getTab(id);
    if (id === LIBRARY_TABS.my_profile) {
      // The non-null assertions hold because the profile tab is rendered only when
      // info.public_profile exists.
      goToPage(`pages/activity_library/profile/${info!.public_profile!.public_profile_id}`);
    } else {
      libraryLocations.goToTab(id, tab?.initial_grade_level, tab?.initial_selected_school_or_district);
    }
  };
  const current = libraryLocations.getCurrentTabId();
  // The current tab leads back from an activity to its shelf.
  const returnTo = (id: string) => () => {
    // Handles a click on the tab already selected, where the value does not change. For another
    // tab it does nothing, which leaves the move to onChange and keeps choose from running twice.
    if (id === current) choose(id);
  };
  // The profile is taken out here because it gets its own avatar tab below. Before info arrives
  // the list is empty.
  const shelves = info?.tabs.objects.filter(({ id }) => id !== LIBRARY_TABS.my_profile) ?? [];
  return (
    <Tabs value={current} onChange={choose} aria-label="Libraries" className={styles.tabs}>
      {shelves.map(({ id, display_name, mobile_display_name, show_new_badge }) => (
        <Tab
          key={id}
          value={id}
          onClick={returnTo(id)}
          label={
            <span className={styles.tab}>
              {isWide ? display_name : mobile_display_name}
              {show_new_badge && <b className={styles.badge}>New!</b>}
            </span>
          }
        />
      ))}
      {info?.public_profile && (
        <Tab
          value={LIBRARY_TABS.my_profile}
          onClick={returnTo(LIBRARY_TABS.my_profile)}
          testId=":public-profile"
          label={
            <Avatar
              size={32}
              imageOnly
              altText="My Public Profile"
              src={info.public_profile.profile_photo_url}
            />
          }
        />
      )}
    </Tabs>
  );
});

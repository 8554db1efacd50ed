/*
 * Shows a child's posts in one class, below the breadcrumbs and the journal header. The posts
 * don't wait for the class: until classInfo has come, the label, the heading for screen readers
 * and the window title are left out, and the breadcrumbs end with the child.
 */
import { observer } from "mobx-react-lite";
import { FEED_TYPES } from "../../../console/constants/states";
import { Breadcrumbs } from "../../../console/navigation/breadcrumbs";
import { defineScreen } from "../../../console/screen";
import { ScreenreaderHeader } from "../../../design/text/screenreader_header";
import { JournalHeader } from "../../filters/journal_header";
import styles from "../feed_screen.module.css";
import { getBreadcrumbs, getChildName } from "./child_names";
import { FamilyPosts } from "./family_posts";
import { StudentClassFeedController } from "./student_class_feed_controller";

export default defineScreen(
  StudentClassFeedController,
  observer(function StudentClassFeedScreen({ controller }) {
    const { childId, classId, classInfo, folderFilter, list } = controller;
    // Waits for the class, as the text would otherwise name an undefined one. The heading below
    // hangs on the same value.
    const label = classInfo ? `${getChildName()}'s Posts in ${classInfo.name}` : undefined;
    return (
      <section aria-label={label} className={styles.familyColumn}>
        {label && <ScreenreaderHeader text={label} />}
        <Breadcrumbs breadcrumbs={getBreadcrumbs(childId, classId, classInfo?.name)} />
        <JournalHeader feedType={FEED_TYPES.family} folderFilter={folderFilter} />
        <FamilyPosts controller={controller} isEmpty={list.isEmpty} />
      </section>
    );
  }),
  {
    frame: ({ classInfo }) => ({
      windowTitle: classInfo
        ? {
            i18nKey: "windowTitles:family.childsClassFeed",
            values: { class: classInfo.name, child: getChildName() },
          }
        : undefined,
    }),
  },
);

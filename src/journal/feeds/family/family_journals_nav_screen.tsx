import { observer } from "mobx-react-lite";
import { TryAgain } from "../../../console/elements/try_again";
import { Breadcrumbs } from "../../../console/navigation/breadcrumbs";
import { NoChildren } from "../../../console/navigation/no_children";
import { defineScreen } from "../../../console/screen";
import { Avatar } from "../../../design/core/avatar";
import { CircularProgress } from "../../../design/core/circular_progress";
import { t } from "../../../strings";
import styles from "../feed_screen.module.css";
import { getBreadcrumbs } from "./child_names";
import { FamilyJournalsNavController } from "./family_journals_controllers";
import { JournalRow, JournalRows } from "./journal_rows";

export default defineScreen(
  FamilyJournalsNavController,
  observer(function FamilyJournalsNavScreen({ controller }) {
    const { value: children, error, load } = controller.children;
    const label = children?.length
      ? t("families:journals.chooseStudentJournal")
      : t("families:addStudent.addJournal");
    return (
      <section aria-label={label} className={styles.familyColumn}>
        <Breadcrumbs breadcrumbs={getBreadcrumbs()} showAddChildBtn />
        {!children && !error && <CircularProgress className={styles.waiting} />}
        {error && <TryAgain onClick={load} />}
        {children?.length === 0 && <NoChildren />}
        {children && children.length > 0 && (
          <JournalRows label="Students">
            {children.map((child) => (
              <JournalRow
                key={child.person_id}
                picture={<Avatar src={child.profile_photo_url} size={52} imageOnly />}
                name={child.display_name ?? ""}
                details={[
                  t("families:journals.studentClassesCount", { count: child.attends_ids?.length ?? 0 }),
                  t("families:journals.studentArchivedClassesCount", {
                    count: child.archived_attends_ids.length,
                  }),
                ].join(", ")}
                date={child.sort_date}
                onClick={() => controller.choose(child)}
              />
            ))}
          </JournalRows>
        )}
      </section>
    );
  }),
  { frame: { windowTitle: { i18nKey: "windowTitles:family.journals" } } },
);

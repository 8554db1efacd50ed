/*
 * Lists the children of a family with the number of their classes, as the first step towards a
 * journal. The controller loads them, Show draws the rows or NoChildren in their place, and a
 * click hands the child back to the controller, which goes on to their classes.
 */
import { observer } from "mobx-react-lite";
import { Show } from "../../../console/elements/show";
import { Breadcrumbs } from "../../../console/navigation/breadcrumbs";
import { NoChildren } from "../../../console/navigation/no_children";
import { defineScreen } from "../../../console/screen";
import { Avatar } from "../../../design/core/avatar";
import { t } from "../../../strings";
import styles from "../feed_screen.module.css";
import { getBreadcrumbs } from "./child_names";
import { FamilyJournalsNavController } from "./family_journals_controllers";
import { JournalRow, JournalRows } from "./journal_rows";

export default defineScreen(
  FamilyJournalsNavController,
  observer(function FamilyJournalsNavScreen({ controller }) {
    // Without a loaded value the label is the same as for an empty list, so it changes once
    // children have come.
    const label = controller.children.value?.length
      ? t("families:journals.chooseStudentJournal")
      : t("families:addStudent.addJournal");
    // Current and archived classes are counted apart. A child without attends_ids has 0 current
    // classes, while archived_attends_ids is expected to be there.
    return (
      <section aria-label={label} className={styles.familyColumn}>
        <Breadcrumbs breadcrumbs={getBreadcrumbs()} showAddChildBtn />
        <Show loaded={controller.children} empty={<NoChildren />}>
          {(children) => (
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
        </Show>
      </section>
    );
  }),
  { frame: { windowTitle: { i18nKey: "windowTitles:family.journals" } } },
);

/*
 * Lists the classes of one child, each leading to the child's journal in that class. The child
 * comes from the route: the controller loads the classes for its id, while getChildName looks the
 * same id up in the account. The two can disagree, so the texts come in pairs, one with the
 * child's name and one without.
 */
import { observer } from "mobx-react-lite";
import { Show } from "../../../console/elements/show";
import { Breadcrumbs } from "../../../console/navigation/breadcrumbs";
import { defineScreen } from "../../../console/screen";
import { Avatar } from "../../../design/core/avatar";
import { IMAGE_PATHS } from "../../../design/pictures/image_paths";
import { t } from "../../../strings";
import { EmptyState } from "../../../console/elements/empty_state";
import styles from "../feed_screen.module.css";
import { getBreadcrumbs, getChildName } from "./child_names";
import { FamilyJournalsNavClassesController } from "./family_journals_controllers";
import { JournalRow, JournalRows } from "./journal_rows";

export default defineScreen(
  FamilyJournalsNavClassesController,
  observer(function FamilyJournalsNavClassesScreen({ controller }) {
    // Empty when the account has no child with this id, or one without any name. It is read from
    // the account at once and doesn't wait for the classes, so the heading can name the child
    // while they load.
    const studentName = getChildName();
    const label = studentName
      ? t("families:journals.selectStudentNameClassJournal", { studentName })
      : t("families:journals.selectStudentClassJournal");
    return (
      <section aria-label={label} className={styles.familyColumn}>
        <Breadcrumbs breadcrumbs={getBreadcrumbs(controller.childId)} />
        <Show
          loaded={controller.classes}
          empty={
            <EmptyState picture={IMAGE_PATHS.EMPTY_STATES.archived}>
              <p>
                {studentName
                  ? t("families:journals.noStudentNameActiveClasses", { studentName })
                  : t("families:journals.noStudentActiveClasses")}
              </p>
            </EmptyState>
          }
        >
          {(classes) => (
            <JournalRows
              label={
                studentName
                  ? t("families:journals.studentNameClasses", { studentName })
                  : t("families:journals.studentClasses")
              }
            >
              {classes.map((each) => (
                <JournalRow
                  key={each.class_id}
                  picture={
                    <Avatar
                      src={each.icon_url}
                      size={52}
                      imageOnly
                      style={{ border: `3px solid ${each.theme?.color ?? "transparent"}` }}
                    />
                  }
                  name={
                    each.archived
                      ? t("families:journals.archivedClass", { className: each.name })
                      : (each.name ?? "")
                  }
                  date={each.sort_date}
                  onClick={() => controller.choose(each)}
                />
              ))}
            </JournalRows>
          )}
        </Show>
      </section>
    );
  }),
  {
    // A function, because the name depends on the child in the address. A plain object would read
    // it just once, when the module loads, and keep that name for every child opened later.
    frame: () => ({
      windowTitle: { i18nKey: "windowTitles:family.childsJournal", values: { child: getChildName() } },
    }),
  },
);

/*
 * Draws two groups of filter buttons, one for classes and one for folders, from the filter data it
 * is given. A press goes to the controller's select with just the key of that group, and the
 * choice comes back through the controller's selection, which marks the button and brings up the
 * reset link. The only state kept here is whether a group has been unfolded, separately for each
 * of the two.
 */
import { observer } from "mobx-react-lite";
import { useState, type ReactNode } from "react";
import type { StudentFeedFilters } from "../../core/records/item";
import { ButtonBase } from "../../design/core/button_base";
import { joinClasses } from "../../design/core/join_classes";
import { FolderSolid } from "../../design/icons/folder_solid";
import { dayjs } from "../../strings";
import styles from "./org_filter_list.module.css";
import type { StudentWorkController } from "./student_work_controller";

const FIRST_CLASSES = 5;
const FIRST_FOLDERS = 10;

interface OrgFilterListProps {
  filters: StudentFeedFilters;
  controller: StudentWorkController;
}

/** The classes and folders in which a student has work. */
export const OrgFilterList = observer(function OrgFilterList({ filters, controller }: OrgFilterListProps) {
  // Read inside the observer, because Choices is a plain component and gets only finished values.
  const { selection } = controller;
  // The class's date is in seconds and dayjs takes milliseconds, hence the factor 1000. The year
  // tells apart classes that carry the same name.
  return (
    <>
      <Choices
        heading="Class: "
        resetText="Reset Class Filter"
        shownAtFirst={FIRST_CLASSES}
        chosen={selection.classId}
        choices={filters.class_filters.map(({ class_id, class_name, create_date }) => ({
          id: class_id,
          name: `${class_name} - ${dayjs(create_date * 1000).year()}`,
        }))}
        onChoose={(classId) => controller.select({ classId })}
      />
      <Choices
        heading="Folders: "
        resetText="Reset Folder Filter"
        shownAtFirst={FIRST_FOLDERS}
        chosen={selection.folderId}
        choices={filters.tag_filters.map(({ tag_id, name, color, tag_icon_url }) => ({
          id: tag_id,
          name,
          icon: tag_icon_url ? (
            <img src={tag_icon_url} alt="" width={20} />
          ) : (
            <FolderSolid size={20} color={color} />
          ),
        }))}
        onChoose={(folderId) => controller.select({ folderId })}
      />
    </>
  );
});

interface ChoicesProps {
  heading: string;
  resetText: string;
  shownAtFirst: number;
  /**
   * Undefined while nothing is chosen; then there is no reset link and no button is marked.
   */
  chosen?: string;
  choices: readonly { id: string; name: string; icon?: ReactNode }[];
  /**
   * Called with undefined by the reset link alone. Pressing the chosen entry again passes its id
   * once more and doesn't clear it.
   */
  onChoose: (id: string | undefined) => void;
}

function Choices({ heading, resetText, shownAtFirst, chosen, choices, onChoose }: ChoicesProps) {
  const [showsAll, setShowAll] = useState(false);
  // Must stay below useState, since React needs the same hooks in every drawing, also when the
  // choices arrive later.
  if (!choices.length) return null;
  // With 7 classes and a limit of 5, five are drawn and "show all" appears because 5 < 7. After
  // the press all 7 are drawn and the button goes; nothing folds the list again while the group
  // stays mounted.
  const shown = showsAll ? choices : choices.slice(0, shownAtFirst);
  return (
    <section className={styles.section}>
      <h3 className={styles.heading}>
        {heading}
        {chosen && (
          <ButtonBase className={styles.link} onClick={() => onChoose(undefined)}>
            {resetText}
          </ButtonBase>
        )}
      </h3>
      <ul>
        {shown.map(({ id, name, icon }) => (
          <li key={id}>
            <ButtonBase
              aria-current={id === chosen || undefined}
              className={joinClasses(styles.choice, id === chosen && styles.chosen)}
              onClick={() => onChoose(id)}
            >
              {icon}
              {name}
            </ButtonBase>
          </li>
        ))}
      </ul>
      {shown.length < choices.length && (
        <ButtonBase className={styles.link} onClick={() => setShowAll(true)}>
          show all
        </ButtonBase>
      )}
    </section>
  );
}

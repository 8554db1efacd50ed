/*
 * Draws the rows by which a journal or blog is narrowed, with the footers, buttons and hints that
 * go with them. A ClassStudentList loads the data and handles the presses, and the components here
 * only read from it. The selected row isn't stored: a press makes the list navigate, the route
 * changes, and the rows work out from the route which of them is current. Row draws every kind of
 * entry, and StudentRow adapts a student's record to it.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useRef, useState, type ReactNode } from "react";
import { HELP_CENTER_URLS } from "../../console/constants/links";
import { FEED_TYPES } from "../../console/constants/states";
import { classDataManager } from "../../console/data/class_data_manager";
import { features } from "../../console/features";
import { NavPanelFooter } from "../../console/navigation/nav_panel_footer";
import { accountStore } from "../../core/account/account_store";
import type { StudentRecord } from "../../core/records/class_info";
import { Avatar } from "../../design/core/avatar";
import { Button } from "../../design/core/button";
import { ButtonBase } from "../../design/core/button_base";
import { DialogActions } from "../../design/core/dialog";
import { IconButton } from "../../design/core/icon_button";
import { ListItemText } from "../../design/core/list";
import here from "../../design/core/here.module.css";
import { joinClasses } from "../../design/core/join_classes";
import { Folder } from "../../design/icons/folder";
import { ImageAssets } from "../../design/pictures/image_assets";
import { ScreenreaderHeader } from "../../design/text/screenreader_header";
import { t } from "../../strings";
import { formatDate } from "../../strings/dates";
import { openEmailInstructions } from "../codes/dialogs";
import { inviteFamilies } from "../families/open_invite_screen";
import { FolderGlyph } from "../folders/folder_glyph";
import { isIntroductionDue, openAddStudentsModal } from "../students/dialogs";
import styles from "./class_nav_content_students.module.css";
import { ClassStudentList } from "./class_student_list";
import { getBlogFooterButtons, getDefaultFooterButtons } from "./footer_buttons";
import { StaffTools } from "./staff_tools";

interface ClassNavContentStudentsProps {
  classId: string;
  feedType?: string;
  /** Otherwise students see only themselves. */
  showClassList: boolean;
  /** What the host leaves out. */
  hideFolders?: boolean;
  hideStudents?: boolean;
  /** In a dialog, where there is no panel: with buttons and reports of its own. */
  isDialog?: boolean;
}

/** The class, its groups and its students: a press narrows the journal. */
export const ClassNavContentStudents = observer(function ClassNavContentStudents({
  classId,
  feedType,
  showClassList,
  hideFolders = false,
  hideStudents = false,
  isDialog = false,
}: ClassNavContentStudentsProps) {
  // The initializer runs once per mount, so the list keeps the classId and feedType it began with.
  // Another class needs a new mount, for example through a key. Outside a dialog the third
  // argument is undefined, which lets the constructor's default screen name apply.
  const [list] = useState(
    () => new ClassStudentList(classId, feedType, isDialog ? "FilterByFolderOrStudentModal" : undefined),
  );
  // Nothing loads before start() is called. The function it returns becomes the effect's cleanup,
  // so unmounting ends the reactions and a load still under way.
  useEffect(() => list.start(), [list]);
  const { studentId, groupId } = list.current;
  const { icon_url, theme } = list.classInfo;
  const rows = useRef<HTMLUListElement>(null);
  // At most one row is meant by this. It is undefined when the route names neither a student nor a
  // group, and that matches the class row, whose choice is undefined too.
  const current = studentId ?? groupId;
  // The filter is null until a first load succeeds, so this turns true once and makes the effect
  // below look for the current row again when the students are there.
  const isLoaded = list.filter !== null;
  // They come after the students, and move these down.
  const groupCount = list.groupsWithMembers.length;
  // Runs after drawing, when the rows are in the document. The current one is found through
  // aria-current, which Row sets on its button, so removing that attribute would also end the
  // scrolling.
  useEffect(() => {
    // Names on posts narrow the journal, too. Browsers know where a row is, but not what lies in one that isn't drawn yet.
    const row = isLoaded && rows.current?.querySelector("[aria-current]")?.closest("li");
    // With "nearest" the list moves by the smallest distance needed, and not at all if the row is
    // in view, so pressing a visible row doesn't make the list jump.
    if (row) row.scrollIntoView({ block: "nearest" });
  }, [isLoaded, groupCount, current]);
  // Gathers what every row needs. Called without an argument it describes the whole class, which
  // is current only while no student or group is chosen.
  const row = (choice?: string) => ({ list, choice, isCurrent: choice === current, hideFolders });
  const { self } = list;
  // Only students have a self. This row is drawn outside the showClassList condition, so a student
  // keeps an entry even where the class list is left out.
  const ownRow = self?.person_id && <StudentRow student={self} {...row(self.person_id)} />;
  // In the panel its footer helps new classes.
  const hasHelp = !isDialog && isIntroductionDue(list.classInfo);
  const blogButtons = list.isBlog ? getBlogFooterButtons(list.classInfo) : [];
  // The hint for small classes gives way to the introduction in the panel. In a dialog hasHelp is
  // false, so there the number of students decides, and "Manage Students" appears only when the
  // hint doesn't, which avoids two buttons for one purpose.
  const isSmall = showClassList && list.canManageStudents && list.isSmallClass && !hasHelp;
  return (
    <>
      {accountStore.isAdmin() && <StaffTools classId={classId} hasSettings={isDialog} />}
      {showClassList && <ScreenreaderHeader text="Student Feed Filter" />}
      <ul ref={rows} className={styles.rows} data-testid={showClassList ? ":show-class-list" : undefined}>
        {showClassList && (
          <Row
            {...row()}
            picture={icon_url}
            ground={theme?.color}
            name={CLASS_ROW_NAMES[feedType ?? ""] ?? "Class Journal"}
            count={list.filter?.item_count}
          />
        )}
        {ownRow}
        {showClassList && (
          <>
            {list.groupsWithMembers.map(({ person_group_id, icon_url: picture, name: group, count }) => (
              <Row
                key={person_group_id}
                {...row(person_group_id)}
                picture={picture}
                isGroup
                name={t("taggedStudentList:groupLabel", { group })}
                count={count}
              />
            ))}
            {!hideStudents &&
              list.students.map((student) => (
                <StudentRow key={student.person_id} student={student} {...row(student.person_id)} />
              ))}
            {isSmall && <SmallClass list={list} classId={classId} isDialog={isDialog} />}
          </>
        )}
      </ul>
      {list.canManageStudents && !isDialog && (
        <>
          <ScreenreaderHeader text="Add People to Class" />
          <NavPanelFooter footerButtons={getDefaultFooterButtons(true)} />
        </>
      )}
      {list.isBlog && (
        <>
          {blogButtons.length > 0 && <ScreenreaderHeader text="View Connected Blogs" />}
          <NavPanelFooter footerButtons={blogButtons} />
        </>
      )}
      {list.canManageStudents && isDialog && showClassList && !isSmall && (
        <DialogActions>
          <Button variant="outlined" color="primary" onClick={() => openAddStudentsModal({ classId })}>
            Manage Students
          </Button>
        </DialogActions>
      )}
    </>
  );
});

/**
 * A feed type without an entry here, or none at all, falls back to "Class Journal". The table is
 * read while drawing, after the module has loaded, so it may stand below the component that uses
 * it.
 */
const CLASS_ROW_NAMES: Partial<Record<string, string>> = {
  [FEED_TYPES.unapproved]: "Unapproved Posts",
  [FEED_TYPES.blog]: "Blog",
};

/**
 * The part that the row helper fills in and that StudentRow hands on unchanged to Row.
 */
interface RowState {
  list: ClassStudentList;
  /** The student or group, none for the whole class. */
  choice?: string;
  isCurrent: boolean;
  hideFolders: boolean;
}

/**
 * Every field is optional because blogs supply only part of a record, and because a student's own
 * row can come from the account before the list has loaded.
 */
type ListedStudent = Partial<StudentRecord> & { count?: number; last_seen_time?: number };

/**
 * Turns a student's record into the properties of Row. Teachers get a folder button on each
 * student, while students get one only on a current row, since hasOwnFolders is false for them.
 * The messages shortcut needs a person_id to know whom to write to.
 */
const StudentRow = observer(function StudentRow({
  student,
  ...state
}: RowState & { student: ListedStudent }) {
  const { classId } = state.list;
  const { person_id, display_name = "", profile_photo_url, count, last_seen_time } = student;
  return (
    <Row
      {...state}
      id={`student-${person_id}`}
      picture={profile_photo_url}
      name={display_name}
      count={count}
      lastSeen={last_seen_time}
      hasOwnFolders={!state.list.isStudent}
      shortcut={
        state.list.hasMessagesShortcuts &&
        person_id && (
          <features.MessagesShortcut
            classId={classId}
            studentId={person_id}
            studentName={display_name}
            onInviteFamily={() => void inviteFamilies(classId)}
            className={styles.quiet}
          />
        )
      }
    />
  );
});

/**
 * What differs between the class, a group and a student. The optional parts are simply not drawn
 * when they are missing.
 */
interface RowProps extends RowState {
  /**
   * Given to students only, as "student-" followed by the person's id.
   */
  id?: string;
  picture?: string;
  /** Behind the picture. */
  ground?: string;
  isGroup?: boolean;
  name: string;
  /**
   * Zero is shown as a count, and only undefined leaves the number out.
   */
  count?: number;
  /** Seconds. */
  lastSeen?: number;
  /** Folders can be chosen before somebody is shown. */
  hasOwnFolders?: boolean;
  /**
   * Drawn beside the main button and not inside it, so a press on it doesn't select the row as
   * well.
   */
  shortcut?: ReactNode;
}

/**
 * Has separate targets for choosing the row and for choosing a folder. On the current row
 * openFolders gets no id and keeps whatever is shown, which may be a group or the whole class. On
 * other rows it gets the row's choice, which is a student's id there, since only StudentRow sets
 * hasOwnFolders.
 */
const Row = observer(function Row(props: RowProps): ReactNode {
  const { list, choice, isCurrent, hideFolders, hasOwnFolders, id, name, count, lastSeen } = props;
  const { picture, ground, isGroup } = props;
  // The route holds one folder, and it belongs to whoever is shown, so other rows must not display
  // its name or glyph.
  const folder = isCurrent ? list.currentFolder : null;
  // The time of the last visit is multiplied by 1000 to get milliseconds: 1700000000 becomes
  // 1700000000000.
  return (
    <li id={id} className={joinClasses(styles.row, isCurrent && here.row)}>
      <ButtonBase
        aria-current={isCurrent || undefined}
        className={styles.choice}
        onClick={() => list.select(choice)}
      >
        <Avatar src={picture} isGroup={isGroup} size={40} imageOnly style={{ background: ground }} />
        <ListItemText
          noWrap
          primary={name + (folder ? ` - ${folder.tag_name}` : "")}
          secondary={
            <>
              {count !== undefined && t("common:itemWithCount", { count })}
              {lastSeen !== undefined && ` | ${formatDate(lastSeen * 1000, "ll")}`}
            </>
          }
        />
      </ButtonBase>
      {props.shortcut}
      {!hideFolders && (isCurrent || hasOwnFolders) && (
        <IconButton
          aria-label={`${t("journalFeed:filterByFolder")}: ${name}`}
          className={joinClasses(!isCurrent && styles.quiet)}
          onClick={() => void list.openFolders(isCurrent ? undefined : choice)}
        >
          {folder ? (
            <FolderGlyph folder={folder} />
          ) : (
            <Folder color={isCurrent ? "var(--primary)" : "var(--textPrimary)"} />
          )}
        </IconButton>
      )}
    </li>
  );
});

interface SmallClassProps {
  list: ClassStudentList;
  classId: string;
  isDialog: boolean;
}

/**
 * Stands as the last entry of the list, so its root must remain an li. It is drawn only while
 * isSmallClass holds, which means for 0, 1 or 2 students, and 1 has a sentence of its own for the
 * singular.
 */
const SmallClass = observer(function SmallClass({ list, classId, isDialog }: SmallClassProps) {
  // The fallback to 0 satisfies the type: isSmallClass is false while the filter is null, so this
  // isn't drawn then.
  const count = list.filter?.students.objects.length ?? 0;
  const isEmailClass = classDataManager.isClassEmailSignIn(classId);
  // Classes that sign in by email are sent to instructions, because their students join in another
  // way than through the dialog for adding them. The button's label and the help link follow the
  // same distinction.
  const open = () => (isEmailClass ? openEmailInstructions({ classId }) : openAddStudentsModal({ classId }));
  return (
    <li className={styles.small}>
      <img src={ImageAssets.Icons.students_in_class} alt="" />
      <p>{count === 1 ? "There is 1 student in your class" : `There are ${count} students in your class`}</p>
      <Button color="primary" onClick={open}>
        {isDialog && isEmailClass ? "Connect Students" : "Add Students"}
      </Button>
      {isDialog && (
        <a
          href={
            isEmailClass ? HELP_CENTER_URLS.addStudentEmailOrGoogle : HELP_CENTER_URLS.addStudentClassCode
          }
          target="_blank"
          rel="noopener noreferrer"
        >
          Show me how
        </a>
      )}
    </li>
  );
});

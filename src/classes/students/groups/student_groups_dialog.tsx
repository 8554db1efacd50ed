/*
 * Draws three pages over one StudentGroups model: the groups with a field for a new one, the
 * editor of a single group, and the choice of its icon. Choosing a group, or adding one, leads to
 * the editor, and from there one goes to the icons and back. Unsaved edits live in the model and
 * not in the components, so they outlast the change of pages. They are sent only with the check
 * button.
 */
import { observer } from "mobx-react-lite";
import { Show } from "../../../console/elements/show";
import { CheckButton } from "../../../console/elements/square_buttons";
import { pagedDialog, type DialogPage } from "../../../console/paged_dialog/paged_dialog";
import { Avatar } from "../../../design/core/avatar";
import { Button } from "../../../design/core/button";
import { ButtonBase } from "../../../design/core/button_base";
import { List, ListItem, ListItemText } from "../../../design/core/list";
import { TextField } from "../../../design/core/text_field";
import type { OpenDialog } from "../../../design/dialogs/open_dialog";
import { Right } from "../../../design/icons/right";
import { StudentTicks } from "../../../console/elements/student_ticks";
import { t } from "../../../strings";
import { IconChoice } from "../../pictures/icon_choice";
import { OneField } from "../one_field";
import { StudentGroups } from "./student_groups";
import styles from "./student_groups_dialog.module.css";

interface PageProps {
  model: StudentGroups;
}

/**
 * A click hands over the whole record and not just its id, since openGroup copies the name, icon
 * and members from it without another request.
 */
const GroupList = observer(function GroupList({ model }: PageProps) {
  return (
    <Show loaded={model.groups} empty={<p>{t("manageStudentGroups:emptyState")}</p>}>
      {(groups) => (
        <List>
          {groups.map((group) => (
            <ListItem key={group.person_group_id} onClick={() => model.openGroup(group)}>
              <Avatar src={group.icon_url} isGroup imageOnly />
              <ListItemText primary={group.name} />
              <Right size={18} />
            </ListItem>
          ))}
        </List>
      )}
    </Show>
  );
});

/**
 * The text is kept in the model, where holdsWork can see it and addGroup can empty it once the
 * group is made.
 */
const AddGroup = observer(function AddGroup({ model }: PageProps) {
  return (
    <OneField
      placeholder={t("manageStudentGroups:newGroupPlaceholder")}
      button={t("manageStudentGroups:addGroup")}
      testIds={{ input: ":input-student-group-name", button: ":add-student-group" }}
      value={model.newName}
      isBusy={model.isBusy}
      onChange={(name) => model.type(name)}
      onSubmit={() => void model.addGroup()}
    />
  );
});

const GroupEditor = observer(function GroupEditor({ model }: PageProps) {
  // The look is there by now, because openGroup sets it before it opens this page. The members are
  // the model's own observable set and not a copy, so the ticks and saveGroup work on the same
  // ids.
  const { look, members, classInfo } = model;
  const { name, icon_url } = look.edited;
  // Shared by the picture and the button. A group without an icon has no picture to click, so the
  // button is what leads to its first icon.
  const openIcons = () => model.open("editGroupIcon");
  return (
    <div className={styles.editor}>
      <div className={styles.icon}>
        {icon_url && (
          <ButtonBase aria-label={t("manageStudentGroups:editIcon")} onClick={openIcons}>
            <Avatar src={icon_url} size={64} imageOnly />
          </ButtonBase>
        )}
        <Button variant="outlined" color="primary" onClick={openIcons}>
          {t("manageStudentGroups:editIcon")}
        </Button>
      </div>
      <TextField
        fullWidth
        autoComplete="off"
        label={t("manageStudentGroups:groupNameLabel")}
        placeholder={t("manageStudentGroups:editGroupPlaceholder")}
        value={name}
        onChange={({ target }) => look.change({ name: target.value })}
      />
      <h3 className={styles.label}>{t("manageStudentGroups:studentPickerLabel")}</h3>
      <StudentTicks classInfo={classInfo} taggedStudents={members} />
    </div>
  );
});

/**
 * The icons are reshaped for IconChoice, which gives back one with an id. The full record is then
 * looked up again, as chooseIcon needs icon_id and icon_url; it is found as long as the id is one
 * of those handed over. The current icon is read from the edits, so a choice that isn't saved yet
 * is marked too.
 */
const GroupIcons = observer(function GroupIcons({ model }: PageProps) {
  return (
    <Show loaded={model.icons}>
      {(icons) => (
        <IconChoice
          label={t("manageStudentGroups:chooseGroupIcon")}
          icons={icons.map((icon) => ({ id: icon.icon_id, name: icon.display_name, url: icon.icon_url }))}
          current={model.look.edited.icon_id}
          onChoose={({ id }) => model.chooseIcon(icons.find(({ icon_id }) => icon_id === id)!)}
        />
      )}
    </Show>
  );
});

/**
 * The titles are functions, so that t runs when a title is needed and not while the module loads.
 */
const PAGES: Record<StudentGroups["page"], DialogPage<StudentGroups>> = {
  groupList: { title: () => t("manageStudentGroups:modalTitle.manage"), Body: GroupList, Footer: AddGroup },
  groupInfo: {
    title: () => t("manageStudentGroups:modalTitle.edit"),
    Body: GroupEditor,
    // Goes through leaveGroup and not straight to the list, so that unsaved edits can still hold
    // the teacher back.
    back: (model) => void model.leaveGroup(),
    EndButton: observer(({ model }: PageProps) => (
      <CheckButton disabled={model.isBusy} onClick={() => void model.saveGroup()} />
    )),
    Footer: observer(({ model }: PageProps) => (
      <Button
        variant="outlined"
        color="error"
        testId=":delete-student-group"
        disabled={model.isBusy}
        onClick={() => void model.deleteGroup()}
      >
        {t("manageStudentGroups:deleteGroup")}
      </Button>
    )),
  },
  editGroupIcon: {
    title: () => t("manageStudentGroups:modalTitle.chooseIcon"),
    Body: GroupIcons,
    // Nothing has to be asked here: the edits remain in the model, and the editor shows them
    // again.
    back: (model) => model.returnTo("groupInfo"),
  },
};

/**
 * The dialog promises no result, hence unknown. Changes reach the rest of the console through the
 * class's data.
 */
export default pagedDialog(
  PAGES,
  ({ dialog, classId }: { dialog: OpenDialog<unknown>; classId: string }) =>
    new StudentGroups(dialog, classId),
);

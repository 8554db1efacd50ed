/*
 * Draws the first page of the class settings as sections of rows, each taking its values from the
 * model's info. Switches and choices save through the model from within the list, while the other
 * rows open a settings page or a separate dialog. Flags, the user's role, the class's organisation
 * and some of the settings themselves decide which rows appear. The sections are observers of
 * their own, so a saved change redraws those that read it.
 */
import { observer } from "mobx-react-lite";
import { AddButton } from "../../console/elements/add_button";
import { ChoiceRow, LinkRow, SettingsSection } from "../../console/elements/settings_rows";
import { ThemeName } from "../../console/elements/theme_picker";
import { badgeCountsService } from "../../console/navigation/badge_counts_service";
import { PageRow } from "../../console/paged_dialog/page_row";
import { accountStore } from "../../core/account/account_store";
import { flagStore } from "../../core/flags/flag_store";
import { CLASS_SETTINGS } from "../../core/records/class_settings";
import { ClassSignInMode } from "../../core/records/enums";
import { trackScreenEvent } from "../../core/tracking/analytics";
import { BlogRows } from "../blogs/settings_pages";
import { openClassCode } from "../codes/dialogs";
import {
  openAddStudents,
  openAddStudentsModal,
  openFamilyInviteScreen,
  openHomeLearningStudentCodesModal,
  openManageFamilies,
  openManageFolders,
  openManageSkillsModal,
  openManageStudentGroupsModal,
  openPendingFamiliesModal,
} from "../dialogs";
import { ClassEnding } from "./class_ending";
import { ColorSwatches } from "./color_swatches";
import { GoogleRows } from "./google_sync";
import { FOLDER_OPTIONS, GRADE_OPTIONS, SCALE_OPTIONS, SIGN_IN_OPTIONS, textOf } from "./options";
import styles from "./settings.module.css";
import type { SettingsModel } from "./settings_model";
import { SettingSwitch } from "./switches";
import { CLASS_TEXTS, type TextPage } from "./texts";

type Props = { model: SettingsModel };

/**
 * Gives the events of this list the same screen name, so callers pass just the event and what is
 * special about it.
 */
const track = (event: string, properties?: Record<string, unknown>) =>
  trackScreenEvent(event, "classSettings", properties);

/** All settings of the class. What takes more than a switch or a choice leads to a page of its own. */
export const MainList = observer(function MainList({ model }: Props) {
  const { info } = model;
  return (
    <>
      <AddPeople model={model} />
      <ClassRows model={model} />
      <StudentRows model={model} />
      <FamilyRows model={model} />
      {!info.hide_web_blog_settings && <BlogRows model={model} />}
      <SettingsSection title="FOLDERS">
        <LinkRow label="Manage folders" onClick={() => openManageFolders({ classId: model.classId })} />
        <PageRow
          model={model}
          label={CLASS_SETTINGS.folder_selection_mode.label}
          page="show_add_to_folder_step"
        >
          {textOf(FOLDER_OPTIONS, info.folder_selection_mode)}
        </PageRow>
      </SettingsSection>
      <ProgressRows model={model} />
      {!info.org_id && flagStore.isOn("messaging-gc-free-class-migration") && (
        <SettingsSection title="OTHER">
          <SettingSwitch model={model} name="migration_to_gc_requested" />
        </SettingsSection>
      )}
      <GoogleRows model={model} />
      <ClassEnding model={model} />
    </>
  );
});

/**
 * Serves both the button at the top and the row in the family section; source tells the two apart
 * in tracking. A class that doesn't say whether it has family access counts as having none, and
 * students go along as they are, even when they are undefined.
 */
function invite({ classId, info }: SettingsModel, source: string): void {
  const { parent_access = false, students } = info;
  track("clickOpenFamilyInviteScreen", { source });
  openFamilyInviteScreen({ class_id: classId, parent_access, students });
}

/**
 * Needs no observer: while drawing it reads nothing from the model, only later in the click
 * handlers. A value of info shown here would need one to stay current.
 */
function AddPeople({ model }: Props) {
  return (
    <div className={styles.addPeople}>
      <AddButton
        aria-label="Add Students"
        testId=":add-students-button"
        onClick={() => void openAddStudents(model.classId)}
      >
        Students
      </AddButton>
      <AddButton
        aria-label="Add Families"
        testId=":add-families-button"
        onClick={() => invite(model, "class settings modal")}
      >
        Families
      </AddButton>
    </div>
  );
}

/**
 * The grade is saved from its row, while name, teachers, theme and icon have pages of their own.
 * The teachers row asks model.teachersPage at each render, so its target follows the user's role
 * and the class's org_id. chooseGrade can be handed over bare because it is an arrow function that
 * keeps its model.
 */
const ClassRows = observer(function ClassRows({ model }: Props) {
  // Any of these may be absent, as info is partial. The grade then falls back to an empty choice,
  // and the icon is drawn without a background colour.
  const { grade_level, theme, icon_url } = model.info;
  return (
    <SettingsSection title="CLASS SETTINGS">
      <TextRow model={model} page="edit_name" />
      <ChoiceRow
        label={CLASS_SETTINGS.grade_level.label}
        value={grade_level ?? ""}
        options={GRADE_OPTIONS}
        onChange={model.chooseGrade}
      />
      <PageRow model={model} label="Manage teachers" page={model.teachersPage} />
      <PageRow model={model} label="Class Theme" page="edit_theme">
        <ThemeName theme={theme} />
      </PageRow>
      <PageRow model={model} label="Class Icon" page="edit_icon">
        <img src={icon_url} alt="" className={styles.icon} style={{ background: theme?.color }} />
      </PageRow>
      <RosterRows model={model} />
    </SettingsSection>
  );
});

/** What one writes on a page of its own. */
const TextRow = observer(function TextRow({
  model,
  page,
  disabled,
}: Props & { page: TextPage; disabled?: boolean }) {
  // The same read fills the field when model.open goes to the page, so row and field start from
  // the same text. An empty text shows as "None", just like a missing one.
  const { label, read } = CLASS_TEXTS[page];
  return (
    <PageRow model={model} page={page} label={label} disabled={disabled}>
      {read(model.info) || "None"}
    </PageRow>
  );
});

/** Whoever has an id comes in by the roster, so only Kivora's staff change them; the school's administrators see them. */
const RosterRows = observer(function RosterRows({ model }: Props) {
  // Staff get both rows and may open them. An administrator of a class whose integration_type is
  // "clever" gets the Clever row alone, and disabled. A teacher who is neither gets no row.
  const isStaff = accountStore.isAdmin();
  const { info, isAdministrator } = model;
  // The const assertion keeps the two names literal, so that the template below yields the page
  // names edit_clever_ids and edit_classlink_ids. With plain strings it would no longer fit
  // TextPage.
  return (["clever", "classlink"] as const)
    .filter((roster) => isStaff || (isAdministrator && info.integration_type === roster))
    .map((roster) => <TextRow key={roster} model={model} page={`edit_${roster}_ids`} disabled={!isStaff} />);
});

/**
 * Two rows depend on how students come in. The class code is left out when they sign in with
 * accounts, and the home learning codes follow model.hasHomeCodes, whatever the sign-in mode. The
 * sign-in row shows the short text of the current mode; its page has the descriptions.
 */
const StudentRows = observer(function StudentRows({ model }: Props) {
  const { classId, info } = model;
  return (
    <SettingsSection title="STUDENTS">
      <PageRow model={model} label={CLASS_SETTINGS.student_sign_in_mode_v2.label} page="edit_sign_in_mode">
        {textOf(SIGN_IN_OPTIONS, info.student_sign_in_mode_v2)}
      </PageRow>
      {info.student_sign_in_mode_v2 !== ClassSignInMode.ACCOUNT_SIGN_IN && (
        <LinkRow label="Class code" onClick={() => openClassCode({ classId })} />
      )}
      <LinkRow label="Manage students" onClick={() => openAddStudentsModal({ classId })} />
      <LinkRow
        label="Manage student groups"
        testId=":manage-student-groups"
        onClick={() => openManageStudentGroupsModal({ classId })}
      />
      {model.hasHomeCodes && (
        <LinkRow
          label="Home Learning Student Codes"
          onClick={() => openHomeLearningStudentCodesModal({ type: "class", classId })}
        />
      )}
      <PageRow model={model} label="Student likes and comments" page="student_likes_and_comments" />
      <SettingSwitch model={model} name="approved_items_visible_to_class" />
      <SettingSwitch model={model} name="auto_approval" />
      <PageRow model={model} label="Item editing" page="student_item_editing_settings" />
      {flagStore.isOn("enable_sample_student") && (
        <SettingSwitch model={model} name="sample_student_enabled" />
      )}
    </SettingsSection>
  );
});

/**
 * The switch for family access is always there, so that access can be turned on again; the rows
 * below it exist only while it is on. Family messaging also needs a class without an org_id. With
 * access on and an org_id set, four rows follow the switch.
 */
const FamilyRows = observer(function FamilyRows({ model }: Props) {
  const { classId, info } = model;
  // Read at each render, also while family access is off, though only the row of pending approvals
  // shows it.
  const { unapprovedParentCount } = badgeCountsService.getClassBadgeCounts(classId);
  return (
    <SettingsSection title="FAMILIES">
      <SettingSwitch model={model} name="parent_access" />
      {info.parent_access && (
        <>
          <LinkRow label="Invite families" onClick={() => invite(model, "class settings modal list")} />
          <LinkRow
            label="Manage families"
            onClick={() => {
              track("clickManageParent");
              openManageFamilies({ classId });
            }}
          />
          <LinkRow
            label="Pending family approvals"
            count={unapprovedParentCount}
            onClick={() => {
              track("clickOpenFamilyApprovals");
              openPendingFamiliesModal(classId);
            }}
          />
          <PageRow
            model={model}
            label="Family likes, comments and sharing"
            page="parent_likes_comments_and_sharing"
            onClick={() => {
              // This handler opens the page itself after tracking the click. The page is therefore
              // named twice, here and in the page property, and both must change together.
              track("clickFamilyLikesCommentsSharing");
              model.open("parent_likes_comments_and_sharing");
            }}
          />
          {!info.org_id && (
            <PageRow
              model={model}
              label="Family messaging"
              page="family_messaging"
              onClick={() => {
                // Opens the page itself as well, so this name and the page property have to agree.
                track("clickFamilyMessaging");
                model.open("family_messaging");
              }}
            />
          )}
        </>
      )}
    </SettingsSection>
  );
});

/**
 * The choice row works with strings and the model with numbers. A stored scale of 4 goes out as
 * "4", and picking "5" comes back through Number as 5, which the model can compare strictly with
 * the stored one. Scale and colours share one flag; managing skills and the summary switch don't
 * depend on it.
 */
const ProgressRows = observer(function ProgressRows({ model }: Props) {
  // A class without colours gives an empty list, so the swatches needn't deal with undefined.
  const { skills_rating_scale, skills_color_scheme_colors = [] } = model.info;
  return (
    <SettingsSection title="PROGRESS">
      <LinkRow label="Manage skills" onClick={() => openManageSkillsModal()} />
      {flagStore.isOn("show-rating-scale-class-setting") && (
        <>
          <ChoiceRow
            label={CLASS_SETTINGS.skills_rating_scale.label}
            value={String(skills_rating_scale ?? "")}
            options={SCALE_OPTIONS}
            onChange={(scale) => void model.chooseRatingScale(Number(scale))}
          />
          <PageRow
            model={model}
            label={CLASS_SETTINGS.skills_color_scheme_id.label}
            page="edit_skills_color_scheme"
          >
            <ColorSwatches colors={skills_color_scheme_colors} />
          </PageRow>
        </>
      )}
      <SettingSwitch model={model} name="summary_skill_enabled" />
    </SettingsSection>
  );
});

/*
 * Maps the name of each settings page to its title, its body and what its back arrow does. The
 * bodies read the model's info and hand choices to the model's methods, which save them, so most
 * pages need no more than a return to the list. Text pages are different: they edit the model's
 * field and save it on the way back. The table is built once when the module loads, so the bodies
 * keep their identity between renders.
 */
import { observer } from "mobx-react-lite";
import type { ReactNode } from "react";
import { SettingsSection, SwitchRow } from "../../console/elements/settings_rows";
import { ThemePicker } from "../../console/elements/theme_picker";
import { type DialogPage, WaitingPage } from "../../console/paged_dialog/paged_dialog";
import { router } from "../../console/router/console_router";
import { CLASS_SETTINGS } from "../../core/records/class_settings";
import { Button } from "../../design/core/button";
import { Form } from "../../design/core/form";
import { TextField } from "../../design/core/text_field";
import { BLOG_PAGES } from "../blogs/settings_pages";
import { openLoginInstructionsModal } from "../codes/dialogs";
import { ClassTeachersList } from "../coteachers/class_teachers_list";
import { Choices } from "./choices";
import { ColorSchemePicker } from "./color_scheme_picker";
import { IconPicker } from "./icon_picker";
import { MainList } from "./main_list";
import { FOLDER_OPTIONS, SIGN_IN_OPTIONS } from "./options";
import type { SettingsPage } from "./page_names";
import type { SettingsModel } from "./settings_model";
import { SettingSwitch } from "./switches";
import { TeachersPage } from "./teachers_page";
import { CLASS_TEXTS, type TextPage } from "./texts";

type Props = { model: SettingsModel };
/**
 * What the paged dialog needs to know of a page, with the model of these settings as the one that
 * bodies and back steps receive.
 */
type Page = DialogPage<SettingsModel>;

/**
 * For pages that save each change as it is made. Nothing is left to send, so going back only drops
 * the field's edit and shows the list.
 */
const back = (model: SettingsModel) => model.backToList();

/**
 * The mark follows info and not the click, so it stays on the old mode when the teacher declines
 * the question that chooseSignInMode asks.
 */
const SignInMode = observer(function SignInMode({ model }: Props) {
  return (
    <Choices
      options={SIGN_IN_OPTIONS}
      current={model.info.student_sign_in_mode_v2}
      onChoose={(mode) => void model.chooseSignInMode(mode)}
    />
  );
});

/**
 * chooseFolderMode is an arrow function on the model and can be passed without a wrapper. It skips
 * a choice that is already stored.
 */
const FolderStep = observer(function FolderStep({ model }: Props) {
  return (
    <Choices
      options={FOLDER_OPTIONS}
      current={model.info.folder_selection_mode}
      onChoose={model.chooseFolderMode}
    />
  );
});

const Theme = observer(function Theme({ model }: Props) {
  return <ThemePicker selected={model.info.theme} onSelect={(theme) => void model.chooseTheme(theme)} />;
});

/**
 * Like the sign-in page, it marks what info holds. The model ignores the scheme that is already in
 * use, so choosing it again sends nothing.
 */
const Colors = observer(function Colors({ model }: Props) {
  return (
    <ColorSchemePicker
      classId={model.classId}
      current={model.info.skills_color_scheme_id}
      onChoose={model.chooseColorScheme}
    />
  );
});

const Icon = observer(function Icon({ model }: Props) {
  // Without an icon_id the address stands in. That matches an uploaded photo, whose id among the
  // picker's choices is its address too.
  const { icon_id, icon_url, theme } = model.info;
  return (
    <IconPicker
      classId={model.classId}
      current={icon_id ?? icon_url}
      themeColor={theme?.color}
      onSaved={model.leaveIcon}
    />
  );
});

const SchoolTeachers = observer(function SchoolTeachers({ model }: Props) {
  // An orgId in the address of the screen comes before the one of the class. With neither, the
  // page has a title but no list.
  const orgId = router.current?.params.orgId ?? model.info.org_id;
  return orgId && <ClassTeachersList orgId={orgId} classId={model.classId} />;
});

/**
 * Turns a setting with named values into a switch. Only "CLASS_TEACHERS" counts as on; "NONE", a
 * missing value or another word shows as off. Switching on writes "CLASS_TEACHERS", switching off
 * writes "NONE".
 */
const FamilyMessaging = observer(function FamilyMessaging({ model }: Props) {
  return (
    <>
      <SwitchRow
        label={CLASS_SETTINGS.families_can_msg_enum.label}
        hint="Families will be able to start private messages to teachers and reply privately to announcements sent by teachers."
        checked={model.info.families_can_msg_enum === "CLASS_TEACHERS"}
        onChange={(isOn) => void model.save({ families_can_msg_enum: isOn ? "CLASS_TEACHERS" : "NONE" })}
      />
      <p>
        Families can always reply to any 1:1/group conversations started by teachers, regardless of this
        setting.
      </p>
    </>
  );
});

/** A page that is one field. Its arrow and Enter save. */
function textPage(page: TextPage): Page {
  // Called once for each text page while the module loads, never during a render. A body made anew
  // at each render would be a new component to React, which would mount the field again and lose
  // focus and cursor. The body reads the field from the model at each render, because open puts a
  // new record there for each visit.
  const { label, title, placeholder, longest, undo } = CLASS_TEXTS[page];
  return {
    title,
    Body: observer(function TextBody({ model: { field, saveText } }: Props) {
      return (
        <Form onSubmit={saveText}>
          <TextField
            fullWidth
            autoFocus
            aria-label={placeholder ?? label}
            placeholder={placeholder}
            maxLength={longest}
            value={field.edited.text}
            onChange={({ target }) => field.change({ text: target.value })}
          />
          {undo && field.holdsWork && <Button onClick={field.undo}>{undo}</Button>}
        </Form>
      );
    }),
    // Going back saves, unlike on the other pages here. saveText returns to the list by itself, so
    // nothing else may follow.
    back: (model) => void model.saveText(),
  };
}

/**
 * Built from the keys of CLASS_TEXTS, so a text added there gets its page without an entry below.
 * Object.fromEntries forgets which keys it had, hence the cast.
 */
const TEXT_PAGES = Object.fromEntries(
  (Object.keys(CLASS_TEXTS) as TextPage[]).map((page) => [page, textPage(page)]),
) as Record<TextPage, Page>;

/** A page of switches, under a heading each where it has several things. */
function switches(draw: (model: SettingsModel) => ReactNode): Page["Body"] {
  // Runs draw inside an observer, so what it reads from the model is tracked. That is how the
  // switch for approving comments appears once comments are turned on, without the page being
  // opened again.
  return observer(function Switches({ model }: Props) {
    return draw(model);
  });
}

/** Every page of the settings: what it is called, shows, and leads back to. */
export const SETTINGS_PAGES: Record<SettingsPage, Page> = {
  loading_class: { title: "Class Settings", Body: WaitingPage },
  class_info: { title: "Class Settings", Body: MainList },
  ...TEXT_PAGES,
  edit_sign_in_mode: {
    title: "Student Sign In Mode",
    Body: SignInMode,
    // Two ways lead here. From the list, startPage is something else and back returns to the list.
    // When the settings were opened at this very page there is no list to return to, so the dialog
    // closes first and the sign-in instructions open after it.
    back(model) {
      if (model.startPage !== "edit_sign_in_mode") return model.backToList();
      // They came from the instructions, which say something else now.
      model.dialog.dismiss();
      openLoginInstructionsModal(model.classId);
    },
  },
  edit_theme: { title: "Class Theme", Body: Theme, back },
  edit_skills_color_scheme: { title: "Activities and Skills Color Scheme", Body: Colors, back },
  edit_icon: { title: "Class Icon", Body: Icon, back },
  show_add_to_folder_step: { title: "Show Add to Folder Step", Body: FolderStep, back },
  student_likes_and_comments: {
    title: "Student Likes & Comments",
    Body: switches((model) => (
      <>
        <SettingsSection title="Student Likes">
          <SettingSwitch model={model} name="student_likes_enabled" />
        </SettingsSection>
        <SettingsSection title="Student Comments">
          <SettingSwitch model={model} name="student_comments_enabled" />
          {model.info.student_comments_enabled && (
            <SettingSwitch model={model} name="student_comments_require_approval" />
          )}
        </SettingsSection>
      </>
    )),
    back,
  },
  student_item_editing_settings: {
    title: "Item Editing",
    Body: switches((model) => (
      <>
        <SettingSwitch model={model} name="student_editing_enabled" />
        <SettingSwitch model={model} name="student_editing_people_enabled" />
      </>
    )),
    back,
  },
  parent_likes_comments_and_sharing: {
    title: "Family Likes, Comments & Sharing",
    Body: switches((model) => (
      <>
        <SettingsSection title="Family Sharing">
          <SettingSwitch model={model} name="parent_item_sharing_enabled" />
        </SettingsSection>
        <SettingsSection title="Family Likes">
          <SettingSwitch model={model} name="likes_enabled" />
        </SettingsSection>
        <SettingsSection title="Family Comments">
          <SettingSwitch model={model} name="comments_enabled" />
          {model.info.comments_enabled && <SettingSwitch model={model} name="comments_require_approval" />}
        </SettingsSection>
      </>
    )),
    back,
  },
  family_messaging: { title: "Family Messaging", Body: FamilyMessaging, back },
  manage_teachers_as_teacher: { title: "Manage Teachers", Body: TeachersPage, back },
  manage_teachers_as_admin: { title: "Manage Teachers", Body: SchoolTeachers, back },
  ...BLOG_PAGES,
};

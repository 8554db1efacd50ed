/*
 * Builds the account settings dialog from a table that gives each page its title, its body and,
 * where there is one, its way back. Opening the dialog makes one controller from the inputs, and
 * the pages receive it as their model, so they share its state instead of passing values to one
 * another. Every body goes through the same wrapper, which waits for the account to load and hides
 * the step while the controller is busy.
 */
import { observer } from "mobx-react-lite";
import { Suspense, type ComponentType } from "react";
import { features } from "../../console/features";
import { pagedDialog, Waiting, type DialogPage } from "../../console/paged_dialog/paged_dialog";
import { lazyComponent } from "../../core/utils/load_on_demand";
import { Button } from "../../design/core/button";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { t } from "../../strings";
import {
  AccountSettingsController,
  type AccountSettingsInputs,
  type SettingsPage,
} from "./account_settings_controller";
import { MainMenu } from "./main_menu";

type Page = DialogPage<AccountSettingsController>;
/**
 * A step takes the controller as `settings`, while the paged dialog hands it over as `model`;
 * bodyOf translates between the two.
 */
type Step = ComponentType<{ settings: AccountSettingsController }>;

/** What stands on the page isn't to be changed while it is on its way to the service. */
const bodyOf = (Step: Step) =>
  observer(function SettingsBody({ model }: { model: AccountSettingsController }) {
    // The step isn't mounted until loading has ended, so its own state can start from the fetched
    // account.
    if (model.isLoading) return <Waiting />;
    // Hidden, not unmounted: what was typed into the step's own state is still there if the
    // service refuses it.
    return (
      <div hidden={model.isBusy}>
        <Suspense fallback={<Waiting />}>
          <Step settings={model} />
        </Suspense>
      </div>
    );
  });

/**
 * Back leads to the main menu unless `before` names another page, as the two-factor setup does to
 * return to the page it was opened from.
 */
const step = (title: Page["title"], Step: Step, before: SettingsPage = "mainMenu"): Page => ({
  title,
  Body: bodyOf(Step),
  back: (settings) => settings.returnTo(before),
});

const lateStep = (title: Page["title"], load: () => Promise<{ default: Step }>): Page =>
  step(title, lazyComponent(load));

/** Those about classes belong to other features, which may connect after this script has come. */
const ofClasses = (name: keyof typeof features.accountSteps): Step =>
  function ClassStep({ settings }) {
    // Looked up at each drawing. A lookup outside ClassStep would run while the table is built and
    // keep undefined for a feature that connects later.
    const Step = features.accountSteps[name];
    return <Step settings={settings} />;
  };

const ProfilePhoto = lazyComponent(() => import("./profile_photo"));
/**
 * Three pages show this component, each in its own wrapper from bodyOf, so state that must outlast
 * a change of page belongs in the controller.
 */
const TwoFactorSetUp = lazyComponent(() => import("../two_factor/two_factor_set_up"));
const twoFactorTitle = () => t("multiFactorAuth:multiFactorAuth");

const PAGES: Record<SettingsPage, Page> = {
  mainMenu: {
    title: ({ isOwn, cameFrom, personName }) =>
      isOwn || cameFrom ? t("accountSettingsMenu:account") : `${personName}'s Account Settings`,
    Body: bodyOf(MainMenu),
  },
  profileCameraUpload: step("Take Profile Photo", ProfilePhoto),
  profileFileUpload: step("Upload Profile Photo", ProfilePhoto),
  edit_theme: lateStep("Edit Theme", () => import("./edit_theme")),
  updatePassword: lateStep("Update Password", () => import("./update_password")),
  twoFactorAuthentication: step(twoFactorTitle, TwoFactorSetUp),
  "twoFactorAuthentication:setup": step(twoFactorTitle, TwoFactorSetUp, "twoFactorAuthentication"),
  "twoFactorAuthentication:success": step(twoFactorTitle, TwoFactorSetUp),
  updateSchoolDirectory: lateStep("School Directory", () => import("./school_directory")),
  removeChildren: lateStep("Manage Connected Students", () => import("./remove_children")),
  downloadJournalArchives: lateStep("Download Journal Archive", () => import("./journal_archives")),
  archivedClasses: step("Archived Classes", ofClasses("archivedClasses")),
  currentClasses: {
    ...step(({ personName }) => `${personName}'s Current Classes`, ofClasses("currentClasses")),
    // The controller's open() notes the current page before it moves on, which is how addClasses
    // knows its way back.
    Footer: ({ model }) => (
      <Button variant="contained" onClick={() => model.open("addClasses")}>
        {t("accountSettings:assignToClasses")}
      </Button>
    ),
  },
  addClasses: {
    ...step(({ personName }) => `Add ${personName} to Classes`, ofClasses("addClasses")),
    // Must come after the spread, or the way back from step() would win. From currentClasses it
    // leads there again, from the menu to the menu.
    back: (settings) => settings.returnTo(settings.beforeAddClasses),
  },
  removeTeacherWarning: lateStep(
    ({ personName }) => `Remove ${personName} from School`,
    () => import("./remove_teacher_warning"),
  ),
  teacherRemoved: {
    // Written without step(), which would add a way back to the menu.
    title: ({ personName }) => `${personName} Successfully Removed`,
    Body: bodyOf(ofClasses("teacherRemoved")),
  },
  accountActivityDetails: lateStep(
    () => t("accountSettings:profileOptions.accountActivityDetails"),
    () => import("../sessions/account_activity_details"),
  ),
  updateEmail: lateStep("Update Email", () => import("./update_email")),
  officeHours: lateStep(
    () => t("teacherOfficeHours:officeHoursTitle"),
    () => import("../office_hours/office_hours_step"),
  ),
};

interface AccountSettingsModalProps {
  dialog: OpenDialog<boolean>;
  inputs: AccountSettingsInputs;
}

export default pagedDialog(
  PAGES,
  ({ dialog, inputs }: AccountSettingsModalProps) => new AccountSettingsController(inputs, dialog),
);

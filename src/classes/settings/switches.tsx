/*
 * Draws the row of one class setting and carries a click on it through to the model. The shown
 * position is turned back into the stored value, reported to analytics, put to the setting's own
 * question if it has one, saved, and followed by onSaved. PARTICULARS is looked up by setting name
 * both when drawing and when changing, so a plain setting needs no entry there. A class without a
 * blog leaves this path for createBlog.
 */
import { observer } from "mobx-react-lite";
import { classDataManager } from "../../console/data/class_data_manager";
import { SwitchRow } from "../../console/elements/settings_rows";
import { navService } from "../../console/navigation/nav_service";
import type { ClassInfo } from "../../core/records/class_info";
import { CLASS_SETTINGS, type ClassSwitch } from "../../core/records/class_settings";
import { trackScreenEvent } from "../../core/tracking/analytics";
import { isBlogOnShow } from "../blogs/blog_on_show";
import { openCreateBlogModal } from "../dialogs";
import { askAboutFamilyAccess, askAboutVisibleWork } from "./questions";
import type { SettingsModel } from "./settings_model";

interface Particulars {
  /** The words say the opposite of the setting's name. */
  isReversed?: boolean;
  /** Sent beside it. */
  alias?: string;
  /** What others notice at once isn't changed by a slip of the finger. */
  mayChange?: (isOn: boolean, info: Partial<ClassInfo>) => Promise<boolean>;
  /**
   * Runs after a save that succeeded, and gets the stored value rather than the position shown.
   */
  onSaved?: (isOn: boolean) => void;
}

/** What switches need besides their words. Most need nothing. */
const PARTICULARS: Partial<Record<ClassSwitch, Particulars>> = {
  approved_items_visible_to_class: { mayChange: askAboutVisibleWork },
  auto_approval: { isReversed: true, alias: "enable_auto_approval" },
  parent_access: {
    mayChange: askAboutFamilyAccess,
    onSaved: (isOn) => trackScreenEvent(isOn ? "enableFamilyAccess" : "disableFamilyAccess", "classSettings"),
  },
  blog_enabled: { onSaved: () => isBlogOnShow() && navService.refresh() },
};

/** The switch of one setting, with all that belongs to changing it. */
export const SettingSwitch = observer(function SettingSwitch({
  model,
  name,
}: {
  model: SettingsModel;
  name: ClassSwitch;
}) {
  const { label, hint }: { label: string; hint?: string } = CLASS_SETTINGS[name];
  // With auto_approval stored as true, true !== true leaves the row unchecked; switching it on
  // then passes true !== true, so false is stored. A missing value counts as false.
  const { isReversed = false } = PARTICULARS[name] ?? {};
  return (
    <SwitchRow
      label={label}
      hint={hint}
      checked={Boolean(model.info[name]) !== isReversed}
      onChange={(isOn) => void change(model, name, isOn !== isReversed)}
    />
  );
});

async function change(model: SettingsModel, name: ClassSwitch, isOn: boolean): Promise<void> {
  const { alias, mayChange, onSaved } = PARTICULARS[name] ?? {};
  const { info } = model;
  // Sent before the question and the save, so changes that are then declined are counted too.
  trackScreenEvent("toggleClassSetting", "classSettings", { settingName: name, enabled: isOn });
  if (name === "blog_enabled" && !info.blog_id) {
    await createBlog(model);
    return;
  }
  if (mayChange && !(await mayChange(isOn, info))) return;
  const value = isOn ? "1" : "0";
  // For auto_approval set to false, the second object is auto_approval "0" and
  // enable_auto_approval "0". Without an alias the spread adds nothing.
  const saved = await model.save({ [name]: isOn }, { [name]: value, ...(alias && { [alias]: value }) });
  if (saved) onSaved?.(isOn);
}

/** Without a blog there is nothing to switch on. */
async function createBlog({ classId, dialog }: SettingsModel): Promise<void> {
  const blogId = await openCreateBlogModal(classId).result;
  if (!blogId) return;
  classDataManager.updateClassInfo(classId, { blog_enabled: true });
  dialog.dismiss();
  navService.goToPath(`/blog/${encodeURIComponent(classId)}/${encodeURIComponent(blogId)}`, true);
}

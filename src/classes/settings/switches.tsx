import { observer } from "mobx-react-lite";
import { classDataManager } from "../../console/data/class_data_manager";
import { SwitchRow } from "../../console/elements/settings_rows";
import { navService } from "../../console/navigation/nav_service";
import type { ClassSettings as Values } from "../../core/records/class_settings";
import type { ClassInfo } from "../../core/records/class_info";
import { trackScreenEvent } from "../../core/tracking/analytics";
import { isBlogOnShow } from "../blogs/blog_on_show";
import { openCreateBlogModal } from "../dialogs";
import type { ClassSettings } from "./class_settings";
import { askAboutFamilyAccess, askAboutVisibleWork } from "./questions";

type SwitchKey = { [Key in keyof Values]: Values[Key] extends boolean ? Key : never }[keyof Values];

interface Setting {
  text: string;
  hint?: string;
  /** The words say the opposite of the setting's name. */
  isReversed?: boolean;
  /** Sent beside it. */
  alias?: string;
  /** What others notice at once isn't changed by a slip of the finger. */
  mayChange?: (isOn: boolean, info: Partial<ClassInfo>) => Promise<boolean>;
  onSaved?: (isOn: boolean) => void;
}

const SWITCHES = {
  approved_items_visible_to_class: {
    text: "Students can see each other's work",
    mayChange: askAboutVisibleWork,
  },
  auto_approval: {
    text: "New items require approval",
    isReversed: true,
    alias: "enable_auto_approval",
  },
  sample_student_enabled: { text: "Enable sample student" },
  parent_access: {
    text: "Enable family access",
    mayChange: askAboutFamilyAccess,
    onSaved: (isOn) => trackScreenEvent(isOn ? "enableFamilyAccess" : "disableFamilyAccess", "classSettings"),
  },
  blog_enabled: {
    text: "Enable blog",
    onSaved: () => isBlogOnShow() && navService.refresh(),
  },
  can_student_blog: { text: "Students can post to blog" },
  student_likes_enabled: { text: "Enable student likes" },
  student_comments_enabled: { text: "Enable student comments" },
  student_comments_require_approval: { text: "New comments require approval" },
  student_editing_enabled: {
    text: "Enable item editing",
    hint: "Students will be able to edit posts they're tagged in. Students can always edit their Drafts, regardless of this setting.",
  },
  student_editing_people_enabled: {
    text: "Allow students to edit who is tagged in posts",
    hint: "Students will be able to edit who is tagged in posts they're tagged in, including adding or removing other students.",
  },
  parent_item_sharing_enabled: { text: "Enable family sharing" },
  likes_enabled: { text: "Enable family likes" },
  comments_enabled: { text: "Enable family comments" },
  comments_require_approval: { text: "New comments require approval" },
  summary_skill_enabled: { text: "Enable Rating Skill" },
  migration_to_gc_requested: { text: "Turn on Messaging GC" },
} satisfies Partial<Record<SwitchKey, Setting>>;

/** The switch of one setting, with all that belongs to changing it. */
export const SettingSwitch = observer(function SettingSwitch({
  model,
  name,
}: {
  model: ClassSettings;
  name: keyof typeof SWITCHES;
}) {
  const { text, hint, isReversed = false }: Setting = SWITCHES[name];
  return (
    <SwitchRow
      label={text}
      hint={hint}
      checked={Boolean(model.info[name]) !== isReversed}
      onChange={(isOn) => void change(model, name, isOn !== isReversed)}
    />
  );
});

async function change(model: ClassSettings, name: keyof typeof SWITCHES, isOn: boolean): Promise<void> {
  const { alias, mayChange, onSaved }: Setting = SWITCHES[name];
  const { info } = model;
  trackScreenEvent("toggleClassSetting", "classSettings", { settingName: name, enabled: isOn });
  if (name === "blog_enabled" && !info.blog_id) {
    await createBlog(model);
    return;
  }
  if (mayChange && !(await mayChange(isOn, info))) return;
  const value = isOn ? "1" : "0";
  const saved = await model.save({ [name]: isOn }, { [name]: value, ...(alias && { [alias]: value }) });
  if (saved) onSaved?.(isOn);
}

/** Without a blog there is nothing to switch on. */
async function createBlog({ classId, dialog }: ClassSettings): Promise<void> {
  const blogId = await openCreateBlogModal(classId).result;
  if (!blogId) return;
  classDataManager.updateClassInfo(classId, { blog_enabled: true });
  dialog.dismiss();
  navService.goToPath(`/blog/${encodeURIComponent(classId)}/${encodeURIComponent(blogId)}`, true);
}

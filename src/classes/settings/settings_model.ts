/*
 * Runs the settings dialog of one class: which page is on show, what its text field holds and how
 * each choice is saved. Pages read info, which lays the instant settings over the shared class
 * record, and their changes come back through save. Texts take another path: open fills the field,
 * the page edits it, and saveText sends it and returns to the list. Some choices ask first or
 * refresh the dashboard afterwards. Methods that pages pass on as bare callbacks are arrow
 * functions, so they keep their model.
 */
import { computed, observableRef, reaction } from "mobx";
import { classDataManager } from "../../console/data/class_data_manager";
import { InstantSettings } from "../../console/data/instant_settings";
import { navService } from "../../console/navigation/nav_service";
import { PagedModel } from "../../console/paged_dialog/paged_model";
import { router } from "../../console/router/console_router";
import { watchPlace } from "../../console/router/watch_place";
import { accountStore } from "../../core/account/account_store";
import { isMobileWebviewApp } from "../../core/environment/environment";
import { flagStore } from "../../core/flags/flag_store";
import type { SkillsColorScheme } from "../../core/records/classes";
import { ClassSignInMode } from "../../core/records/enums";
import type { ClassInfo, ThemeRecord } from "../../core/records/class_info";
import { EditedRecord } from "../../core/store/edited_record";
import { ask } from "../../design/dialogs/ask";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { BlogSettings } from "../blogs/blog_settings";
import { ConnectedBlogs, type ScannedBlog } from "../blogs/connected_blogs";
import { refreshDashboard } from "../refresh_dashboard";
import { saveOrLeave } from "../save_or_leave";
import { refreshScreenAfter } from "../screen_refresh";
import { GIVE_ADDRESSES, lacksAddresses } from "../students/add_students";
import type { SettingsPage } from "./page_names";
import { askAboutRatingScale } from "./questions";
import { CLASS_TEXTS, type TextPage } from "./texts";

/** The settings of one class. What is saved changes the record that all screens share, so these follow. */
export class SettingsModel extends PagedModel<SettingsPage> {
  /** What stands in the field of the page on show. */
  @observableRef accessor field = new EditedRecord({ text: "" });
  /**
   * info reads through this and save writes through it, so both must use the same instance.
   */
  readonly #settings = new InstantSettings<ClassInfo>();

  readonly blog: BlogSettings;
  readonly connectedBlogs: ConnectedBlogs;

  constructor(
    dialog: OpenDialog<unknown>,
    readonly classId: string,
    /** The page at which the settings were opened; without one they begin with the list. */
    readonly startPage?: SettingsPage | "invite_coteacher",
    scannedBlog?: ScannedBlog,
  ) {
    // The list and the invitation of a colleague begin on the waiting page, as they need the class
    // freshly loaded. Other start pages show at once.
    super(dialog, !startPage || startPage === "invite_coteacher" ? "loading_class" : startPage);
    refreshScreenAfter(dialog);
    this.blog = new BlogSettings(this, classId);
    this.connectedBlogs = new ConnectedBlogs(this, classId, scannedBlog);
  }

  /**
   * Blog pages are opened through their own models. The reaction doesn't run for the path at hand,
   * only when it changes, and then takes the dialog away. Its disposer is returned, so that
   * whoever calls start can end it.
   */
  override start() {
    // Without a start page this passes undefined, and the default of reload leads to "class_info".
    // For "invite_coteacher" it passes a function, because the right teachers page isn't known
    // before the class is loaded.
    if (this.page === "loading_class") void this.reload(this.startPage && (() => this.teachersPage));
    else classDataManager.bring(this.classId);
    if (this.startPage === "blog_appearance") void this.blog.open("blog_appearance");
    else if (this.startPage === "connected_blogs") this.connectedBlogs.openList();
    // They belong to the screen below.
    return reaction(
      () => router.location.path,
      () => this.dialog.takeAway(),
    );
  }

  /**
   * Partial, so readers must cope with absent fields. Being computed, it is worked out again only
   * when something it read has changed, as long as an observer uses it.
   */
  @computed get info(): Partial<ClassInfo> {
    return this.#settings.over(classDataManager.get(this.classId));
  }

  /** Of the school or of Kivora. */
  get isAdministrator(): boolean {
    return accountStore.currentRole === "org_admin" || accountStore.isAdmin();
  }

  get hasHomeCodes(): boolean {
    return !isMobileWebviewApp() && flagStore.isOn("student-home-login-code-generation");
  }

  /** A colleague may have changed something since the class was loaded. */
  reload = (getPage = (): SettingsPage => "class_info"): Promise<void> =>
    this.openAfter("loading_class", async () => {
      await classDataManager.load(this.classId, { fresh: true });
      // Asked after the load and not before: teachersPage looks at org_id, which an older record
      // might lack.
      return getPage();
    });

  /** Administrators add the school's teachers; all others invite each other. */
  get teachersPage(): SettingsPage {
    // Both conditions count. An org_admin in a class without org_id still gets the teacher's page,
    // since there is no school whose teachers could be listed.
    return this.isAdministrator && this.info.org_id
      ? "manage_teachers_as_admin"
      : "manage_teachers_as_teacher";
  }

  /**
   * The blog's appearance keeps its edits in a record of its own. Elsewhere the field decides, and
   * on pages without a text it stays unchanged and so holds nothing.
   */
  override get holdsWork(): boolean {
    return this.page === "blog_appearance" ? this.blog.appearance.holdsWork : this.field.holdsWork;
  }

  override leave(): void {
    // Wrapped so that it can be handed on and called later; super.leave passed by itself would
    // lose its this.
    const end = () => super.leave();
    // The appearance of the blog is saved on the way out, and saveAndLeave gets the leaving itself
    // as a callback. While something is already running, no second save starts and the dialog just
    // leaves.
    if (this.page === "blog_appearance" && !this.isBusy) void this.blog.saveAndLeave(end);
    else end();
  }

  /**
   * The edit is dropped first, so the field no longer holds work once the list is on show. After a
   * successful save this loses nothing, as the text has already been sent.
   */
  backToList = (): void => {
    this.field.undo();
    this.returnTo("class_info");
  };

  /** Answers the class as it is then. `params` say the same in other words. */
  async save(
    changes: Partial<ClassInfo>,
    params: Record<string, unknown> = changes,
  ): Promise<ClassInfo | undefined> {
    // For a theme, changes holds the whole record, which the screens draw, while params holds only
    // its theme_id for the server. Callers take an undefined answer as not saved and stop there.
    return this.#settings.set(changes, () => classDataManager.edit(this.classId, params));
  }

  /* Texts */

  override open(page: SettingsPage): void {
    // Reads the text as it is now, so a page opened a second time starts from what was saved in
    // between. Pages outside CLASS_TEXTS get an empty text. The new record has to be in place
    // before super.open shows the page, or its body would first draw the previous page's text.
    const text = page in CLASS_TEXTS ? CLASS_TEXTS[page as TextPage].read(this.info) : "";
    this.field = new EditedRecord({ text: text ?? "" });
    super.open(page);
  }

  saveText = async (): Promise<void> => {
    // Taken before the wait, so that what is sent belongs to the page on which saving began.
    const { classId, field, page } = this;
    const { save } = CLASS_TEXTS[page as TextPage];
    // Turns whatever save resolves to into true, so that an empty answer isn't mistaken for a
    // failure in the test below. The stored text goes along beside the edited one.
    const send = () => save(classId, field.edited.text, field.stored.text).then(() => true);
    // An unchanged field skips the request. A changed one returns to the list only if the answer
    // is truthy; otherwise the method ends here, and saveOrLeave has backToList as a way out.
    if (field.holdsWork && !(await this.once(() => saveOrLeave(send(), this.backToList)))) return;
    this.backToList();
  };

  /* Grade and looks */

  chooseGrade = (grade_level: string): void => void this.save({ grade_level });

  chooseTheme = async (theme: ThemeRecord): Promise<void> => {
    if (!(await this.save({ theme }, { theme_id: theme.theme_id }))) return;
    // The teacher may have moved to another page while the theme was being saved, and shouldn't be
    // pulled back from there.
    if (this.page === "edit_theme") this.backToList();
    void refreshDashboard();
  };

  /** Once the picker has saved it. */
  leaveIcon = (): void => {
    this.backToList();
    void refreshDashboard();
  };

  /* Students */

  chooseSignInMode = async (mode: string): Promise<void> => {
    const { student_sign_in_mode_v2: current, students } = this.info;
    if (mode === current) return;
    // The new mode differs from the current one, so leaving account sign-in means going to one of
    // the class code modes. That calls for another title and another first paragraph.
    const getsCodes = current === ClassSignInMode.ACCOUNT_SIGN_IN;
    // Parts that don't apply are false and get filtered out. Going from accounts to shared devices
    // leaves two paragraphs, one on the codes and one on drafts. Going from shared devices to
    // accounts leaves the sign-out warning, plus the advice on addresses if lacksAddresses finds
    // some missing.
    const words = [
      getsCodes
        ? "Students will now sign into your class by scanning a QR code or typing a text code. Get your student sign in poster by clicking the wrench icon > Class code"
        : "When you change student sign-in mode, students will immediately be signed out of Kivora and will need to sign back in. If you're using home learning codes, you do not need to change this setting at all; students can sign in with home learning codes no matter what sign-in mode your class is set to.",
      // In both other modes each student has their own.
      mode === ClassSignInMode.CLASS_CODE_SHARED_DEVICE &&
        "Drafts aren't visible on shared devices. You still see those of your students, but they can't go on with them there.",
      mode === ClassSignInMode.ACCOUNT_SIGN_IN &&
        lacksAddresses(students?.objects) &&
        `Before your students sign in again, press their names under "Manage Students". ${GIVE_ADDRESSES}`,
    ];
    const isSure = await ask({
      title: getsCodes ? "Warning" : "Changing Sign-In Mode Will Sign Out Students",
      message: words.filter(Boolean).join("\n\n"),
      ok: "Confirm Change",
      tone: "NEUTRAL",
    });
    if (!isSure) return;
    // Begun before the waits for saving and for the dashboard. The navigation is refreshed at the
    // end only if the answer is still yes.
    const isHere = watchPlace();
    // The record has the mode under two names and both must change together, or rows that read the
    // v2 one would show the old mode. The server gets just student_sign_in_mode.
    const modes = { student_sign_in_mode_v2: mode, student_sign_in_mode: mode };
    if (!(await this.save(modes, { student_sign_in_mode: mode }))) return;
    await refreshDashboard();
    if (isHere()) navService.refresh();
  };

  /**
   * Choosing the mode already in use sends nothing.
   */
  chooseFolderMode = (folder_selection_mode: string): void => {
    if (folder_selection_mode !== this.info.folder_selection_mode) void this.save({ folder_selection_mode });
  };

  /* Progress */

  chooseRatingScale = async (scale: number): Promise<void> => {
    const { skills_rating_scale: current } = this.info;
    // Comparing comes first, so nobody is asked about changing from 5 stars to 5. Declining leaves
    // the stored scale, and with it the row, as it was.
    if (scale === current || !(await askAboutRatingScale(current!, scale))) return;
    await this.save({ skills_rating_scale: scale });
  };

  /**
   * The colours are changed along with the id, so the swatches in the list fit the new scheme. The
   * server is told the id only.
   */
  chooseColorScheme = ({ scheme_id, color_list }: SkillsColorScheme): void => {
    if (scheme_id === this.info.skills_color_scheme_id) return;
    void this.save(
      { skills_color_scheme_id: scheme_id, skills_color_scheme_colors: color_list },
      { skills_color_scheme_id: scheme_id },
    );
  };
}

/*
 * Holds the state and the actions of a class's settings: the page on show, the text typed there
 * and the changes on their way to the service. The record itself lies with `classDataManager`, and
 * `info` reads it from there. Most choices go through `save`, which changes the record first and
 * sends afterwards; the name waits for the reply instead. `start` has to run when the dialog
 * appears, since it loads the class and begins to watch the address.
 */
import { computed, observable, reaction, runInAction } from "mobx";
import { tellError } from "../../console/alerts/or_tell";
import { classDataManager } from "../../console/data/class_data_manager";
import { navService } from "../../console/navigation/nav_service";
import { PagedModel } from "../../console/paged_dialog/paged_model";
import { router } from "../../console/router/console_router";
import { watchPlace } from "../../console/router/watch_place";
import { accountStore } from "../../core/account/account_store";
import { InTurn } from "../../core/api/in_turn";
import { insist } from "../../core/api/insist";
import { post } from "../../core/api/request";
import { isMobileWebviewApp } from "../../core/environment/environment";
import { flagStore } from "../../core/flags/flag_store";
import type { SkillsColorScheme } from "../../core/records/classes";
import { ClassSignInMode } from "../../core/records/enums";
import type { ClassInfo, ThemeRecord } from "../../core/records/school";
import { NamedChanges } from "../../core/utils/named_changes";
import { ask } from "../../design/dialogs/ask";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { BlogSettings } from "../blogs/blog_settings";
import { ConnectedBlogs, type ScannedBlog } from "../blogs/connected_blogs";
import { refreshDashboard } from "../refresh_dashboard";
import { saveOrLeave } from "../save_or_leave";
import { refreshScreenAfter } from "../screen_refresh";
import type { SettingsPage } from "./page_names";
import { askAboutRatingScale } from "./questions";

/** The settings of one class. They work on the record that all screens share, so these follow at once. */
export class ClassSettings extends PagedModel<SettingsPage> {
  /** What stands in the field of the page on show. */
  @observable accessor typed = "";
  /** What the service holds of the settings that are on their way to it. */
  #saved: Partial<ClassInfo> = {};
  /**
   * Its count tells `save` whether other requests are still waiting.
   */
  readonly #requests = new InTurn();
  #changes = new NamedChanges();

  readonly blog: BlogSettings;
  readonly connectedBlogs: ConnectedBlogs;

  constructor(
    dialog: OpenDialog<unknown>,
    readonly classId: string,
    /** The page at which the settings were opened; without one they begin with the list. */
    readonly startPage?: SettingsPage | "invite_coteacher",
    scannedBlog?: ScannedBlog,
  ) {
    // Without a page, and for "invite_coteacher", the dialog begins at "loading_class", which
    // `start` takes as the sign to load the class afresh. Another page shows straight away.
    super(dialog, !startPage || startPage === "invite_coteacher" ? "loading_class" : startPage);
    refreshScreenAfter(dialog);
    this.blog = new BlogSettings(this, classId);
    this.connectedBlogs = new ConnectedBlogs(this, classId, scannedBlog);
  }

  override start() {
    // "invite_coteacher" leads on to the teachers' page; without a start page `reload` gets
    // undefined and falls back to "class_info". The teachers' page is passed as a function because
    // it depends on `org_id`, which is to be read after loading.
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

  @computed get info(): Partial<ClassInfo> {
    return classDataManager.get(this.classId);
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
      return getPage();
    });

  /** Administrators add the school's teachers; all others invite each other. */
  get teachersPage(): SettingsPage {
    return this.isAdministrator && this.info.org_id
      ? "manage_teachers_as_admin"
      : "manage_teachers_as_teacher";
  }

  /** The arrow saves it. */
  override get holdsWork(): boolean {
    if (this.page === "blog_appearance") return this.blog.isChanged;
    // Spaces at the ends don't count: "Room 4 " is no change for a class named "Room 4".
    return this.page === "edit_name" && this.typed.trim() !== this.info.name;
  }

  override leave(): void {
    // An arrow function, so `super` keeps its meaning when the blog's settings call it later.
    const end = () => super.leave();
    if (this.page === "blog_appearance") void this.blog.saveAndLeave(end);
    else end();
  }

  backToList = (): void => this.returnTo("class_info");

  /**
   * A setting shows at once, and is put back when it can't be saved. They are sent one after the other: the last press
   * counts, however often somebody changes their mind, also when an earlier one has failed.
   */
  async save(
    changes: Partial<ClassInfo>,
    params: Record<string, unknown> = changes,
  ): Promise<ClassInfo | undefined> {
    const { classId, info } = this;
    const keys = Object.keys(changes) as (keyof ClassInfo)[];
    // Only the first of several overlapping changes notes the old value. If the grade goes from
    // "1" to "2" and on to "3" before a reply, "1" is kept; noting "2" as well would take an
    // unsaved value for the service's.
    for (const key of keys) if (!(key in this.#saved)) Object.assign(this.#saved, { [key]: info[key] });
    runInAction(() => Object.assign(info, changes));
    try {
      // `params` differs from `changes` where the service wants other fields than the record has,
      // such as `theme_id` for a whole `theme`.
      const reply = await this.#requests.send(() =>
        classDataManager.editClassSettings(classId, { class_id: classId, ...params }),
      );
      // What has been saved becomes the value to fall back to: if "2" is accepted and "3" then
      // fails, "2" comes back and not "1".
      Object.assign(this.#saved, changes);
      return reply.class;
    } catch (error) {
      // Not awaited, so the old value needn't wait until the message has been read.
      void tellError(error);
      // It may have arrived all the same, which is known once the line is back.
      void insist(() => classDataManager.load(classId, { fresh: true }));
      return undefined;
    } finally {
      // While others are waiting, the record keeps the newest choice; putting values back now
      // would overwrite it. After the last one, `#saved` holds what was accepted, so after a
      // success the assignment leaves the choice as it is.
      if (!this.#requests.count) {
        runInAction(() => Object.assign(info, this.#saved));
        this.#saved = {};
      }
    }
  }

  /* Name, grade and looks */

  override open(page: SettingsPage): void {
    this.openField(page, "");
  }

  openField(page: SettingsPage, text = ""): void {
    this.#changes = new NamedChanges();
    runInAction(() => (this.typed = text));
    // `this.open` would call this method again without end, and with an empty text.
    super.open(page);
  }

  /** A blank name changes nothing. */
  saveName = async (): Promise<void> => {
    const class_name = this.typed.trim();
    const changes = this.#changes.fields({ class_name: this.info.name }, { class_name });
    // A field with only spaces trims to "" and goes back to the list without a request, as does a
    // name that is the same as before.
    if (!class_name || !("class_name" in changes)) {
      this.backToList();
      return;
    }
    const edit = () => post<{ class: ClassInfo }>("/api/class/edit", { class_id: this.classId, class_name });
    // `backToList` is the way out after a failure: `saveOrLeave` calls it if the class is gone or
    // the person decides to leave. The reply is undefined then, and the steps below are skipped.
    const reply = await this.once(() => saveOrLeave(edit(), this.backToList));
    if (!reply) return;
    // Taken from the reply, so the record shows the name as the service keeps it.
    runInAction(() => (this.info.name = reply.class.name));
    this.backToList();
    void refreshDashboard();
  };

  chooseGrade = (grade_level: string): void => void this.save({ grade_level });

  chooseTheme = async (theme: ThemeRecord): Promise<void> => {
    if (!(await this.save({ theme }, { theme_id: theme.theme_id }))) return;
    // The page may have changed while the request was under way; only the theme's own page is
    // closed.
    if (this.page === "edit_theme") this.backToList();
    void refreshDashboard();
  };

  /** Once the picker has saved it. */
  takeIcon = ({ icon_id, icon_url }: Pick<ClassInfo, "icon_id" | "icon_url">): void => {
    runInAction(() => Object.assign(this.info, { icon_id, icon_url }));
    this.backToList();
    void refreshDashboard();
  };

  /* Students */

  chooseSignInMode = async (mode: string): Promise<void> => {
    const { student_sign_in_mode_v2: current } = this.info;
    if (mode === current) return;
    // The mode being left decides the words, not the new one: only a change away from account
    // sign-in tells about codes.
    const getsCodes = current === ClassSignInMode.ACCOUNT_SIGN_IN;
    const isSure = await ask({
      title: getsCodes ? "Warning" : "Changing Sign-In Mode Will Sign Out Students",
      message: getsCodes
        ? "Students will now sign into your class by scanning a QR code or typing a text code. Get your student sign in poster by clicking the wrench icon > Student Code"
        : "When you change student sign-in mode, students will immediately be signed out of Kivora and will need to sign back in. If you're using home learning codes, you do not need to change this setting at all; students can sign in with home learning codes no matter what sign-in mode your class is set to.",
      ok: "Confirm Change",
      tone: "NEUTRAL",
    });
    if (!isSure) return;
    const isHere = watchPlace();
    // The record has the mode in two fields, which change together and are put back together. The
    // service is sent only one of them.
    const modes = { student_sign_in_mode_v2: mode, student_sign_in_mode: mode };
    if (!(await this.save(modes, { student_sign_in_mode: mode }))) return;
    await refreshDashboard();
    if (isHere()) navService.refresh();
  };

  chooseFolderMode = (folder_selection_mode: string): void => {
    if (folder_selection_mode !== this.info.folder_selection_mode) void this.save({ folder_selection_mode });
  };

  /* Progress */

  chooseRatingScale = async (scale: number): Promise<void> => {
    const { skills_rating_scale: current } = this.info;
    if (scale === current || !(await askAboutRatingScale(current!, scale))) return;
    const saved = await this.save({ skills_rating_scale: scale });
    if (!saved) return;
    // The request names just the scale; the colours that go with it are known from the reply.
    runInAction(() => (this.info.skills_color_scheme_colors = saved.skills_color_scheme_colors));
  };

  chooseColorScheme = ({ scheme_id, color_list }: SkillsColorScheme): void => {
    if (scheme_id === this.info.skills_color_scheme_id) return;
    // The colours show at once, but only the scheme's id is sent.
    void this.save(
      { skills_color_scheme_id: scheme_id, skills_color_scheme_colors: color_list },
      { skills_color_scheme_id: scheme_id },
    );
  };
}

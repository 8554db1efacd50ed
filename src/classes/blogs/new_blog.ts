/*
 * Gathers what is needed for a new class blog over a few pages and creates it with a single
 * request at the end. Until then all input lives in this model, the password included, and going
 * back loses none of it. Success writes the blog's id into the class data, keeps id and address
 * for the last page, and opens it; finishing there closes the dialog with the id.
 */
import { action, observable, runInAction } from "mobx";
import { orTell } from "../../console/alerts/or_tell";
import { classDataManager } from "../../console/data/class_data_manager";
import { PagedModel } from "../../console/paged_dialog/paged_model";
import { post } from "../../core/api/request";
import type { ClassBlog } from "../../core/records/classes";
import { tell } from "../../design/dialogs/ask";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { openBlogPassword } from "../dialogs";
import { SubdomainCheck } from "./subdomain_check";

export type NewBlogPage = "aboutBlog" | "blogInfo" | "blogSettings" | "complete";

/** What a teacher says of the class's blog before it is made. Closes with its id. */
export class NewBlog extends PagedModel<NewBlogPage, string> {
  readonly check = new SubdomainCheck();
  @observable accessor name = "";
  @observable accessor subdomain = "";
  @observable accessor enableComments = true;
  @observable accessor passwordEnabled = false;
  @observable accessor password: string | undefined = undefined;
  @observable accessor url = "";
  /**
   * Empty until the blog has been created; finish hands it on, so it belongs to the last page.
   */
  #blogId = "";

  constructor(
    dialog: OpenDialog<string>,
    private readonly classId: string,
  ) {
    super(dialog, "aboutBlog");
  }

  /**
   * Starts nothing itself; the function it returns ends the address check.
   */
  override start() {
    return () => this.check.end();
  }

  /**
   * Names or addresses of nothing but spaces don't count. It is also false while the address is
   * being checked, has a fault, or the model is busy, which keeps the button from sending a second
   * request.
   */
  get canGoOn(): boolean {
    const { isChecking, fault } = this.check;
    return Boolean(this.name.trim() && this.subdomain.trim()) && !isChecking && !fault && !this.isBusy;
  }

  /**
   * Suggests the class's name and resets the rest, so setting up again from the first page starts
   * over.
   */
  @action begin = (): void => {
    this.name = classDataManager.get(this.classId).name ?? "";
    Object.assign(this, { subdomain: "", enableComments: true, passwordEnabled: false, password: undefined });
    this.check.follow("");
    this.open("blogInfo");
  };

  goOn = (): void => {
    // Only the first step depends on canGoOn here; creating does its own checks of name and
    // address and tells what is missing.
    if (this.page === "blogInfo" && this.canGoOn) this.open("blogSettings");
    else if (this.page === "blogSettings") void this.#create();
  };

  /** The switch stays on as soon as there is a password: it can be changed, not taken away. */
  changePassword = async (): Promise<void> => {
    this.passwordEnabled = true;
    // No blog id is given, as there is no blog yet, so the dialog just answers with the password.
    const password = await openBlogPassword({ currentPassword: this.password }).result;
    runInAction(() => {
      if (password) this.password = password;
      // Undoes the early switch if there is still no password. With "sun" held and the dialog
      // dismissed, "sun" stays and so does the switch.
      this.passwordEnabled = Boolean(this.password);
    });
  };

  showPassword = (): void => void tell({ title: "Blog Password", message: this.password });

  finish = (): void => this.dialog.close(this.#blogId);

  async #create(): Promise<void> {
    if (!this.name.trim()) return void tell({ message: "Please enter a name for the blog!" });
    if (!this.subdomain.trim()) return void tell({ message: "Please enter a URL for the blog!" });
    // A password is sent only while protection is on. Folders are shown from the start; the pages
    // here offer no choice about it.
    const request = () =>
      post<{ blog: ClassBlog }>("/api/class/blog/create", {
        class_id: this.classId,
        subdomain: this.subdomain.trim(),
        name: this.name.trim(),
        show_folders: "1",
        comments_enabled: this.enableComments ? "1" : "0",
        password_enabled: this.passwordEnabled ? "1" : "0",
        password: this.passwordEnabled ? this.password : undefined,
      });
    // After an error the page and its input stay, so the teacher can try again.
    const reply = await this.once(() => orTell(request()));
    if (!reply) return;
    const { id, url } = reply.blog;
    // Makes the blog known to the rest of the console without loading the class again.
    classDataManager.updateClassInfo(this.classId, { blog_id: id, can_student_blog: true });
    runInAction(() => {
      this.#blogId = id;
      this.url = url;
    });
    this.open("complete");
  }
}

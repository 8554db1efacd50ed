/*
 * Keeps the list of blogs a class is connected to and leads through connecting one more. A search
 * looks up a subdomain and moves on to the found blog, or to the password page if the server asks
 * for a password; connecting then uses what was found. Connecting and removing share one request
 * method, which also reloads the class's data. A scanned code may fill in the first steps
 * beforehand.
 */
import { observable, observableRef, runInAction } from "mobx";
import { orTell, tellError } from "../../console/alerts/or_tell";
import { classDataManager } from "../../console/data/class_data_manager";
import type { PagedModel } from "../../console/paged_dialog/paged_model";
import { BackendError } from "../../core/api/api_error";
import { get, post } from "../../core/api/request";
import { BLOG_ERRORS, type ConnectedBlogs as Reply, type FoundBlog } from "../../core/records/classes";
import { Loaded } from "../../core/store/loaded";
import { ask, tell } from "../../design/dialogs/ask";
import { noteOutdatedScreen } from "../screen_refresh";
import type { SettingsPage } from "../settings/page_names";
import { isBlogOnShow } from "./blog_on_show";

/** What a scanned code says of a blog. */
export interface ScannedBlog {
  subdomain: string;
  requirePassword: boolean;
  blog: FoundBlog;
}

/** The blogs of other classes that the students may read. */
export class ConnectedBlogs {
  /**
   * Undefined until openList has run; the page shows nothing until then.
   */
  @observableRef accessor list: Loaded<Reply["connected_blogs"]["objects"]> | undefined = undefined;
  @observable accessor subdomain = "";
  @observable accessor password = "";
  @observableRef accessor found: FoundBlog | undefined = undefined;

  constructor(
    private readonly settings: PagedModel<SettingsPage>,
    private readonly classId: string,
    scanned?: ScannedBlog,
  ) {
    // A protected blog starts with its subdomain, so that find can look it up once the password is
    // typed. One without a password counts as found already and is ready for connect.
    if (scanned?.requirePassword) this.subdomain = scanned.subdomain;
    else this.found = scanned?.blog;
  }

  openList = (): void => {
    const request = () => get<Reply>("/api/class/connected_blogs/list", { class_id: this.classId });
    const list = new Loaded(async () => (await request()).connected_blogs.objects);
    // Each opening makes a new list and so asks the server again; it is set before the page that
    // reads it opens.
    this.list = list;
    this.settings.open("connected_blogs");
  };

  openSearch = (): void => {
    // The password has to go as well: connect sends whatever is held, and one typed for an earlier
    // blog would go out with the next.
    runInAction(() => Object.assign(this, { subdomain: "", password: "" }));
    this.settings.open("connect_to_blog");
  };

  find = async (): Promise<void> => {
    const { settings } = this;
    const subdomain = this.subdomain.trim();
    if (!subdomain) return void tell({ message: "Please enter a blog URL!" });
    // The password counts only on its own page. A first lookup goes without one, and if the server
    // then asks for it, that page opens; when the same error comes back from there, it is told as
    // an error and the page stays.
    const hasPassword = settings.page === "connect_to_blog_password";
    const params = { blog_subdomain: subdomain, password: hasPassword ? this.password : undefined };
    await settings.once(async () => {
      try {
        const { blog } = await post<{ blog: FoundBlog }>("/api/blog/lookup", params);
        this.found = blog;
        settings.open("connect_to_blog_info");
      } catch (error) {
        const asksForPassword = error instanceof BackendError && error.code === BLOG_ERRORS.passwordNeeded;
        if (asksForPassword && !hasPassword) settings.open("connect_to_blog_password");
        else await tellError(error);
      }
    });
  };

  connect = async (): Promise<void> => {
    // Needs a found blog, from a lookup or a scanned code. An empty password is left undefined, as
    // for a blog that asked for none.
    const params = { blog_id: this.found!.id, password: this.password || undefined };
    if (!(await this.#change("connect", params))) return;
    // It may be the one on show, which said that its password has changed.
    if (isBlogOnShow()) noteOutdatedScreen();
    this.settings.open("connect_to_blog_success");
  };

  remove = async ({ id, name }: Pick<FoundBlog, "id" | "name">): Promise<void> => {
    const isSure = await ask({
      title: `Remove ${name}?`,
      message: "Your students will no longer be able to access this blog.",
      ok: "Remove",
      tone: "DANGER",
    });
    if (!isSure || !(await this.#change("remove", { blog_id: id }))) return;
    // Read after the request, so the entry is taken out of the list held now, even if it was
    // opened anew in the meantime. No second fetch is needed.
    const { list } = this;
    runInAction(() => {
      if (list) list.value = list.value?.filter((blog) => blog.id !== id);
    });
  };

  /**
   * True once the server has accepted the change, false after an error that was told. Callers
   * treat false and undefined alike, as not done. A failed reload of the class is ignored, since
   * the change itself has gone through by then.
   */
  async #change(deed: "connect" | "remove", params: object): Promise<boolean | undefined> {
    return this.settings.once(async () => {
      const path = `/api/class/connected_blogs/${deed}`;
      if (!(await orTell(post(path, { class_id: this.classId, ...params })))) return false;
      // The class is asked how many it has: after a new password it connects once more to one of them.
      await classDataManager.load(this.classId, { fresh: true }).catch(() => {});
      return true;
    });
  }
}

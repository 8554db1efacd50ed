import { action, computed, observable, observableRef, runInAction } from "mobx";
import { imageResizeMaxDimension } from "../../core/assets/resize_image";
import { flagStore } from "../../core/flags/flag_store";
import { orTell, tellError } from "../../console/alerts/or_tell";
import { blogDataManager } from "../../console/data/blog_data_manager";
import { classDataManager } from "../../console/data/class_data_manager";
import type { PagedModel } from "../../console/paged_dialog/paged_model";
import { InTurn } from "../../core/api/in_turn";
import { insist } from "../../core/api/insist";
import { get, post } from "../../core/api/request";
import type { ClassBlog } from "../../core/records/classes";
import { renew } from "../../core/store/renew";
import { NamedChanges } from "../../core/utils/named_changes";
import { openURLInNewWindow } from "../../core/utils/open_url";
import { ask, tell } from "../../design/dialogs/ask";
import { Photo, shrinkPhoto } from "../../media";
import { openBlogPassword } from "../dialogs";
import { noteOutdatedScreen } from "../screen_refresh";
import type { BlogPage, SettingsPage } from "../settings/page_names";
import { isBlogOnShow } from "./blog_on_show";
import { SubdomainCheck } from "./subdomain_check";

type BlogSwitch = "show_folders" | "comments_enabled" | "password_enabled";

/** What a teacher writes about the blog; the picture is an address, or the data of a new one. */
interface Appearance {
  name: string;
  subdomain: string;
  description: string;
  picture: string;
}

function appearanceOf(blog?: ClassBlog): Appearance {
  const { name = "", subdomain = "", description = "", header_image_url: picture = "" } = blog ?? {};
  return { name, subdomain, description, picture };
}

/** The blog of the class within the class's settings. */
export class BlogSettings {
  @observableRef accessor blog: ClassBlog | undefined = undefined;
  @observable accessor typed: Appearance = appearanceOf();
  #changes = new NamedChanges();
  readonly #requests = new InTurn();
  readonly check = new SubdomainCheck();
  readonly photo = new Photo();

  constructor(
    private readonly settings: PagedModel<SettingsPage>,
    private readonly classId: string,
  ) {}

  /** What stands before the last part of its address. */
  get prefix(): string {
    const { url = "", subdomain = "" } = this.blog ?? {};
    // It may occur in the name of the host, too.
    return url.slice(0, url.lastIndexOf(subdomain));
  }

  /** Reads the blog afresh, as a colleague may have changed it, and then shows the page. */
  open = (page: BlogPage): Promise<void> =>
    this.settings.openAfter("loading_blog", async () => {
      this.#take((await this.#load()).blog);
      this.check.follow("");
      runInAction(() => (this.check.prefix = this.prefix));
      return page;
    });

  #load(): Promise<{ blog: ClassBlog }> {
    return get("/api/class/blog/get_info", { blog_id: classDataManager.get(this.classId).blog_id });
  }

  @action #take(blog: ClassBlog): void {
    this.blog = blog;
    this.typed = appearanceOf(blog);
    this.#changes = new NamedChanges();
  }

  /* Switches and password */

  change = async (key: BlogSwitch, isOn: boolean): Promise<void> => {
    if (key === "password_enabled" && isOn && !this.blog?.password) return this.changePassword();
    const before = this.blog!;
    runInAction(() => (this.blog = { ...before, [key]: isOn }));
    try {
      await this.#requests.send(() => this.#save({ [key]: isOn ? "1" : "0" }));
      if (isBlogOnShow()) noteOutdatedScreen();
    } catch (error) {
      runInAction(() => (this.blog = { ...this.blog!, [key]: before[key] }));
      void tellError(error);
    }
  };

  showPassword = (): void => void tell({ title: "Blog Password", message: this.blog?.password });

  changePassword = async (): Promise<void> => {
    const { id, password: currentPassword } = this.blog!;
    const password = await openBlogPassword({ blogId: id, currentPassword }).result;
    if (password) runInAction(() => (this.blog = { ...this.blog!, password, password_enabled: true }));
  };

  async #save(changes: object): Promise<{ blog: ClassBlog }> {
    try {
      return await post("/api/class/blog/edit", { blog_id: this.blog!.id, ...changes });
    } catch (error) {
      // It may have arrived all the same, which is known once the line is back.
      void insist(() => this.#load().then(({ blog }) => runInAction(() => (this.blog = blog))));
      throw error;
    }
  }

  view = async (): Promise<void> => {
    const reply = await this.settings.once(() => orTell(this.#load()));
    if (!reply) return;
    const { url } = reply.blog;
    if (await ask({ message: url, ok: "Open Blog", tone: "NEUTRAL" })) openURLInNewWindow(url);
  };

  /* Name, address, words and picture */

  @action write(changes: Partial<Appearance>): void {
    this.typed = { ...this.typed, ...changes };
  }

  @computed get #wanted(): Appearance {
    const { name, subdomain, ...others } = this.typed;
    return { name: name.trim(), subdomain: subdomain.trim(), ...others };
  }

  get isChanged(): boolean {
    const stored = appearanceOf(this.blog);
    return Object.entries(this.#wanted).some(([key, value]) => value !== stored[key as keyof Appearance]);
  }

  /** False when something could not be saved: it stays on the page. */
  saveAppearance = async (): Promise<boolean> => {
    const changes = this.#changes.fields(appearanceOf(this.blog), this.#wanted);
    if (!Object.keys(changes).length) return true;
    const sent = this.typed;
    const { picture, ...words } = changes;
    const params = {
      ...words,
      ...(picture && { header_image: picture.slice(picture.indexOf(",") + 1) }),
      ...(picture === "" && { remove_header_image: "1" }),
    };
    const reply = await this.settings.once(() => orTell(this.#save(params)));
    if (!reply) return false;
    const { typed } = this;
    this.#take(reply.blog);
    // Somebody may have gone on typing while a picture was on its way.
    const keys = Object.keys(typed) as (keyof Appearance)[];
    for (const key of keys) if (typed[key] !== sent[key]) this.write({ [key]: typed[key] });
    const { blog } = blogDataManager.dashboard(reply.blog.id);
    if (blog) renew(blog, reply.blog, ["header_image_url"]);
    return true;
  };

  saveAndLeave = async (leave: () => void): Promise<void> => {
    if (await this.saveAppearance()) leave();
  };

  choosePicture = (): void => {
    this.photo.clear();
    this.settings.open("blog_image");
  };

  takePicture = async (): Promise<void> => {
    const { url } = this.photo;
    if (!url) return;
    const most = imageResizeMaxDimension(flagStore.value("image-resize-max-dimension"));
    const picture = await shrinkPhoto(url, most);
    this.photo.clear();
    this.write({ picture });
    this.settings.open("blog_appearance");
    await this.saveAppearance();
  };

  removePicture = async (): Promise<void> => {
    if (!(await ask({ message: "Are you sure you want to remove your blog header image?" }))) return;
    this.write({ picture: "" });
    this.settings.open("blog_appearance");
    await this.saveAppearance();
  };

  /** From the camera or the file back to the choice between them, and from there to the blog. */
  leavePicture = (): void => {
    if (this.photo.source) this.photo.clear();
    else this.settings.returnTo("blog_appearance");
  };
}

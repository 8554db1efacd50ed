/*
 * Holds the class's own blog while its settings are open and writes changes to the server. Opening
 * a page loads the blog, then starts a fresh edited copy of its appearance and gives the address
 * check its prefix. Switches are saved one by one, while name, address, description and picture
 * are gathered in the edited copy and saved together. Both ways end in the same request, whose
 * reply becomes the stored blog. Saving and changing the password need a stored blog, so a page
 * must have been opened first.
 */
import { observableRef, runInAction } from "mobx";
import { imageResizeMaxDimension } from "../../core/assets/resize_image";
import { flagStore } from "../../core/flags/flag_store";
import { orTell } from "../../console/alerts/or_tell";
import { saveChanges } from "../../console/alerts/save_changes";
import { blogDataManager } from "../../console/data/blog_data_manager";
import { classDataManager } from "../../console/data/class_data_manager";
import { InstantSettings } from "../../console/data/instant_settings";
import type { PagedModel } from "../../console/paged_dialog/paged_model";
import { get, post } from "../../core/api/request";
import type { ClassBlog } from "../../core/records/classes";
import { EditedRecord } from "../../core/store/edited_record";
import { renew } from "../../core/store/renew";
import { openURLInNewWindow } from "../../core/utils/open_url";
import { ask, choose, tell } from "../../design/dialogs/ask";
import { Photo, shrinkPhoto } from "../../media";
import { openBlogPassword } from "../dialogs";
import { saveOrLeave } from "../save_or_leave";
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

/**
 * Gives four strings in any case: without a blog, or where a field is undefined, the empty string
 * stands in, so the form has a value to show from the start.
 */
function appearanceOf(blog?: ClassBlog): Appearance {
  const { name = "", subdomain = "", description = "", header_image_url: picture = "" } = blog ?? {};
  return { name, subdomain, description, picture };
}

const TEXTS = { name: "Blog Name", description: "Blog Description" };

/** The blog of the class within the class's settings. */
export class BlogSettings {
  /**
   * Only the reference is observed, so a change has to replace the whole object, as the spread in
   * changePassword does; setting a field on it would redraw nothing.
   */
  @observableRef accessor #stored: ClassBlog | undefined;
  readonly #switches = new InstantSettings<ClassBlog>();
  @observableRef accessor appearance = new EditedRecord(appearanceOf());
  readonly check = new SubdomainCheck();
  readonly photo = new Photo();

  constructor(
    private readonly settings: PagedModel<SettingsPage>,
    private readonly classId: string,
  ) {}

  /**
   * Undefined until the first load. Afterwards it is the stored blog seen through the instant
   * switches, which is why the pages read this and not the stored one.
   */
  get blog(): ClassBlog | undefined {
    return this.#stored && this.#switches.over(this.#stored);
  }

  /** What stands before the last part of its address. */
  get prefix(): string {
    // With the url "abc/blog/abc" and the subdomain "abc" the last match is at 9, which leaves
    // "abc/blog/"; the first match, at 0, would leave nothing. Before a load both are empty, and
    // so is the prefix.
    const { url = "", subdomain = "" } = this.blog ?? {};
    // It may occur in the name of the host, too.
    return url.slice(0, url.lastIndexOf(subdomain));
  }

  /** Reads the blog afresh, as a colleague may have changed it, and then shows the page. */
  open = (page: BlogPage): Promise<void> =>
    this.settings.openAfter("loading_blog", async () => {
      const { blog } = await this.#load();
      runInAction(() => {
        this.#stored = blog;
        // A new record drops whatever edits an earlier visit left behind.
        this.appearance = new EditedRecord(appearanceOf(blog));
        // The prefix is derived from the stored blog, so this has to come after the assignment
        // above.
        this.check.prefix = this.prefix;
      });
      this.check.follow("");
      return page;
    });

  /**
   * Looks up the blog's id at each call and needs no stored blog, so view can use it before any
   * page was opened.
   */
  #load(): Promise<{ blog: ClassBlog }> {
    return get("/api/class/blog/get_info", { blog_id: classDataManager.get(this.classId).blog_id });
  }

  /**
   * Sends the id and the given fields, then takes the reply as the whole new blog. Callers needn't
   * merge their changes into the stored one themselves.
   */
  async #save(changes: object): Promise<ClassBlog> {
    const params = { blog_id: this.#stored!.id, ...changes };
    const { blog } = await post<{ blog: ClassBlog }>("/api/class/blog/edit", params);
    this.#stored = blog;
    return blog;
  }

  /* Switches and password */

  change = async (key: BlogSwitch, isOn: boolean): Promise<void> => {
    // Without a known password the switch isn't set here: the password dialog sends the password
    // and the switch in one request. If a password is left from before, protection is simply
    // switched on again.
    if (key === "password_enabled" && isOn && !this.blog?.password) return this.changePassword();
    const saved = await this.#switches.set({ [key]: isOn }, () => this.#save({ [key]: isOn ? "1" : "0" }));
    if (saved && isBlogOnShow()) noteOutdatedScreen();
  };

  showPassword = (): void => void tell({ title: "Blog Password", message: this.blog?.password });

  /**
   * The dialog gets the blog's id and therefore saves by itself; here the stored copy just catches
   * up with the new password and the switch. If no password comes back, nothing changes.
   */
  changePassword = async (): Promise<void> => {
    const { id, password: currentPassword } = this.blog!;
    const password = await openBlogPassword({ blogId: id, currentPassword }).result;
    if (password) this.#stored = { ...this.#stored!, password, password_enabled: true };
  };

  view = async (): Promise<void> => {
    const reply = await this.settings.once(() => orTell(this.#load()));
    if (!reply) return;
    const { url } = reply.blog;
    if (await ask({ message: url, ok: "Open Blog", tone: "NEUTRAL" })) openURLInNewWindow(url);
  };

  /* Name, address, words and picture */

  /** Nothing leads on from the former address, which others have. False when nobody has answered. */
  async #askAboutAddress(): Promise<boolean> {
    const { edited, stored } = this.appearance;
    const former = stored.subdomain;
    // Case and outer spaces make no new address: " MyClass" becomes "myclass", and against a
    // stored "MyClass" no question is asked.
    const next = edited.subdomain.trim().toLowerCase();
    // What can't be used is refused anyway.
    if (!next || next === former.toLowerCase() || this.check.fault) return true;
    const answer = await choose(
      {
        title: "Change Blog Url?",
        message: `Links and QR codes that lead to ${this.prefix}${former} will stop working.`,
      },
      {
        keep: { text: "Keep Current Url", tone: "CANCEL", autoFocus: true },
        change: { text: "Change Url", tone: "DANGER" },
      },
    );
    // Keeping the address puts the former one back and still answers true, so the other edits are
    // saved. Only a question left without an answer stops the save.
    if (answer === "keep") this.appearance.change({ subdomain: former });
    return answer !== undefined;
  }

  async #saveAppearance(): Promise<ClassBlog | undefined> {
    if (!(await this.#askAboutAddress())) return undefined;
    // Of a new picture just the part after the first comma is sent: "data:image/png;base64,AAAA"
    // becomes "AAAA". An empty string asks for removal instead, and an undefined picture sends
    // neither field.
    const blog = await saveChanges(this.appearance, TEXTS, ({ picture, ...words }) =>
      this.#save({
        ...words,
        ...(picture && { header_image: picture.slice(picture.indexOf(",") + 1) }),
        ...(picture === "" && { remove_header_image: "1" }),
      }),
    );
    // The dashboard may hold its own copy of this blog; if so, that copy is renewed from the
    // reply.
    const shown = blog && blogDataManager.dashboard(blog.id).blog;
    if (shown) renew(shown, blog, ["header_image_url"]);
    return blog;
  }

  /**
   * Leaves at once when nothing was edited. Otherwise it leaves after a save that succeeded, or
   * through end, which drops the edits before it goes.
   */
  saveAndLeave = async (leave: () => void): Promise<void> => {
    const end = () => {
      this.appearance.undo();
      leave();
    };
    const isSaved =
      !this.appearance.holdsWork ||
      (await this.settings.once(() => saveOrLeave(this.#saveAppearance(), end)));
    if (isSaved) leave();
  };

  /**
   * Clearing the photo first makes the picture page start with the choice of a source, not with an
   * earlier photo.
   */
  choosePicture = (): void => {
    this.photo.clear();
    this.settings.open("blog_image");
  };

  takePicture = async (): Promise<void> => {
    const { url } = this.photo;
    if (!url) return;
    const most = imageResizeMaxDimension(flagStore.value("image-resize-max-dimension"));
    // Shrinking still reads the photo's url, so the photo is cleared after it.
    const picture = await shrinkPhoto(url, most);
    this.photo.clear();
    await this.#usePicture(picture);
  };

  removePicture = async (): Promise<void> => {
    if (!(await ask({ message: "Are you sure you want to remove your blog header image?" }))) return;
    await this.#usePicture("");
  };

  /**
   * Returns to the appearance page and saves at once, without waiting for the teacher to leave it.
   * Other pending edits go along in the same save, so a changed address brings up its question
   * here too.
   */
  async #usePicture(picture: string): Promise<void> {
    this.appearance.change({ picture });
    this.settings.open("blog_appearance");
    await this.settings.once(() => orTell(this.#saveAppearance()));
  }

  /** From the camera or the file back to the choice between them, and from there to the blog. */
  leavePicture = (): void => {
    if (this.photo.source) this.photo.clear();
    else this.settings.returnTo("blog_appearance");
  };
}

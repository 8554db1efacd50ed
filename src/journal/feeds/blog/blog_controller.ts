import { compareStructural, observable, reaction, runInAction, when } from "mobx";
import { changeSession } from "../../../console/account/account_session";
import { accountStore } from "../../../core/account/account_store";
import { openCreateBlogModal } from "../../../classes";
import { tellError } from "../../../console/alerts/or_tell";
import { FEED_TYPES } from "../../../console/constants/states";
import { blogDataManager, type BlogDashboard } from "../../../console/data/blog_data_manager";
import { classDataManager } from "../../../console/data/class_data_manager";
import { getJournalPath, readFilter } from "../../../console/navigation/journal_path";
import { navService } from "../../../console/navigation/nav_service";
import { ScreenController } from "../../../console/screen";
import { BackendError } from "../../../core/api/api_error";
import { get } from "../../../core/api/request";
import { BLOG_ERRORS } from "../../../core/records/classes";
import type { JournalFeedPage } from "../../../core/records/item";
import type { ClassInfo } from "../../../core/records/class_info";
import { dialogStack } from "../../../design/dialogs/open_dialog";
import type { FeedActions } from "../../card/feed_card_place";
import { deletePost } from "../../records/moderation";
import { entryId, holdApart, posts, type PostEntry } from "../../records/posts";
import { PagedList, type ListPage } from "../../../console/data/paged_list";

type BlogPage = JournalFeedPage & { dashboard_info?: BlogDashboard };

const LAST_PAGE: ListPage<PostEntry> = { entries: [] };

/** The blog of a class, or one that the class is connected to, as the class reads it. */
export class BlogController extends ScreenController {
  readonly classId = this.route.params.classId ?? "";
  /** Absent where the class has none. */
  readonly blogId = this.route.params.blogId;
  readonly dashboard: BlogDashboard = this.blogId ? blogDataManager.dashboard(this.blogId) : {};
  @observable accessor hasPasswordChanged = false;

  readonly list = new PagedList<PostEntry>({
    idOf: entryId,
    isListed: (entry) => posts.isThere(entry),
    request: (startKey, signal) => this.#requestPage(startKey, signal),
  });

  readonly actions: FeedActions = {
    deleteItemFn: deletePost,
    removeFromFeedFn: ({ item_id }) => this.list.remove(item_id),
  };

  get classInfo(): Partial<ClassInfo> {
    return classDataManager.get(this.classId);
  }

  get isOwn(): boolean {
    return !this.blogId || this.blogId === this.classInfo.blog_id;
  }

  get isStudent(): boolean {
    return accountStore.currentRole === "student";
  }

  /* What the blog is narrowed to: its changes keep the screen */

  get filter() {
    return readFilter(this.route.params);
  }

  get student() {
    return blogDataManager.findStudent(this.blogId, this.filter.studentId);
  }

  get folder() {
    return blogDataManager.findFolder(this.blogId, this.filter.folderId);
  }

  override start(): void {
    const { blogId, classId } = this;
    const { studentId, folderId } = this.filter;
    // What is known of the class may be from before its blog was begun. Whoever opens the page here, or only narrows the
    // blog, has come just now.
    if (this.classInfo.class_id && navService.hasNavigated && !studentId && !folderId) {
      classDataManager.load(classId, { fresh: true }).catch(() => {});
    }
    this.onLeave(() => this.list.stop());
    this.onLeave(
      reaction(
        () => classDataManager.versions.students,
        () => void this.#countPosts(),
      ),
    );
    this.onLeave(
      // Whoever has just begun one reads in the same dialog that it is there.
      reaction(
        () => !blogId && !dialogStack.hasForm && this.classInfo.blog_id,
        (ownBlogId) => ownBlogId && this.#goToBlog(ownBlogId),
        { fireImmediately: true },
      ),
    );
    this.onLeave(
      when(
        () => this.classInfo.class_id !== undefined,
        () => this.#visit(),
      ),
    );
    this.onLeave(
      reaction(
        () => [this.classInfo.class_id, this.classInfo.blog_enabled, this.filter] as const,
        ([isKnown]) => {
          if (!isKnown) return;
          window.scrollTo(0, 0);
          this.list.refresh();
        },
        { equals: compareStructural, fireImmediately: true },
      ),
    );
  }

  /** Posts have gone. The panel counts those of each student, where there is room for it. */
  async #countPosts(): Promise<void> {
    const { blogId, classId, dashboard } = this;
    if (!blogId) return;
    const counted = await blogDataManager.getStudentsFilterInfo(classId, blogId).catch(() => null);
    if (counted) dashboard.item_count = counted.item_count;
  }

  #visit(): void {
    const { blogId: blog_id, classId: class_id } = this;
    changeSession({ currentMenuItem: this.classInfo as ClassInfo });
    // A visit that isn't counted hurts nobody.
    if (!this.isOwn) get("/api/class/blog/public/ping", { class_id, blog_id }).catch(() => {});
  }

  async #requestPage(start_key: string | null, signal: AbortSignal): Promise<ListPage<PostEntry>> {
    const { blogId: blog_id, classId: class_id, dashboard } = this;
    if (!blog_id || !this.classInfo.blog_enabled) return LAST_PAGE;
    const { studentId: student_id, folderId: folder_id } = this.filter;
    if (!start_key) blogDataManager.bringNames(class_id, blog_id, this.filter);
    // Its numbers may have grown since the last visit.
    const include_dashboard = start_key ? undefined : "1";
    const params = { class_id, blog_id, student_id, folder_id, start_key, include_dashboard, limit: 10 };
    try {
      const page = await get<BlogPage>("/api/class/blog/public/feed", params, { signal });
      runInAction(() => Object.assign(dashboard, page.dashboard_info));
      const entries = page.items.objects.flatMap((entry): PostEntry[] =>
        // On a blog one may do other things with a post than in the journal.
        entry.type === "item" ? [{ type: "item", item: holdApart(entry.item) }] : [],
      );
      return { entries, nextKey: page.items.last_key };
    } catch (error) {
      if (!(error instanceof BackendError) || error.code !== BLOG_ERRORS.passwordChanged) throw error;
      void tellError(error);
      this.hasPasswordChanged = true;
      return LAST_PAGE;
    }
  }

  createBlog = async (): Promise<void> => {
    const blogId = await openCreateBlogModal(this.classId).result;
    if (blogId) this.classInfo.blog_enabled = true;
  };

  /** Not with the back button: the address without a blog would lead here again. */
  #goToBlog(blogId: string): void {
    const { classId } = this;
    navService.goToPath(getJournalPath({ classId, feedType: FEED_TYPES.blog, blogId })).replace();
  }
}

import { autorun, computed, observable, observableRef, when } from "mobx";
import { createContext, useContext } from "react";
import { tellFailuresWith } from "../console/alerts/or_tell";
import { OutdatedError } from "../core/api/api_error";
import { startVisit } from "../core/api/exchange";
import { get, setRequestPolicy } from "../core/api/request";
import { PageTitle } from "../core/routing/document_title";
import type { BlogDashboardReply, BlogFolder, BlogStudent } from "../core/records/blog";
import { BLOG_ERRORS } from "../core/records/classes";
import { Loaded } from "../core/store/loaded";
import { clockParams } from "../core/utils/time_zone";
import { whenIdle } from "../core/utils/when_idle";
import { dialogStack } from "../design/dialogs/open_dialog";
import { closeLayersByBack } from "../design/overlays/layers";
import { tellFailure } from "../design/dialogs/tell_failure";
import { type Post } from "../journal";
import { PagedList } from "../console/data/paged_list";
import { BlogRouter, type BlogRoute } from "./blog_router";
import { getBlogToken } from "./blog_token";
import { filterOf } from "./feed/blog_filter";
import { askForPosts } from "./post/blog_posts";
import { visitor } from "./visitor";

const TOKEN_HEADER = "blogauthorization";

/** The blog of a class on its own page, where everybody may read it. */
export class Blog {
  /** All around the posts. It comes once, with the first page that needs it. */
  readonly loadedDashboard = new Loaded(() => this.#askForDashboard(), { whenNeeded: true });
  /** Those that the address asks for. Another filter makes another list. */
  @observableRef accessor posts: PagedList<Post> | undefined;
  /** Grows when the page on show begins anew. */
  @observable accessor round = 0;
  readonly router = new BlogRouter((route, last) => this.#move(route, last));

  constructor(readonly subdomain: string) {}

  get dashboard(): BlogDashboardReply | undefined {
    return this.loadedDashboard.value;
  }

  get route(): BlogRoute {
    return this.router.route;
  }

  @computed get student(): BlogStudent | undefined {
    return this.dashboard?.class_students.objects.find(({ id }) => id === this.route.params.student_id);
  }

  @computed get folder(): BlogFolder | undefined {
    return this.dashboard?.class_tags.objects.find(({ id }) => id === this.route.params.folder_id);
  }

  /** Answers what ends it. */
  start = (): (() => void) => {
    setRequestPolicy({
      params: () => ({ _bundle: "webblog", ...clockParams() }),
      headers: () => this.#tokenHeader(),
      onRefusal: (error, headers) => {
        // Somebody may have typed the password while an earlier request was on its way.
        const isOfNow = headers[TOKEN_HEADER] === this.#tokenHeader()[TOKEN_HEADER];
        if (error.code === BLOG_ERRORS.passwordChanged && isOfNow) this.#askForPassword();
      },
      // What somebody was writing stays.
      onSessionEnd: () => void visitor.signOut("invalid session"),
    });
    const title = new PageTitle(true);
    const ends = [
      // The visitor sees by the page that the blog is locked.
      tellFailuresWith((error) =>
        error.error_code === BLOG_ERRORS.passwordChanged ? undefined : tellFailure(error),
      ),
      autorun(() => title.show(this.dashboard?.blog.name ?? "Kivora Blog")),
      () => title.close(),
      this.router.start(),
      closeLayersByBack(),
    ];
    // Nobody waits for them.
    ends.push(
      when(
        () => !this.posts?.isLoading,
        () => whenIdle(() => void startAnalytics().catch(() => {})),
      ),
    );
    return () => {
      for (const end of ends) end();
      dialogStack.takeAllAway();
      setRequestPolicy({});
      startVisit();
    };
  };

  reload(): void {
    this.posts?.stop();
    this.round++;
    if (this.route.page === "feed") this.#openPosts();
  }

  #openPosts(): void {
    const { path } = this.route;
    const filter = filterOf(this.route);
    const posts = new PagedList<Post>({
      idOf: ({ item_id }) => item_id,
      page: () => ({ path, isBack: this.router.isBack }),
      isListed: () => true,
      request: (startKey, signal) =>
        askForPosts(this.subdomain, filter, startKey, signal).catch((error: unknown) => {
          // Whatever keeps the blog itself from coming is told in its place.
          throw this.dashboard ? error : new OutdatedError();
        }),
    });
    this.posts = posts;
    posts.loadMoreItems();
  }

  #tokenHeader(): Record<string, string> {
    const token = getBlogToken(this.subdomain);
    return token ? { [TOKEN_HEADER]: `Bearer ${token}` } : {};
  }

  #askForPassword(): void {
    const { page, path } = this.route;
    if (page !== "password") this.router.goTo(`/password/${encodeURIComponent(path)}`, { replace: true });
  }

  #move({ page, path }: BlogRoute, last?: BlogRoute): void {
    dialogStack.leave();
    // As long as the page shows them: then they know where their reader stands. What was on its way reaches nobody.
    this.posts?.stop();
    if (page !== "password" && !this.dashboard) void this.loadedDashboard.load();
    if (page === "feed") this.#openPosts();
    else this.posts = undefined;
    // Who only narrows the posts is still on the same visit.
    if (path === "/" && last?.page !== "feed") {
      get("/api/class/blog/public/ping", { blog_subdomain: this.subdomain }).catch(() => {});
    }
    if (last) window.scrollTo(0, 0);
  }

  async #askForDashboard(): Promise<BlogDashboardReply> {
    const params = { blog_subdomain: this.subdomain };
    const dashboard = await get<BlogDashboardReply>("/api/class/blog/public/get_dashboard_info", params);
    // What kept it from coming has kept the posts, too.
    if (this.posts?.hasFailed) this.posts.loadMoreItems();
    return dashboard;
  }
}

async function startAnalytics(): Promise<void> {
  const { startWebAnalytics } = await import("../console/tracking/web_analytics");
  await startWebAnalytics();
}

export const BlogContext = createContext<Blog | null>(null);

/** The blog around a component. */
export const useBlog = () => useContext(BlogContext)!;

/*
 * Shows one blog, chosen by the name in the address. `OneBlog` creates the `Blog`, hands its
 * `start` to the host and shares it through the context; `BlogFrame` then picks the password page,
 * an error, a spinner, a single post or the feed from its observable state.
 */
import { observer } from "mobx-react-lite";
import { Suspense, useState } from "react";
import { ConsoleAppHost } from "../console/start/console_app_host";
import { useRouteMatch } from "../core/routing/router";
import { lazyComponent } from "../core/utils/load_on_demand";
import { FullScreenSpinner } from "../design/core/full_screen_spinner";
import { I18NProvider, useText } from "../strings";
import { Blog, BlogContext } from "./blog";
import styles from "./blog_app.module.css";
import { FeedPage } from "./feed/feed_page";
import { SiteError } from "./frame/site_error";
import { TitleBar } from "./frame/title_bar";
import { LoadedPost } from "./post/loaded_post";

const PasswordPage = lazyComponent(() => import("./frame/password_page"));

/** The public blog of a class. Its name in the address says which. */
export default function BlogApp() {
  const { path: subdomain = "" } = useRouteMatch().params;
  // The key makes another name mount a new `OneBlog`; without it the state would keep the `Blog`
  // of the earlier name.
  return <OneBlog key={subdomain} subdomain={subdomain} />;
}

function OneBlog({ subdomain }: { subdomain: string }) {
  const [blog] = useState(() => new Blog(subdomain));
  return (
    <ConsoleAppHost start={blog.start}>
      <I18NProvider fallback={<FullScreenSpinner />}>
        <BlogContext value={blog}>
          <BlogFrame blog={blog} />
        </BlogContext>
      </I18NProvider>
    </ConsoleAppHost>
  );
}

const BlogFrame = observer(function BlogFrame({ blog }: { blog: Blog }) {
  // Without them its posts would be called "; ; ;" for a moment. They come beside its first reply.
  useText("blog");
  const { dashboard, loadedDashboard, round, route } = blog;
  const { error, load } = loadedDashboard;
  // Must come before the checks below: the password page doesn't load the dashboard, so a locked
  // blog would show its error or the spinner instead.
  if (route.page === "password") {
    return (
      <Suspense fallback={<FullScreenSpinner />}>
        <PasswordPage />
      </Suspense>
    );
  }
  // `load` asks for the dashboard again; once that succeeds, it also repeats posts that had
  // failed.
  if (error) return <SiteError error={error} onTryAgain={load} />;
  if (!dashboard) return <FullScreenSpinner />;
  return (
    <div className={styles.page}>
      <TitleBar />
      {route.page === "item" ? (
        <main>
          <LoadedPost key={`${route.params.itemId} ${round}`} itemId={route.params.itemId!} isPage />
        </main>
      ) : (
        <FeedPage key={round} />
      )}
    </div>
  );
});

/*
 * Lays out the blog of a class: a panel for choosing students and folders, the header, and the
 * posts. The controller holds the state, and the screen only chooses what to show from the
 * dashboard, the class and the list. The dashboard is filled by the request for the first page, so
 * the posts wait for it or for the list to finish or fail. A button offers the same choice of
 * student and folder as the panel.
 */
import { observer } from "mobx-react-lite";
import { classFrame, ClassNavContentStudents, ClassNavPanel, openStudentList } from "../../../classes";
import { FEED_TYPES } from "../../../console/constants/states";
import { AfterFrame } from "../../../console/elements/after_frame";
import { defineScreen } from "../../../console/screen";
import { Button } from "../../../design/core/button";
import { CircularProgress } from "../../../design/core/circular_progress";
import { joinClasses } from "../../../design/core/join_classes";
import { Filter } from "../../../design/icons/filter";
import { ScreenreaderHeader } from "../../../design/text/screenreader_header";
import { t } from "../../../strings";
import { FeedPosts } from "../feed_posts";
import feed from "../feed_screen.module.css";
import { BlogController } from "./blog_controller";
import { BlogHeader } from "./blog_header";
import styles from "./blog_screen.module.css";
import { NothingOnBlog } from "./nothing_on_blog";

type Props = { controller: BlogController };

export default defineScreen(
  BlogController,
  observer(function BlogScreen({ controller }) {
    // Blog and list together tell the cases apart. A blog brings the panel's students, and the
    // header too if the class has blogs enabled. No blog and a finished list mean that none is set
    // up. Posts need the name of the class as well, and until then the spinner stands in their
    // place, even if the list has already finished.
    const { actions, classId, classInfo, dashboard, list } = controller;
    const { blog } = dashboard;
    return (
      <>
        <ClassNavPanel selectedFeedType="blog">
          {blog && (
            <ClassNavContentStudents
              showClassList
              hideFolders={!blog.show_folders}
              classId={classId}
              feedType={FEED_TYPES.blog}
            />
          )}
          {!blog && list.isFinished && <p className={styles.none}>No Blog Set Up</p>}
        </ClassNavPanel>
        <div className={joinClasses(feed.column, styles.column)}>
          <AfterFrame>
            {blog && classInfo.blog_enabled && (
              <>
                <BlogHeader controller={controller} />
                <NarrowingButton controller={controller} />
              </>
            )}
            {/* The header comes with the first posts, and would push away what stands before. */}
            {classInfo.name && (blog || list.isFinished || list.hasFailed) ? (
              <section id="main-content" tabIndex={-1} aria-label="Class Blog">
                <ScreenreaderHeader text="Class Blog" />
                <FeedPosts
                  {...{ list, actions }}
                  feedType={FEED_TYPES.blog}
                  empty={<NothingOnBlog controller={controller} />}
                />
              </section>
            ) : (
              <CircularProgress className={feed.waiting} />
            )}
          </AfterFrame>
        </div>
      </>
    );
  }),
  {
    // The frame is told the id of the section with the posts, so the two must be changed together.
    // That section isn't on the page while the spinner shows.
    frame: ({ classInfo }) =>
      classFrame(classInfo, "blog", { spokenTitle: "Blog", content: "#main-content" }),
  },
);

/** Where the window has no room for the panel of the class. */
const NarrowingButton = observer(function NarrowingButton({ controller }: Props) {
  // Both are looked up from the filter in the address and may be missing, either because nothing
  // is chosen or because the name isn't known yet.
  const { classId, dashboard, folder, student } = controller;
  // Student "Ana" and folder "Art" give "Ana - Art", a folder alone gives "Art", and neither gives
  // "Blog". Filtering out what is missing keeps a stray dash from appearing. The same words end
  // the spoken label, after the name of the action.
  const shown = [student?.name, folder?.name].filter(Boolean).join(" - ") || "Blog";
  return (
    <Button
      className={styles.narrowing}
      aria-label={`${t("journalFeed:filterByStudent")}: ${shown}`}
      startIcon={<Filter size={22} />}
      onClick={() => openStudentList(classId, true, FEED_TYPES.blog, !dashboard.blog?.show_folders)}
    >
      {shown}
    </Button>
  );
});

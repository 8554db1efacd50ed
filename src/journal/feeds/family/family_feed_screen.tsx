/*
 * Shows the family's home feed. Until the controller is ready there is a progress circle, and
 * after that either the posts or, for an account without children, NoChildren. Below the posts, a
 * note closes the list once it is finished and leads on to the journals.
 */
import { observer } from "mobx-react-lite";
import { NoChildren } from "../../../console/navigation/no_children";
import { defineScreen } from "../../../console/screen";
import { Button } from "../../../design/core/button";
import { CircularProgress } from "../../../design/core/circular_progress";
import { joinClasses } from "../../../design/core/join_classes";
import { IMAGE_PATHS } from "../../../design/pictures/image_paths";
import { ScreenreaderHeader } from "../../../design/text/screenreader_header";
import { t } from "../../../strings";
import { EmptyState } from "../../../console/elements/empty_state";
import styles from "../feed_screen.module.css";
import { FamilyFeedController } from "./family_feed_controller";
import { FamilyPosts } from "./family_posts";

const { EMPTY_STATES } = IMAGE_PATHS;

type Props = { controller: FamilyFeedController };

export default defineScreen(
  FamilyFeedController,
  observer(function FamilyFeedScreen({ controller }) {
    const { hasChildren, isReady } = controller;
    const label = t(hasChildren ? "families:feed.studentHeading" : "families:addStudent.addJournal");
    return (
      <section
        id="kv-feed_column_family"
        aria-label={label}
        tabIndex={-1}
        className={joinClasses(styles.familyColumn, styles.familyHome)}
      >
        <ScreenreaderHeader text={label} />
        {!isReady && <CircularProgress className={styles.waiting} />}
        {isReady && (hasChildren ? <Feed controller={controller} /> : <NoChildren />)}
      </section>
    );
  }),
  {
    frame: { windowTitle: { i18nKey: "windowTitles:family.home" }, content: "#kv-feed_column_family" },
  },
);

/**
 * An observer of its own, so that a newly loaded page redraws this part and not the section around
 * it.
 */
const Feed = observer(function Feed({ controller }: Props) {
  const { list, maxDaysTriggered } = controller;
  // An age limit counts as something to show. With no posts but a limit, isEmpty is false, so a
  // finished list ends with the note and its button to the journals, not with the words for an
  // empty feed.
  const isEmpty = list.isEmpty && !maxDaysTriggered;
  return (
    <>
      <FamilyPosts controller={controller} isEmpty={isEmpty} />
      {list.isFinished && !isEmpty && (
        <EmptyState picture={EMPTY_STATES.family_caught_up}>
          <p>{t("families:feed.caughtUp")}</p>
          {maxDaysTriggered?.detail_text && <p className={styles.detail}>{maxDaysTriggered.detail_text}</p>}
          <Button variant="contained" onClick={controller.goToJournals}>
            {t("families:feed.goToJournals")}
          </Button>
        </EmptyState>
      )}
    </>
  );
});

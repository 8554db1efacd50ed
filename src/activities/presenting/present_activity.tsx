/*
 * Shows an activity full screen: a bar with a title and buttons above the journal's editor, which
 * works on the activity's template item. Going back, cancelling and finishing an upload all end in
 * the same onClose. While the screen stands, an effect reports the time that a class spends with
 * it.
 */
import { useEffect } from "react";
import { Button } from "../../design/core/button";
import { joinClasses } from "../../design/core/join_classes";
import { BackArrow } from "../../design/icons/back_arrow";
import { useMediaQuery } from "../../design/theme/use_media_query";
import { formatItemResponse, ItemAttachmentFlow } from "../../journal";
import { useText } from "../../strings";
import type { Presented } from "../library/presentation";
import styles from "./present_activity.module.css";
import { reportTime } from "./report_time";

/**
 * Shared by the screen and its bar, which gets both inputs unchanged.
 */
interface PresentActivityProps {
  presented: Presented;
  onClose: () => void;
}

/** An activity in front of the class, or as students will see it. Nothing that is drawn on it is kept. */
export default function PresentActivity({ presented, onClose }: PresentActivityProps) {
  const { activity, item } = presented;
  // reportTime answers the function that ends the reports, and React calls it as the effect's
  // cleanup. The caller has to pass the same presented object on each render: a new one ends the
  // running count and starts another at zero.
  useEffect(() => reportTime(presented), [presented]);
  return (
    <div className={styles.screen}>
      <Bar presented={presented} onClose={onClose} />
      <div className={styles.stage}>
        <ItemAttachmentFlow
          itemUploadType="edit"
          // Older templates may hold answers of their teacher.
          originalItem={{ ...formatItemResponse(item), question_responses: undefined }}
          activity={activity}
          attachmentTargetType="prompt"
          isAttachment
          hiddenNavBarButtons={["exit", "saveDraft", "done"]}
          ignoreUnsavedChanges
          creativeFlowType="present-activity"
          onCancelFn={onClose}
          uploadSuccessFn={onClose}
        />
      </div>
    </div>
  );
}

/**
 * Chooses its words by two questions: preview or class, and narrow or wide. At 500 px a preview
 * gets the short title without the activity's name, at 800 px the long one with it.
 */
function Bar({ presented, onClose }: PresentActivityProps) {
  const t = useText("activityLibrary");
  const isNarrow = useMediaQuery("(width < 600px)");
  // The title of a button is also its React key, so no two buttons of one activity may have the
  // same. A button without a short title shows its full one on narrow screens, too.
  const { type, activity, buttons } = presented;
  // An activity may have no name; the wide title is then filled with an empty one.
  const activityName = activity.name ?? "";
  const isPreview = type === "preview";
  // A lesson and a single activity have different words for the way back. Narrow screens use one
  // short text for both.
  const back = activity.lesson_type
    ? t("activityLibrary:presentLessonBarBackButtonTitle")
    : t("activityLibrary:presentActivityBarBackButtonTitle");
  const narrowTitle = isPreview
    ? t("activityLibrary:presentActivityBarTitlePreviewSmallScreen")
    : t("activityLibrary:presentActivityBarTitleFullClassSmallScreen");
  const title = isPreview
    ? t("activityLibrary:presentActivityBarTitlePreview", { activityName })
    : t("activityLibrary:presentActivityBarTitleFullClass", { activityName });
  return (
    <header className={joinClasses(styles.bar, isPreview ? styles.preview : styles.fullClass)}>
      <Button
        color="inherit"
        size="small"
        startIcon={<BackArrow size={20} />}
        testId=":present-activity-bar-back-btn"
        onClick={onClose}
      >
        {isNarrow ? t("activityLibrary:presentActivityBarBackButtonTitleSmallScreen") : back}
      </Button>
      <h1 dir="auto" data-testid="present-activity-banner-title">
        {isNarrow ? narrowTitle : title}
      </h1>
      <div className={styles.buttons}>
        {buttons.map(({ title: words, smallScreenTitle, style, onClick }) => (
          <Button
            key={words}
            size="small"
            color="inherit"
            className={style === "primary" ? styles.primary : undefined}
            testId=":right-toolbar-item"
            onClick={() => onClick()}
          >
            {(isNarrow && smallScreenTitle) || words}
          </Button>
        ))}
      </div>
    </header>
  );
}

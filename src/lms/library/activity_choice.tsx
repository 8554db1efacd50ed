/*
 * Shows one activity in full, with picture, author, instructions and text, and lets a teacher go
 * back, save it or assign it. It holds no state: the controller passes the activity in, and each
 * press goes back to a controller method. Saving swaps the controller's details for the teacher's
 * copy, which arrives here as a new activity prop and redraws the heart. As an observer it also
 * follows the controller's work, which decides whether anything here can be pressed.
 */
import { observer } from "mobx-react-lite";
import { isOnOwnShelf } from "../../activities";
import type { Activity } from "../../core/records/activity";
import { withScreenTracking } from "../../core/tracking/tracking_context";
import { getAdjustedImageUrl } from "../../core/utils/resizable_image_url";
import { Avatar } from "../../design/core/avatar";
import { Button } from "../../design/core/button";
import { IconButton } from "../../design/core/icon_button";
import { BackArrow } from "../../design/icons/back_arrow";
import { Like } from "../../design/icons/like";
import { Liked } from "../../design/icons/liked";
import { ShortcutsText } from "../../design/text/shortcuts_text";
import { t } from "../../strings";
import styles from "./library.module.css";
import type { LmsLibraryController } from "./library_controller";

const PICTURE_WIDTH = 380;

interface ActivityChoiceProps {
  activity: Activity;
  controller: LmsLibraryController;
}

/** An activity to look at before it is chosen. */
export const ActivityChoice = withScreenTracking("lmsPromptDetailsView")(
  observer(function ActivityChoice({ activity, controller }: ActivityChoiceProps) {
    // Read from the activity itself, so the heart fills once the saved copy has taken its place.
    // Pressing a filled heart changes nothing, as saveDetails returns early for such an activity.
    const isSaved = isOnOwnShelf(activity);
    const { preview_item, example_item, template_item } = activity;
    // The first item that exists wins and its key alone counts: with a preview_item, the other two
    // are not looked at. Without a key the picture is left out.
    const picture = (preview_item ?? example_item ?? template_item)?.main_image_resize_key;
    // Whoever passed the activity on goes before its author. Below, the public name and photo go
    // before both, each by itself, so a public name can stand beside the photo of this person.
    const author = activity.received_from_person ?? activity.author;
    // Inert while the controller's work runs, so no button here can start a second save or
    // assignment. After a successful hand back that work never ends, and the article stays inert
    // until the frame leaves.
    return (
      <article className={styles.choice} inert={controller.work.isBusy}>
        <Button startIcon={<BackArrow size={20} />} onClick={controller.closeDetails}>
          {t("ltiIntegration:promptDetailsView.backButton")}
        </Button>
        <div className={styles.columns}>
          {picture && (
            <img
              src={getAdjustedImageUrl(picture, PICTURE_WIDTH, undefined, true)}
              alt={t("ltiIntegration:promptDetailsView.imagePreview")}
              className={styles.picture}
            />
          )}
          <div className={styles.words}>
            <div className={styles.author}>
              <Avatar
                size={40}
                imageOnly
                altText=""
                src={activity.public_profile_photo_url ?? author?.profile_photo_url}
              />
              <span dir="auto">{activity.public_display_name ?? author?.display_name}</span>
              <IconButton
                aria-label="Save Activity"
                aria-pressed={isSaved}
                testId=":bookmark-prompt-btn"
                onClick={() => void controller.saveDetails(activity)}
              >
                {isSaved ? <Liked color="var(--like)" /> : <Like />}
              </IconButton>
              <Button
                variant="contained"
                testId=":prompt-details-view-assign-btn"
                onClick={() => void controller.assignDetails(activity)}
              >
                {t("ltiIntegration:promptDetailsView.assign")}
              </Button>
            </div>
            <small>{t("ltiIntegration:promptDetailsView.studentInstructions")}</small>
            <h1 dir="auto">{activity.name}</h1>
            <div dir="auto">
              <ShortcutsText textToConvert={activity.text} bindLinks />
            </div>
          </div>
        </div>
      </article>
    );
  }),
);

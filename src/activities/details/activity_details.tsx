/*
 * Shows an activity with its preview, the main buttons, a menu of further options and, where there
 * are some, related activities. What the buttons do is mostly left to the callbacks in the props,
 * which are passed down whole to the parts. Saving is the one longer course handled here: it makes
 * a copy, reports it and then offers the collections for it. Which buttons appear depends on the
 * activity and on feature flags.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { flagStore } from "../../core/flags/flag_store";
import { Button } from "../../design/core/button";
import { Menu } from "../../design/core/menu";
import { MenuItem } from "../../design/core/menu_item";
import { useOneAtATime } from "../../core/utils/one_at_a_time";
import { Board } from "../../design/icons/board";
import { Like } from "../../design/icons/like";
import { Liked } from "../../design/icons/liked";
import { Mail } from "../../design/icons/mail";
import { More } from "../../design/icons/more";
import { openShareWithTeachers } from "../dialogs";
import { isOnOwnShelf } from "../card/card_texts";
import { assignTitle, canAssign, previewButtons, saveToMyLibrary } from "../library/deeds";
import { watchPage } from "../library/watch_page";
import styles from "./activity_details.module.css";
import { ActivityPaper } from "./activity_paper";
import { menuOf, removeFromMyLibrary, type ActivityDetailsProps } from "./details_menu";
import { RelatedActivities } from "./related_activities";

/** One activity of a library, with all that a teacher may do with it. */
export default observer(function ActivityDetails(props: ActivityDetailsProps) {
  // Related activities need both this address and their flag. The address is their key as well, so
  // a different one starts them afresh instead of reusing what the former had loaded.
  const { activity, relatedActivitiesUrl } = props;
  return (
    <>
      <ActivityPaper
        activity={activity}
        preview={previewButtons(activity, {
          // The preview buttons call these without arguments, so the activity is bound here.
          presentFn: () => props.onPresent(activity),
          assignShareFn: () => props.onAssign(activity),
        })}
        goToPage={props.goToPage}
        deeds={<Deeds {...props} />}
        options={<MoreOptions {...props} />}
      />
      {relatedActivitiesUrl && flagStore.isOn("enable-related-activities") && (
        <RelatedActivities key={relatedActivitiesUrl} url={relatedActivitiesUrl} goToPage={props.goToPage} />
      )}
    </>
  );
});

/** Assigning is what most come for. */
const Deeds = observer(function Deeds(props: ActivityDetailsProps) {
  // Saving and removing share one place: an activity on the teacher's own shelf offers removal,
  // others offer saving. Presenting needs a template_item_id as well as the right to assign.
  const { activity, onAssign, onPresent } = props;
  // While a save is running, its button is disabled and already shows the filled icon.
  const saving = useOneAtATime();
  const save = async () => {
    // Must be taken before the request, as it is asked afterwards whether the teacher is still on
    // the page where the save began.
    const isHere = watchPage();
    const copy = await saving.run(() => saveToMyLibrary(activity.prompt_id, props.classId));
    // If the teacher has gone elsewhere, the copy exists but no collection picker opens over the
    // other page.
    if (!copy || !isHere()) return;
    props.onSaved(copy);
    // The id is that of the copy, not of the activity on show, so it is the copy that goes into a
    // collection.
    props.openCollectionPicker(copy.prompt_id);
  };
  return (
    <div className={styles.deeds}>
      {canAssign(activity) && (
        <Button
          variant="contained"
          size="large"
          testId="open-share-menu-btn"
          className={styles.first}
          onClick={() => onAssign(activity)}
        >
          {assignTitle()}
        </Button>
      )}
      {isOnOwnShelf(activity) ? (
        <Button
          variant="outlined"
          startIcon={<Liked size={20} />}
          testId="unbookmark-activity-btn"
          onClick={() => void removeFromMyLibrary(props)}
        >
          Remove from My Library
        </Button>
      ) : (
        <Button
          variant="outlined"
          startIcon={saving.isBusy ? <Liked size={20} /> : <Like size={20} />}
          testId="bookmark-activity-btn"
          disabled={saving.isBusy}
          onClick={() => void save()}
        >
          Save Activity
        </Button>
      )}
      {activity.template_item_id && canAssign(activity) && (
        <Button
          variant="outlined"
          startIcon={<Board size={20} />}
          testId="present-to-class-btn"
          onClick={() => onPresent(activity)}
        >
          Present to Class
        </Button>
      )}
    </div>
  );
});

function MoreOptions(props: ActivityDetailsProps) {
  const { activity } = props;
  // Does two jobs: the element is what the menu is anchored to, and null means that the menu is
  // closed.
  const [button, setButton] = useState<Element | null>(null);
  // With no entries the button is left out, and so the menu can't be opened.
  const entries = menuOf(props);
  return (
    <div className={styles.more}>
      {flagStore.isOn("prompt-details-email-activity") && (
        <Button
          variant="outlined"
          startIcon={<Mail size={20} />}
          onClick={() => openShareWithTeachers({ activity, cta: "prompt-details" })}
        >
          Email Activity
        </Button>
      )}
      {entries.length > 0 && (
        <Button
          variant="outlined"
          startIcon={<More size={20} />}
          aria-haspopup="menu"
          aria-expanded={button !== null}
          onClick={({ currentTarget }) => setButton(currentTarget)}
        >
          More Options
        </Button>
      )}
      <Menu
        open={button !== null}
        anchorEl={button}
        aria-label="More Options Menu"
        testId="library-popup-menu"
        onClose={() => setButton(null)}
      >
        {entries.map(({ title, isDangerAction, onClick }) => (
          <MenuItem
            key={title}
            color={isDangerAction ? "error" : undefined}
            testId="library-popup-menu-item"
            onClick={() => {
              // The menu closes before the action starts, so it isn't left open over whatever the
              // action shows. An entry without an onClick just closes it.
              setButton(null);
              onClick?.();
            }}
          >
            {title}
          </MenuItem>
        ))}
      </Menu>
    </div>
  );
}

/*
 * Shows an activity's card, the answers of the class and a button to approve all that wait. One
 * model is made per opening and filled by the first refresh; the summary, the approval and the
 * carousel all work on it, so a change in one shows in the others. Until there are students, a
 * spinner stands for loading and an offer to try again for a load that ended without them. Later
 * refreshes keep the list on show and merely turn the icon.
 */
import { when } from "mobx";
import { observer } from "mobx-react-lite";
import { useEffect, useEffectEvent, useState } from "react";
import { activities } from "../../console/data/activities";
import { classDataManager } from "../../console/data/class_data_manager";
import { ExitButton } from "../../console/elements/exit_button";
import { ModalHeader } from "../../console/elements/modal_header";
import { TryAgain } from "../../console/elements/try_again";
import { accountStore } from "../../core/account/account_store";
import { isLtiSession } from "../../core/account/lti_launch";
import type { Activity } from "../../core/records/activity";
import { Button } from "../../design/core/button";
import { ButtonBase } from "../../design/core/button_base";
import { CircularProgress } from "../../design/core/circular_progress";
import { DialogContent } from "../../design/core/dialog";
import { joinClasses } from "../../design/core/join_classes";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { Check } from "../../design/icons/check";
import { Refresh } from "../../design/icons/refresh";
import { LtiFeedBanner } from "../../console/learning_platform/feed_banner";
import { t } from "../../strings";
import { ActivityCard } from "../card/activity_card";
import { openResponse } from "../dialogs";
import { ActivityResponses, type StudentResponse } from "./activity_responses";
import { coverPage } from "./cover_page";
import { ResponsesSummary } from "./responses_summary";
import styles from "./responses.module.css";

interface ResponsesDialogProps {
  dialog: OpenDialog;
  activity: Activity;
}

/** An activity with all that its class has answered. */
export default observer(function ResponsesDialog({ dialog, activity }: ResponsesDialogProps) {
  // Made in the initializer, so it outlives each render. Another activity in the props would not
  // replace it.
  const [model] = useState(() => new ActivityResponses(activity));
  // Keeps the name from when the dialog opened, even if the activity is renamed meanwhile.
  const [title] = useState(activity.name);
  // The methods are taken off the model and called bare, here and in ApproveAll, so they must work
  // without their this.
  const { students, isLoading, refresh } = model;
  const open = (student: StudentResponse) => openResponse({ model, studentId: student.id });
  // The class is fetched alongside and not waited for, as the card copes without its students. The
  // refresh is awaited, so that an answer that was being edited opens on a model that has had its
  // chance to load.
  const begin = useEffectEvent(async () => {
    if (activity.class_id) classDataManager.bring(activity.class_id);
    await refresh();
    const edited = model.takeEdited();
    if (edited) openResponse({ model, ...edited });
  });
  useEffect(() => void begin(), []);
  // If a response is opened on top, it finds the chat button already hidden and so leaves it
  // hidden when it closes. The button comes back when this dialog goes.
  useEffect(() => coverPage(dialog), [dialog]);
  // Closes the dialog as soon as the activity is deleted, or at once if it already was. The when
  // returns its own disposer, which the effect uses as cleanup.
  useEffect(
    () =>
      when(
        () => activities.deleted.has(activity.prompt_id),
        () => dialog.dismiss(),
      ),
    [dialog, activity],
  );
  // In an LTI session the window is closed along with the dialog.
  const exit = () => {
    dialog.dismiss();
    if (isLtiSession()) window.close();
  };
  return (
    <div className={styles.dialog}>
      <ModalHeader
        title={
          <span dir="auto" className={styles.title}>
            {title}
          </span>
        }
        endButton={
          <ButtonBase aria-label="Refresh" className={styles.refresh} onClick={() => void refresh()}>
            <Refresh size={20} className={isLoading ? styles.turning : undefined} />
            <span>Refresh</span>
          </ButtonBase>
        }
      >
        <ExitButton onClick={exit} />
      </ModalHeader>
      {!isLtiSession() && activity.is_from_lms_session && (
        <LtiFeedBanner type="ltiActivityBanner" connectedLmsNames={["canvas"]} />
      )}
      <DialogContent className={styles.body}>
        <div className={styles.column}>
          <ActivityCard
            activity={activity}
            students={classDataManager.get(activity.class_id ?? "").students?.objects}
            hidesReview
          />
          {!students && isLoading && <CircularProgress size={56} className={styles.waiting} />}
          {!students && !isLoading && <TryAgain onClick={refresh} />}
          {students && <ResponsesSummary activity={activity} students={students} onOpen={open} />}
          <ApproveAll model={model} />
        </div>
      </DialogContent>
    </div>
  );
});

const ApproveAll = observer(function ApproveAll({ model }: { model: ActivityResponses }) {
  const { waiting, approving, approveAll } = model;
  // Nothing is offered when no answer waits, to students, or in an LTI session. The count and the
  // button go by themselves once the last waiting answer is approved, since waiting is observed.
  if (!waiting.length || !accountStore.isInstructor() || isLtiSession()) return null;
  return (
    <div className={joinClasses(styles.paper, styles.approval)}>
      <strong>{t("journalFeed:approvePosts", { count: waiting.length })}</strong>
      <Button
        variant="contained"
        color="secondary"
        isBusy={approving.isBusy}
        startIcon={<Check size={18} />}
        onClick={() => void approveAll()}
      >
        Approve All
      </Button>
    </div>
  );
});

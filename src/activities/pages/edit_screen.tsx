import { observer } from "mobx-react-lite";
import { ExitButton } from "../../console/elements/exit_button";
import { ModalHeader } from "../../console/elements/modal_header";
import { Show } from "../../console/elements/show";
import { navService } from "../../console/navigation/nav_service";
import { router } from "../../console/router/console_router";
import { defineScreen, ScreenController } from "../../console/screen";
import { accountStore } from "../../core/account/account_store";
import type { Activity } from "../../core/records/activity";
import { Loaded } from "../../core/store/loaded";
import { ActivityEditor } from "../parts";
import { getActivityById } from "../../console/data/activities";
import { classDataManager } from "../../console/data/class_data_manager";

/** An activity of a class, with its students, folders and dates. */
class EditActivityController extends ScreenController {
  /** A copy: what isn't saved yet shows nowhere else. */
  readonly activity = new Loaded(async () => {
    const activity = await getActivityById(this.route.params.promptId!);
    // Its students and folders have names.
    if (activity.class_id) classDataManager.bring(activity.class_id);
    return structuredClone({ ...activity });
  });

  /** The screen before, which lies behind this one unless somebody has come back here. */
  readonly #isFromFeed =
    !router.location.isBack && Boolean(router.current?.pattern.startsWith("/activities/class/"));

  /** Whoever came from the class's activities stands there again where they were, unless it is in another view now. */
  goOn = ({ class_id, state }: Activity): void => {
    const isInView = this.#isFromFeed && state === this.activity.value?.state;
    if (class_id && !isInView) navService.goToActivitiesFeed(class_id, state);
    else navService.goBack();
  };
}

export default defineScreen(
  EditActivityController,
  observer(function EditActivityScreen({ controller }) {
    return (
      <div id="js-edit-prompt-container">
        {!controller.activity.value && (
          <ModalHeader title="Edit Activity">
            <ExitButton onClick={() => navService.goBack()} />
          </ModalHeader>
        )}
        <Show loaded={controller.activity}>
          {(activity) => (
            <ActivityEditor
              title="Edit Activity"
              activity={activity}
              classId={activity.class_id}
              orgId={accountStore.getUserOrgId()}
              isInClass
              hasAddress
              onSaved={controller.goOn}
              onBack={() => navService.goBack()}
            />
          )}
        </Show>
      </div>
    );
  }),
  { frame: { fillsWindow: true } },
);

/*
 * Shows the editor for a new activity and decides where a teacher goes once it is saved. The
 * controller holds the blank activity and hands its `goOn` to the editor as the save handler. In a
 * session launched from a learning platform, that sets an observable flag and the observing
 * component adds a closing message; otherwise the router moves on to the library.
 */
import { observable } from "mobx";
import { observer } from "mobx-react-lite";
import { navService } from "../../console/navigation/nav_service";
import { router } from "../../console/router/console_router";
import { defineScreen, ScreenController } from "../../console/screen";
import { accountStore } from "../../core/account/account_store";
import type { Activity } from "../../core/records/activity";
import { isLtiSession } from "../../core/account/lti_launch";
import { LtiRedirectModal } from "../../console/learning_platform/lti_redirect_modal";
import { useText } from "../../strings";
import { ActivityEditor } from "../parts";
import type { EditedActivity } from "../requests";

/** A new activity for the teacher's own library. */
class CreateActivityController extends ScreenController {
  /**
   * Made once per controller, so the editor gets the same object when the screen renders again, as
   * it does when the flag below changes.
   */
  readonly activity: EditedActivity = {
    name: "",
    text: "",
    assigned_to_entire_class: true,
    library_audiences: { objects: ["author"] },
  };
  /**
   * Read once when the controller is made, while the class id is read at each render.
   */
  readonly orgId = accountStore.getUserOrgId();

  /** The learning platform waits in another window. */
  @observable accessor isSavedInLaunch = false;

  /** The library takes the place of the form, which would be empty for whoever goes back. */
  goOn = ({ prompt_id: promptId }: Activity): void => {
    // A launched session stays on this screen until the message is confirmed, which closes the
    // window. Otherwise an activity saved as "p1" leads to the teacher's library with "p1" in the
    // search.
    if (isLtiSession()) this.isSavedInLaunch = true;
    else router.location.setPath("/activities/library").setSearch({ my_library: true, promptId }).replace();
  };
}

export default defineScreen(
  CreateActivityController,
  observer(function CreateActivity({ controller }: { controller: CreateActivityController }) {
    const t = useText("ltiIntegration");
    return (
      <>
        <ActivityEditor
          title="Create New Activity"
          activity={controller.activity}
          classId={accountStore.getUserClassId()}
          orgId={controller.orgId}
          hasAddress
          onSaved={controller.goOn}
          onBack={() => (isLtiSession() ? window.close() : navService.goBack())}
        />
        {controller.isSavedInLaunch && (
          <LtiRedirectModal
            type="done"
            title={t("ltiIntegration:redirectModal.activitySaved")}
            onOkPressed={() => window.close()}
          />
        )}
      </>
    );
  }),
  {
    frame: { fillsWindow: true, windowTitle: { i18nKey: "windowTitles:teacher.createActivity" } },
  },
);

import { observable, runInAction } from "mobx";
import { observer } from "mobx-react-lite";
import { tellError } from "../../console/alerts/or_tell";
import { navService } from "../../console/navigation/nav_service";
import { router } from "../../console/router/console_router";
import { defineScreen, ScreenController } from "../../console/screen";
import { accountStore } from "../../core/account/account_store";
import { isLtiSession } from "../../core/account/lti_launch";
import { withSpinner } from "../../design/dialogs/ask";
import { LtiRedirectModal } from "../../console/learning_platform/lti_redirect_modal";
import { useText } from "../../strings";
import { ActivityEditor } from "../parts";
import { createPrompt, getNewPromptObject, type EditedActivity } from "../requests";

/** A new activity for the teacher's own library. */
class CreateActivityController extends ScreenController {
  readonly activity = getNewPromptObject(accountStore.authUser ?? undefined);
  readonly orgId = accountStore.getUserOrgId();

  /** The learning platform waits in another window. */
  @observable accessor isSavedInLaunch = false;

  /** Rejects after it has told of a failure: the editor stays open, with all that was typed. */
  save = async (activity: EditedActivity): Promise<void> => {
    try {
      const saved = await withSpinner("Saving Activity...", createPrompt(activity, undefined, this.orgId));
      if (isLtiSession()) {
        runInAction(() => (this.isSavedInLaunch = true));
        return;
      }
      router.location
        .setPath("/activities/library")
        .setSearch({ my_library: true, promptId: saved.prompt_id });
    } catch (error) {
      void tellError(error);
      throw error;
    }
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
          onSave={controller.save}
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

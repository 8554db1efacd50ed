import { observable, runInAction } from "mobx";
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { accountService } from "../../console/account/account_service";
import { alertService } from "../../console/alerts/alert_service";
import { tellError } from "../../console/alerts/or_tell";
import { SubmitButton } from "../../console/elements/submit_button";
import { post } from "../../core/api/request";
import { isMobileWebviewApp } from "../../core/environment/environment";
import type { AccountInfo } from "../../core/records/account_settings";
import { FileUpload, ImageCapture, ImageCaptureMobile, type FileVars, type ImageVars } from "../../media";
import { t } from "../../strings";
import type { AccountSettingsController } from "./account_settings_controller";
import styles from "./step.module.css";

class ProfilePhotoController {
  readonly imageVars = observable<ImageVars>({}, {}, { deep: false });
  readonly fileVars = observable<FileVars>({ fileTypes: [".jpg", ".png"] }, {}, { deep: false });
  @observable accessor isSaving = false;

  constructor(private readonly settings: AccountSettingsController) {}

  get #photo(): string | null | undefined {
    return this.fileVars.uploadData || this.imageVars.imageData;
  }

  get hasPhoto(): boolean {
    return Boolean(this.#photo);
  }

  savePhoto = async (): Promise<void> => {
    const photo = this.#photo;
    if (!photo || this.isSaving) return;
    const { accountSettingsData, orgId, userInfo } = this.settings;
    const { person_id } = userInfo;
    const isTeacher = accountSettingsData.menuType === "adminEditingTeacherSettings";
    const isHere = this.settings.watchStep();
    runInAction(() => (this.isSaving = true));
    try {
      const { url } = await post<{ url: string }>("/api/person/upload_profile_photo", {
        person_id,
        image_data: photo.slice(photo.indexOf(",") + 1),
      });
      this.settings.merge(
        await post<AccountInfo>("/api/person/set_profile_photo", {
          person_id,
          photo_id: url,
          org_id: isTeacher ? orgId : undefined,
        }),
      );
      void accountService.refreshDashboardInfo();
      alertService.flashSuccess("Photo Saved!", 1000);
      if (isHere()) this.settings.changeModalState(null);
    } catch (error) {
      void tellError(error);
    } finally {
      runInAction(() => (this.isSaving = false));
    }
  };
}

/** Takes or chooses the picture of the account. */
export default observer(function ProfilePhoto({ settings }: { settings: AccountSettingsController }) {
  const [controller] = useState(() => new ProfilePhotoController(settings));
  const [leave] = useState(() => {
    const isHere = settings.watchStep();
    return () => isHere() && settings.changeModalState(null);
  });
  const { fileVars, imageVars } = controller;
  return (
    <div className={styles.step}>
      {settings.currentModalState === "profileFileUpload" ? (
        <FileUpload fileVars={fileVars} />
      ) : isMobileWebviewApp() ? (
        <ImageCaptureMobile isModal imageVars={imageVars} onErrorFn={leave} />
      ) : (
        <ImageCapture isModal imageVars={imageVars} />
      )}
      <SubmitButton
        type="button"
        fullWidth={false}
        isBusy={controller.isSaving}
        disabled={!controller.hasPhoto}
        onClick={() => void controller.savePhoto()}
      >
        {t("common:savePhoto")}
      </SubmitButton>
    </div>
  );
});

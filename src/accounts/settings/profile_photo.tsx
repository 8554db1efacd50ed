import { observable } from "mobx";
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { refreshDashboardInfo } from "../../console/account/dashboard";
import { orTell } from "../../console/alerts/or_tell";
import { SubmitButton } from "../../console/elements/submit_button";
import { post } from "../../core/api/request";
import { isMobileWebviewApp } from "../../core/environment/environment";
import type { AccountInfo } from "../../core/records/account_settings";
import { OneAtATime } from "../../core/utils/one_at_a_time";
import { flash } from "../../design/dialogs/ask";
import { FileUpload, ImageCapture, ImageCaptureMobile, type FileVars, type ImageVars } from "../../media";
import { t } from "../../strings";
import type { AccountSettingsController } from "./account_settings_controller";
import styles from "./step.module.css";

class ProfilePhotoController {
  readonly imageVars = observable<ImageVars>({}, {}, { deep: false });
  readonly fileVars = observable<FileVars>({ fileTypes: [".jpg", ".png"] }, {}, { deep: false });
  readonly work = new OneAtATime();

  constructor(private readonly settings: AccountSettingsController) {}

  get #photo(): string | null | undefined {
    return this.fileVars.uploadData || this.imageVars.imageData;
  }

  get hasPhoto(): boolean {
    return Boolean(this.#photo);
  }

  savePhoto = (): void => {
    const photo = this.#photo;
    if (photo) void this.work.run(() => this.#save(photo));
  };

  async #save(photo: string): Promise<void> {
    const { page } = this.settings;
    const person = await orTell(this.#send(photo));
    if (!person) return;
    this.settings.merge(person);
    void refreshDashboardInfo();
    void flash("Photo Saved!", 1000);
    this.settings.finish(page);
  }

  async #send(photo: string): Promise<AccountInfo> {
    const { accountSettingsData, orgId, userInfo } = this.settings;
    const { person_id } = userInfo;
    const isTeacher = accountSettingsData.menuType === "adminEditingTeacherSettings";
    const { url } = await post<{ url: string }>("/api/person/upload_profile_photo", {
      person_id,
      image_data: photo.slice(photo.indexOf(",") + 1),
    });
    return post("/api/person/set_profile_photo", {
      person_id,
      photo_id: url,
      org_id: isTeacher ? orgId : undefined,
    });
  }
}

/** Takes or chooses the picture of the account. */
export default observer(function ProfilePhoto({ settings }: { settings: AccountSettingsController }) {
  const [controller] = useState(() => new ProfilePhotoController(settings));
  const { fileVars, imageVars } = controller;
  return (
    <div className={styles.step}>
      {settings.page === "profileFileUpload" ? (
        <FileUpload fileVars={fileVars} />
      ) : isMobileWebviewApp() ? (
        <ImageCaptureMobile
          isModal
          imageVars={imageVars}
          onErrorFn={() => settings.finish("profileCameraUpload")}
        />
      ) : (
        <ImageCapture isModal imageVars={imageVars} />
      )}
      <SubmitButton
        type="button"
        fullWidth={false}
        isBusy={controller.work.isBusy}
        disabled={!controller.hasPhoto}
        onClick={controller.savePhoto}
      >
        {t("common:savePhoto")}
      </SubmitButton>
    </div>
  );
});

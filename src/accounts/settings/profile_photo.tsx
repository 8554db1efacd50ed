/*
 * Takes a new profile photo from the camera or a file and saves it to the account on show. The
 * input components and the save button share one `Photo`: an input is given it to fill, and the
 * button is enabled once it has data. Saving uploads the image, assigns it to the person, merges
 * the answer into `settings` and then leaves the step.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { refreshDashboardInfo } from "../../console/account/dashboard";
import { orTell } from "../../console/alerts/or_tell";
import { SubmitButton } from "../../console/elements/submit_button";
import { post } from "../../core/api/request";
import { isMobileWebviewApp } from "../../core/environment/environment";
import type { AccountInfo } from "../../core/records/account_settings";
import { useOneAtATime } from "../../core/utils/one_at_a_time";
import { flash } from "../../design/dialogs/ask";
import { FileUpload, ImageCapture, ImageCaptureMobile, Photo } from "../../media";
import { t } from "../../strings";
import type { AccountSettingsController } from "./account_settings_controller";
import styles from "./step.module.css";

/** Takes or chooses the picture of the account. */
export default observer(function ProfilePhoto({ settings }: { settings: AccountSettingsController }) {
  // Created once per mount, so a rerender doesn't lose the picture.
  const [photo] = useState(() => new Photo());
  const saving = useOneAtATime();
  const save = async () => {
    // Read before the wait, so that `finish` names the step in which the save began even if the
    // page has changed since.
    const { page } = settings;
    // `photo.data` is set here because the button stays disabled without it.
    const person = await saving.run(() => orTell(sendPhoto(photo.data!, settings)));
    // Without a person in the answer the step stays open with its picture, and one can save again.
    if (!person) return;
    settings.merge(person);
    void refreshDashboardInfo();
    void flash("Photo Saved!", 1000);
    settings.finish(page);
  };
  return (
    <div className={styles.step}>
      {settings.page === "profileFileUpload" ? (
        <FileUpload photo={photo} />
      ) : isMobileWebviewApp() ? (
        <ImageCaptureMobile isModal photo={photo} onErrorFn={() => settings.finish("profileCameraUpload")} />
      ) : (
        <ImageCapture isModal photo={photo} />
      )}
      <SubmitButton
        type="button"
        fullWidth={false}
        isBusy={saving.isBusy}
        disabled={!photo.data}
        onClick={() => void save()}
      >
        {t("common:savePhoto")}
      </SubmitButton>
    </div>
  );
});

async function sendPhoto(image_data: string, settings: AccountSettingsController): Promise<AccountInfo> {
  const { accountSettingsData, orgId, userInfo } = settings;
  const { person_id } = userInfo;
  const isTeacher = accountSettingsData.menuType === "adminEditingTeacherSettings";
  // Two requests in a fixed order: the first stores the image and answers with its `url`, which
  // the second needs as `photo_id`. If the first fails, the second isn't sent and the account
  // keeps its photo.
  const { url } = await post<{ url: string }>("/api/person/upload_profile_photo", { person_id, image_data });
  return post("/api/person/set_profile_photo", {
    person_id,
    photo_id: url,
    org_id: isTeacher ? orgId : undefined,
  });
}

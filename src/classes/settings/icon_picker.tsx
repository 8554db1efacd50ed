/*
 * Shows one of two views: the upload form while the photo has a source, otherwise the icons to
 * choose from with an upload button below. Saving an uploaded photo only puts it in front of the
 * choices. The class itself changes when one of them is chosen, and onSaved runs after that edit
 * has answered. Both requests go through the same run, so they share one busy state.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { orTell } from "../../console/alerts/or_tell";
import { classDataManager } from "../../console/data/class_data_manager";
import { Show } from "../../console/elements/show";
import { get, post } from "../../core/api/request";
import type { RecordList } from "../../core/records/account";
import type { PersonIcon } from "../../core/records/class_students";
import { useLoaded } from "../../core/store/use_loaded";
import { Button } from "../../design/core/button";
import { useOneAtATime } from "../../core/utils/one_at_a_time";
import { FileUpload, Photo } from "../../media";
import { t } from "../../strings";
import { IconChoice, type IconOption } from "../pictures/icon_choice";

interface IconPickerProps {
  classId: string;
  /** The id of an icon, or the address of a photo. */
  current?: string;
  themeColor?: string;
  onSaved: () => void;
}

/** An icon or a photo for the class. A photo that is uploaded here isn't chosen yet. */
export const IconPicker = observer(function IconPicker({
  classId,
  current,
  themeColor,
  onSaved,
}: IconPickerProps) {
  const icons = useLoaded(() => get<RecordList<PersonIcon>>("/api/class/icons", { class_id: classId }));
  const [photos, setPhotos] = useState<readonly IconOption[]>([]);
  // The function makes the photo once per mounted picker. Passing new Photo() itself would build
  // another one at each render.
  const [photo] = useState(() => new Photo());
  const { isBusy, run } = useOneAtATime();

  const choose = async ({ id }: IconOption) => {
    if (await run(() => orTell(classDataManager.edit(classId, { icon_id: id })))) onSaved();
  };
  const savePhoto = async () => {
    const params = { class_id: classId, image_data: photo.data };
    const reply = await run(() => orTell(post<{ url: string }>("/api/class/upload_icon_photo", params)));
    // Without a reply the photo stays as it is, so it can be sent again without picking the file
    // anew.
    if (!reply) return;
    photo.clear();
    // A photo has no icon id, so its address serves as one, and choose sends that as icon_id. The
    // list lives only as long as the picker is mounted.
    setPhotos([{ id: reply.url, url: reply.url, name: "Custom Class Icon" }, ...photos]);
  };

  if (photo.source) {
    return (
      <>
        <FileUpload photo={photo} errorFn={() => photo.clear()} />
        <Button
          variant="contained"
          color="secondary"
          isBusy={isBusy}
          disabled={!photo.data}
          onClick={() => void savePhoto()}
        >
          {t("common:savePhoto")}
        </Button>
      </>
    );
  }
  return (
    <>
      <Show loaded={icons}>
        {({ objects }) => (
          <IconChoice
            label="Choose Class Icon"
            color={themeColor}
            icons={[
              ...photos,
              ...objects.map(({ icon_id, display_name, thumbnail_url }) => ({
                id: icon_id,
                name: display_name,
                url: thumbnail_url,
              })),
            ]}
            current={current}
            onChoose={(icon) => void choose(icon)}
          />
        )}
      </Show>
      <Button variant="outlined" color="primary" isBusy={isBusy} onClick={() => (photo.source = "file")}>
        Upload Image
      </Button>
    </>
  );
});

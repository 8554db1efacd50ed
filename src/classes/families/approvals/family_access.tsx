/*
 * Stands between a teacher and the invitations of a class that families can't see yet. It loads
 * the class and then goes one of three ways: without a class the dialog closes, with access
 * already on the invitations open at once, and otherwise the reasons appear with a button that
 * turns access on. Turning it on leads to the same invitations.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useEffectEvent, useState } from "react";
import { orTell } from "../../../console/alerts/or_tell";
import { HELP_CENTER_URLS } from "../../../console/constants/links";
import { classDataManager, type CachedClass } from "../../../console/data/class_data_manager";
import { ModalHeader } from "../../../console/elements/modal_header";
import { Button } from "../../../design/core/button";
import { CircularProgress } from "../../../design/core/circular_progress";
import { DialogContent } from "../../../design/core/dialog";
import { Link } from "../../../design/core/link";
import { useOneAtATime } from "../../../core/utils/one_at_a_time";
import type { OpenDialog } from "../../../design/dialogs/open_dialog";
import { drawing } from "../../../design/pictures/picture_address";
import { t } from "../../../strings";
import { openFamilyInviteScreen } from "../open_invite_screen";
import styles from "./family_access.module.css";

interface Props {
  dialog: OpenDialog;
  classId: string;
}

/** Opens a class to families before they are invited: they would come to nothing. */
export default observer(function FamilyAccess({ dialog, classId }: Props) {
  // Set only for a class whose access is still off. Until then the dialog shows its loading state,
  // which also covers the moment before it closes or hands over.
  const [classInfo, setClassInfo] = useState<CachedClass>();
  const opening = useOneAtATime();
  // An effect event sees the dialog of the latest render without being a dependency, so a new
  // dialog object doesn't load the class again.
  const take = useEffectEvent((info: CachedClass | undefined) => {
    if (!info) dialog.dismiss();
    else if (info.parent_access) openFamilyInviteScreen(info);
    else setClassInfo(info);
  });
  // The flag belongs to one run of the effect. When the class changes or the dialog goes, a late
  // answer of the old run is ignored: it would otherwise open invitations for a class that nobody
  // is looking at.
  useEffect(() => {
    let isHere = true;
    void orTell(classDataManager.load(classId)).then((info) => isHere && take(info));
    return () => {
      isHere = false;
    };
  }, [classId]);

  // The invitations open with the class that the edit returned, not with the one loaded before,
  // whose access was off. Where the edit fails, the dialog stays as it is and the button can be
  // pressed again.
  const turnOn = async () => {
    const edit = () => classDataManager.edit(classId, { parent_access: "1" });
    const changed = await opening.run(() => orTell(edit()));
    if (changed) openFamilyInviteScreen(changed);
  };

  // The sentence with the number is left out at 0, which also stands for a class that isn't
  // loaded.
  const count = classInfo?.num_with_access ?? 0;
  return (
    <>
      <ModalHeader title={classInfo ? "Invite Parents & Families" : "Loading Class"} />
      <DialogContent className={styles.body}>
        {!classInfo && <CircularProgress aria-label="Loading" />}
        {classInfo && (
          <>
            <h3>Help families connect to their child’s learning!</h3>
            <img src={drawing("families")} alt="" />
            <ul className={styles.reasons}>
              <li>- Families see all posts in their child’s journal</li>
              <li>- Families get notified about new posts</li>
              <li>- Teachers can privately message families</li>
            </ul>
            {count > 0 && <p>{t("families:confirmEnableFamilyAccess", { count })}</p>}
            <Button
              variant="contained"
              color="success"
              disabled={opening.isBusy}
              onClick={() => void turnOn()}
            >
              Turn on Family Access
            </Button>
            <Link href={HELP_CENTER_URLS.inviteFamilies} target="_blank">
              Learn more
            </Link>
          </>
        )}
      </DialogContent>
    </>
  );
});

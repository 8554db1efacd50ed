/*
 * Shows the links of one activity, either for the students of a class or for other teachers. One
 * loaded reply holds the student link, the share link and the embed code, and `isForStudents`
 * decides which of them are shown. The student view has a button that turns to the teacher view in
 * the same dialog, title included; nothing here turns back.
 */
import { useState } from "react";
import { ModalHeader } from "../../console/elements/modal_header";
import { Show } from "../../console/elements/show";
import type { Activity } from "../../core/records/activity";
import { useLoaded } from "../../core/store/use_loaded";
import { getAdjustedImageUrl } from "../../core/utils/resizable_image_url";
import { ButtonBase } from "../../design/core/button_base";
import { DialogContent } from "../../design/core/dialog";
import { TextField } from "../../design/core/text_field";
import { pictureItemOf } from "../card/activity_card";
import { getSharedLinks } from "../library_requests";
import { CopyLine, SocialLinks } from "./link_lines";
import styles from "./sharing.module.css";

interface ActivityLinksDialogProps {
  activity: Activity;
  /** Students of the class get to their answer; other teachers may save the activity. */
  reader: "students" | "teachers";
}

export default function ActivityLinksDialog({ activity, reader }: ActivityLinksDialogProps) {
  const links = useLoaded(() => getSharedLinks(activity.prompt_id));
  // `reader` sets only the starting view. After the first render the state rules, so a later
  // change of the prop would not switch the dialog.
  const [isForStudents, setForStudents] = useState(reader === "students");
  return (
    <>
      <ModalHeader title={isForStudents ? "Student Link" : "Get Teacher Share Link"} />
      <DialogContent className={styles.lines}>
        <Show loaded={links}>
          {({ link, embedCode, student_link }) =>
            isForStudents ? (
              <>
                <h3>Share a link to this activity with students in your class.</h3>
                <p>
                  This link will take students to complete the activity, or to their response if they’ve
                  already completed it. Use this link in an announcement, email, Google Rozoruviv or another
                  LMS.
                </p>
                <CopyLine name="Student Activity" text={student_link} />
                <p>
                  Want to share this activity with other teachers?{" "}
                  <ButtonBase className={styles.action} onClick={() => setForStudents(false)}>
                    Get a teacher share link instead.
                  </ButtonBase>
                </p>
              </>
            ) : (
              <>
                <Summary activity={activity} />
                <SocialLinks link={link} />
                <LinkField label="Share link:" value={link} />
                <LinkField label="Embed code:" value={embedCode} />
              </>
            )
          }
        </Show>
      </DialogContent>
    </>
  );
}

function Summary({ activity }: { activity: Activity }) {
  // Either step may give nothing: no picture item, or an item without an image key. The summary
  // then shows its text alone.
  const picture = pictureItemOf(activity)?.main_image_resize_key;
  return (
    <div className={styles.summary}>
      {picture && <img src={getAdjustedImageUrl(picture, 200, 200, true)} alt="" />}
      <p>
        Share <bdi>{activity.name}</bdi> with other teachers and allow them to save it to their own Activity
        Library. No student responses will be shared.
      </p>
    </div>
  );
}

/** One press takes the whole text, ready to be copied. */
function LinkField(props: { label: string; value: string }) {
  // `readOnly` keeps the text from being changed but still lets it be selected, which `disabled`
  // would not reliably do. The handler comes after the spread props, so a caller can't replace it.
  return <TextField {...props} readOnly fullWidth onClick={({ currentTarget }) => currentTarget.select()} />;
}

/*
 * Lists the ways to pass an activity or lesson on, each as a line of its own. Permissions on the
 * activity decide about the libraries and the links, and the account's writable audiences decide
 * about the editorial settings. Publishing, settings and emailing open further dialogs, while the
 * links are loaded and shown here. The exit button closes with the activity that was passed in.
 */
import { observer } from "mobx-react-lite";
import { accountSession } from "../../console/account/account_session";
import { hasDistrictActivityLibrary } from "../../console/account/districts";
import { accountStore } from "../../core/account/account_store";
import { ExitButton } from "../../console/elements/exit_button";
import { ModalHeader } from "../../console/elements/modal_header";
import { Show } from "../../console/elements/show";
import { flagStore } from "../../core/flags/flag_store";
import type { Activity } from "../../core/records/activity";
import { useLoaded } from "../../core/store/use_loaded";
import { DialogContent } from "../../design/core/dialog";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { useText } from "../../strings";
import { openEditorialSettings, openPublishing, openShareWithTeachers } from "../dialogs";
import { isLesson, isOwn } from "../card/card_texts";
import { getSharedLinks } from "../library_requests";
import { CopyLine, ShareLine, SocialLinks } from "./link_lines";
import styles from "./sharing.module.css";

interface ShareDialogProps {
  dialog: OpenDialog<Activity>;
  activity: Activity;
  shareType?: "activity" | "freeTeacherLesson" | "paidTeacherLesson";
}

/** Passes an activity or a lesson on to other teachers. Closes with the activity as it is then. */
export default observer(function ShareDialog({ dialog, activity, shareType = "activity" }: ShareDialogProps) {
  const t = useText("assignActivity");
  // Either sign is enough. With the default `shareType` of "activity", a record that is itself a
  // lesson still gets the lesson wording, and a lesson type wins whatever the record says.
  const isWholeLesson = shareType !== "activity" || isLesson(activity);
  return (
    <>
      <ModalHeader
        title={
          isWholeLesson
            ? t("assignActivity:shareLessonModalTitle")
            : accountStore.currentRole === "org_admin"
              ? "Share With"
              : t("assignActivity:shareActivityModalTitle")
        }
      >
        <ExitButton onClick={() => dialog.close(activity)} />
      </ModalHeader>
      <DialogContent className={styles.lines}>
        <div>
          <h3>
            {isWholeLesson
              ? t("assignActivity:shareFreeTeacherLessonHeader")
              : t("assignActivity:shareActivityHeader")}
          </h3>
          <p>{t("assignActivity:shareActivitySubheader")}</p>
        </div>
        <Libraries activity={activity} />
        {activity.permissions?.can_get_share_link && <Links activity={activity} />}
        {accountSession.writableLibraryAudiences?.includes("kivora_content") && (
          <ShareLine
            title="Editorial Settings"
            action="Manage"
            aria-label="Manage Editorial Settings"
            onClick={() => openEditorialSettings({ activity })}
          >
            Add this activity to the lessons content library, and manage its other settings.
          </ShareLine>
        )}
      </DialogContent>
    </>
  );
});

/**
 * An observer of its own, since the one around the dialog follows only what is read in the
 * dialog's own render, not in that of its children.
 */
const Libraries = observer(function Libraries({ activity }: { activity: Activity }) {
  // An activity without permissions falls back to an empty object, so both flags are undefined and
  // neither line is shown.
  const { can_submit_to_community_library, can_share_to_org_library } = activity.permissions ?? {};
  const hasDistrict = hasDistrictActivityLibrary();
  // Used only where there is no district library. An administrator of two schools reads "at your
  // selected Schools", one with a single school or none "at your school".
  const schools = accountStore.adminOrgSummaryList.length > 1 ? "at your selected Schools" : "at your school";
  // Serves as the visible title and as the button's label, because "Share" alone would not tell a
  // screen reader which library is meant. It reads "Share to School & District Libraries" or
  // "Share to School Library".
  const title = `Share to School ${hasDistrict ? "& District Libraries" : "Library"}`;
  return (
    <>
      {can_submit_to_community_library && (
        <ShareLine
          title="Share to Community Library"
          action="Share"
          aria-label="Share to Community Library"
          onClick={() => openPublishing({ activity, place: "community" })}
        >
          Any teacher using Kivora will be able to view and use this activity.
        </ShareLine>
      )}
      {can_share_to_org_library && (
        <ShareLine
          title={title}
          action="Share"
          aria-label={title}
          onClick={() => openPublishing({ activity, place: "schools" })}
        >
          {`Other teachers ${hasDistrict ? "at your selected Schools or District" : schools} will be able to use this activity.`}
        </ShareLine>
      )}
    </>
  );
});

/**
 * A component of its own because it loads through a hook, which can't be called conditionally. The
 * dialog renders it only with the permission to get a share link, so no links are requested
 * otherwise. The email line stands outside `Show` and doesn't depend on the links.
 */
function Links({ activity }: { activity: Activity }) {
  // Whatever isn't the teacher's own counts as public, and the request for the links is told so.
  const isPublic = !isOwn(activity);
  const links = useLoaded(() => getSharedLinks(activity.prompt_id, isPublic));
  return (
    <>
      {flagStore.isOn("explicit-send-activity") && (
        <ShareLine
          title="Email to Teachers"
          action="Select Teachers"
          onClick={() => openShareWithTeachers({ activity, cta: "kva1_explicit" })}
        />
      )}
      <Show loaded={links}>
        {({ link, embedCode }) => (
          <>
            <SocialLinks link={link} />
            <CopyLine name="Teacher" text={link} />
            <CopyLine name="Activity" text={embedCode} title="Get Activity Embed Code" />
          </>
        )}
      </Show>
    </>
  );
}

/*
 * Warns what the removal of a teacher from a school brings with it, and carries it out once
 * confirmed. A summary is loaded first and handed to the warning, whose button starts the removal.
 * That asks once more, posts the request, and then writes the reply into the account data of the
 * settings before the next page opens. Whether the teacher has other schools too changes the
 * wording of both the warning and the dialog.
 */
import { runInAction } from "mobx";
import { orTell } from "../../console/alerts/or_tell";
import { Show } from "../../console/elements/show";
import { get, post } from "../../core/api/request";
import { buildSettings } from "../../core/build_settings";
import type { RemovedTeacher, TeacherRemoval } from "../../core/records/school_people";
import { useLoaded } from "../../core/store/use_loaded";
import { Button } from "../../design/core/button";
import { Link } from "../../design/core/link";
import { ask } from "../../design/dialogs/ask";
import { isolated } from "../../strings";
import type { AccountSettingsController } from "./account_settings_controller";
import styles from "./step.module.css";

const Support = () => (
  <Link href={buildSettings.supportRequestUrl} target="_blank">
    Kivora Support
  </Link>
);

type Props = { settings: AccountSettingsController };

export default function RemoveTeacherWarning({ settings }: Props) {
  const { orgId, userInfo } = settings;
  const params = { org_id: orgId, teacher_id: userInfo.person_id };
  // Asks with the same two ids that the removal posts later, so the summary and the removal
  // concern the same teacher and school.
  const removal = useLoaded(() => get<TeacherRemoval>("/api/org/get_teacher_removal_summary", params));
  // The fields of the summary become props of the warning, which therefore is only drawn with a
  // loaded summary in hand.
  return <Show loaded={removal}>{(summary) => <Warning settings={settings} {...summary} />}</Show>;
}

/** What a teacher loses with their school, and their classes with them. */
function Warning({ settings, class_count, classes_in_need }: Props & TeacherRemoval) {
  const { display_name } = settings.userInfo;
  // Decides both whether the item about new codes appears and how it is worded: 0 leaves it out, 1
  // gives "1 class needs", 3 gives "3 classes need". The comparison with 0 further down matters,
  // as React would print a bare 0.
  const { length } = classes_in_need;
  return (
    <div className={styles.step}>
      <div className={styles.words}>
        <p>
          {teachesElsewhere(settings)
            ? `${display_name} is currently teaching at this school.`
            : `${display_name} is currently teaching ${class_count === 1 ? "1 class" : `${class_count} classes`} associated with this school.`}
        </p>
        <p>Removing this teacher means that:</p>
        <ul>
          <li>Their classes and student work will remain associated with your school.</li>
          <li>They will lose access to all classes in this school that they are currently teaching.</li>
          {length > 0 && (
            <li>
              {length === 1 ? "1 class needs" : `${length} classes need`} new codes and family invitations
              from you or from another teacher: {classes_in_need.map(isolated).join(", ")}. Those that they
              have given out there will end, and devices that came in by them are signed out.
            </li>
          )}
        </ul>
        <p>
          <strong>
            {display_name} will permanently lose access to these classes. THIS CANNOT BE UNDONE.
          </strong>
        </p>
        <p>
          If you want to remove this teacher and their classes, please contact <Support />
        </p>
      </div>
      <Button variant="contained" color="error" onClick={() => void removeTeacherFromOrg(settings)}>
        Remove Teacher from School
      </Button>
    </div>
  );
}

/**
 * One id isn't enough, nor is a missing list, which counts as empty. Two ids or more give true.
 */
function teachesElsewhere({ userInfo }: AccountSettingsController): boolean {
  return (userInfo.org_teaches_orgs_ids ?? []).length > 1;
}

async function removeTeacherFromOrg(settings: AccountSettingsController): Promise<void> {
  const { accountSettingsData, orgId, userInfo } = settings;
  // Only a teacher without another school is said to lose the Campus features. The text starts
  // with a space because it is joined straight onto the sentence before it.
  const losses = teachesElsewhere(settings) ? "" : " and Kivora Campus features";
  const isCertain = await ask({
    title: "Permanently Remove Teacher from School?",
    message: (
      <>
        This teacher will permanently lose access to their classes at your school{losses}. This cannot be
        undone. If you also want to remove this teacher's classes, please contact <Support />.
      </>
    ),
    ok: "Remove Teacher",
    tone: "DANGER",
  });
  if (!isCertain) return;
  const params = { org_id: orgId, teacher_id: userInfo.person_id };
  const reply = await settings.once(() =>
    orTell(post<RemovedTeacher>("/api/org/remove_teacher_from_school_and_classes", params)),
  );
  // Without a reply nothing is changed here, and the warning stays open for another try.
  if (!reply) return;
  // What follows an `await` no longer belongs to a MobX action, so the changes need one of their
  // own. It also lets observers see them together: the next page never shows without the classes
  // from the reply.
  runInAction(() => {
    accountSettingsData.settingsEdited = true;
    accountSettingsData.updatedClasses = reply.classes.objects;
    accountSettingsData.classesAdminIsTeacherOn = reply.admin_classes;
    // The user may have gone to another page while the request ran, and isn't pulled away from it.
    // The data above is updated in either case.
    if (settings.page === "removeTeacherWarning") settings.open("teacherRemoved");
  });
}

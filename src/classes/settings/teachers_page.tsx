/*
 * Lists the teachers of a class and lets one invite another by mail or by link, or remove one. The
 * typed address lives in the edited field of the shared SettingsModel, so the form and
 * mailInvitation read the same text. Making a link and removing a teacher both go through
 * model.once, and their controls are disabled while model.isBusy holds. Removal changes the local
 * class data after the server has agreed, and leads away from the dialog when people have removed
 * themselves.
 */
import { observer } from "mobx-react-lite";
import { orTell } from "../../console/alerts/or_tell";
import { classDataManager } from "../../console/data/class_data_manager";
import { CheckedForm, FormField } from "../../console/elements/checked_form";
import { ActionRow, SettingsSection } from "../../console/elements/settings_rows";
import { SubmitButton } from "../../console/elements/submit_button";
import { navService } from "../../console/navigation/nav_service";
import { router } from "../../console/router/console_router";
import { watchPlace } from "../../console/router/watch_place";
import { accountStore } from "../../core/account/account_store";
import { post } from "../../core/api/request";
import type { ClassTeacher } from "../../core/records/class_info";
import { validateEmail } from "../../core/shared/validate_email";
import { Button } from "../../design/core/button";
import { Link } from "../../design/core/link";
import { ask, flash, tell, withSpinner } from "../../design/dialogs/ask";
import { isolated } from "../../strings";
import { lostWith } from "../coteachers/class_teachers";
import { refreshDashboard } from "../refresh_dashboard";
import styles from "./settings.module.css";
import type { SettingsModel } from "./settings_model";

type Props = { model: SettingsModel };

/** Teachers invite each other; in schools administrators add them. */
export const TeachersPage = observer(function TeachersPage({ model }: Props) {
  const { info, isAdministrator } = model;
  // The school in the route comes first, and the class's own is the fallback.
  const orgId = router.current?.params.orgId ?? info.org_id;
  // Copied before sorting, because sort works in place and would otherwise reorder the array held
  // in the class record during a render.
  const teachers = [...(info.teachers?.objects ?? [])].sort((one, other) =>
    one.display_name.localeCompare(other.display_name),
  );
  return (
    <>
      {isAdministrator && orgId && (
        <p className={styles.note}>
          Add teachers who are already part of your school to new classes from the{" "}
          <a href={`#/org/${encodeURIComponent(orgId)}?view=teachers`}>Teachers tab</a>.
        </p>
      )}
      <InviteTeacher model={model} />
      <SettingsSection title="Current teachers">
        <ul>
          {teachers.map((teacher) => (
            <ActionRow
              key={teacher.person_id}
              actions={
                <Button
                  color="error"
                  disabled={model.isBusy}
                  aria-label={`Remove ${teacher.display_name}`}
                  onClick={() => void removeTeacher(model, teacher)}
                >
                  Remove
                </Button>
              }
            >
              {teacher.display_name} ({teacher.email})
            </ActionRow>
          ))}
        </ul>
      </SettingsSection>
    </>
  );
});

/**
 * The address is trimmed for the check just as mailInvitation trims it for sending, so a space at
 * either end neither fails the check nor reaches the server.
 */
const InviteTeacher = observer(function InviteTeacher({ model }: Props) {
  return (
    <CheckedForm className={styles.invite} onSubmit={() => mailInvitation(model)}>
      <FormField
        type="email"
        autoFocus
        required
        label="Enter the teacher's email you would like to invite:"
        placeholder="Teacher email address"
        errorMessage="Invalid email address"
        isWrong={!validateEmail(model.field.edited.text.trim())}
        value={model.field.edited.text}
        onChange={(text) => model.field.change({ text })}
      />
      <SubmitButton>Invite teacher</SubmitButton>
      <p className={styles.note}>
        If your co-teacher is having trouble receiving our email,{" "}
        <Link disabled={model.isBusy} onClick={() => void showLink(model)}>
          click here to generate a co-teacher invite link
        </Link>
        .
      </p>
      <p className={styles.note}>
        All teachers have the same permissions. For example, teachers you invite will be able to approve
        items, invite and approve parents, and edit or delete items.
      </p>
    </CheckedForm>
  );
});

/**
 * Sends the address in the field, with the display name of the current user as inviter, which is
 * undefined when there is no current user.
 */
async function mailInvitation(model: SettingsModel): Promise<void> {
  const to_address = model.field.edited.text.trim();
  const inviter = accountStore.currentUser?.display_name;
  const request = post("/api/class/send_invite_coteacher_email", {
    class_id: model.classId,
    to_address,
    inviter,
  });
  if (!(await orTell(request))) return;
  // Reached only when the request went through; after a failure the typed address stays in the
  // field to be corrected or sent again.
  model.field.undo();
  await flash("Invite Sent!", 3500);
}

async function showLink(model: SettingsModel): Promise<void> {
  // A function rather than a started request: post is called when model.once runs its callback,
  // not before.
  const request = () =>
    post<{ invite_url: string }>("/api/class/generate_invite_coteacher_link", { class_id: model.classId });
  const reply = await model.once(() => orTell(request()));
  if (!reply) return;
  await tell({
    title: "Co-teacher Invite Link",
    message: (
      <>
        <p>Send this link to your co-teacher: {reply.invite_url}</p>
        <p>This link can only be used once and will expire one week from today.</p>
      </>
    ),
    isWide: true,
  });
}

/**
 * Asks first, then removes on the server, then locally. An unsure answer or a failed request ends
 * it with the local list untouched.
 */
async function removeTeacher(model: SettingsModel, teacher: ClassTeacher): Promise<void> {
  const { person_id, display_name, is_helper } = teacher;
  const { classId, dialog, info } = model;
  // One paragraph for most removals. When a helper is removed by somebody else, the text of
  // lostWith follows as a second one, after a blank line.
  const words = [`${isolated(display_name)} will no longer have access to this class.`];
  // What others have given out is the class's when they leave it.
  if (is_helper && person_id !== accountStore.personId) words.push(lostWith(info.name));
  const isSure = await ask({
    title: `Remove ${display_name} from class?`,
    message: words.join("\n\n"),
    ok: "Remove Teacher",
    tone: "DANGER",
  });
  if (!isSure) return;
  // Taken before the request, so that the check at the end refers to the place where the removal
  // began, even if the user has moved on during the waits.
  const isHere = watchPlace();
  const request = () => post("/api/class/remove_teacher", { class_id: classId, teacher_id: person_id });
  if (!(await model.once(() => orTell(request())))) return;
  classDataManager.removeTeacher(classId, person_id);
  // After removing a colleague the dialog stays open on the shortened list. The steps below are
  // for people who have removed themselves.
  if (person_id !== accountStore.personId) return;
  // The class is no longer theirs, whatever becomes of the menus.
  await withSpinner("", refreshDashboard());
  dialog.dismiss();
  // Whoever has gone elsewhere in the meantime is left there.
  if (isHere()) navService.goToAccountHome();
}

/*
 * Lists a student's family members, open invitations among them, and removes them one at a time.
 * remove asks first, then posts to the service, and on success takes the entry out of the
 * student's own record; as the component observes that record, the list redraws without loading
 * again.
 */
import { observer } from "mobx-react-lite";
import { orTell } from "../../console/alerts/or_tell";
import { ActionRow, SettingsSection } from "../../console/elements/settings_rows";
import { post } from "../../core/api/request";
import type { RecordList } from "../../core/records/account";
import type { StudentFamilyMember } from "../../core/records/class_info";
import { trackScreenEvent } from "../../core/tracking/analytics";
import { Button } from "../../design/core/button";
import { CircularProgress } from "../../design/core/circular_progress";
import { useOneAtATime } from "../../core/utils/one_at_a_time";
import { ask } from "../../design/dialogs/ask";
import { t } from "../../strings";

interface StudentFamilyListProps {
  /** Observable: who is removed goes from its list. */
  student: { person_id: string; parents?: RecordList<StudentFamilyMember> };
  /** Whose teachers or administrators change it. */
  place: { class_id: string } | { org_id: string };
}

/** The family of one student, in the settings of a class or school. */
export const StudentFamilyList = observer(function StudentFamilyList({
  student,
  place,
}: StudentFamilyListProps) {
  const { isBusy, run } = useOneAtATime();
  const members = student.parents?.objects ?? [];

  const remove = async (member: StudentFamilyMember) => {
    trackScreenEvent("clickRemoveFamilyMemberFromClass", "classSettings");
    const { person_id: parent_id, family_invite_id, display_name } = member;
    // An entry with a family_invite_id is an invitation that can simply be revoked, so the
    // question leaves out the two warnings about what removing a connected person means.
    const effects = family_invite_id ? [] : [t("families:removalReach"), t("families:homeCodeStays")];
    const question = {
      message: [`Remove ${display_name}?`, ...effects].join("\n\n"),
      ok: "Remove Family Member",
      tone: "DANGER",
    } as const;
    if (isBusy || !(await ask(question))) return;
    // place adds either class_id or org_id to the request, which tells the service where the
    // removal applies. Revoking needs just the invitation's id.
    const isDone = await run(() =>
      orTell(
        family_invite_id
          ? post("/api/invite/family/revoke", { family_invite_id })
          : post("/api/class/remove_parent", { ...place, parent_id, student_id: student.person_id }),
      ),
    );
    // After a failure the entry stays in the list, in step with the service.
    if (!isDone) return;
    // Filters the list as it is now, after the waiting, and compares by identity, so invitations
    // and members need no common id.
    student.parents!.objects = student.parents!.objects.filter((other) => other !== member);
  };

  if (!members.length) return <p>No connected family members.</p>;
  return (
    <SettingsSection title="Family Member Name">
      {isBusy && <CircularProgress aria-label="Loading" />}
      <ul aria-busy={isBusy}>
        {members.map((member) => {
          // The invitation's contact goes before the account's email. It is left out where it
          // equals the name, so that an invitation named by its contact doesn't show it twice.
          const contact = member.invite_contact_info ?? member.email;
          return (
            <ActionRow
              key={member.family_invite_id ?? member.person_id}
              actions={
                <Button
                  color="error"
                  disabled={isBusy}
                  aria-label={`Remove from class: ${member.display_name}`}
                  onClick={() => void remove(member)}
                >
                  Remove from class
                </Button>
              }
            >
              {member.display_name}
              {contact !== member.display_name && <small>{contact}</small>}
            </ActionRow>
          );
        })}
      </ul>
    </SettingsSection>
  );
});

/*
 * Draws one student's row: picture and name, those already invited with status and menu, and the
 * inputs for further contacts. A choice in the menu asks for confirmation where something is lost,
 * then goes to the controller, which changes the invitations in the StudentFamily; as observers
 * the parts redraw from there. Typing goes directly to the ContactField, whose shownStatus decides
 * on the warning or the mark for a valid contact.
 */
import { observer } from "mobx-react-lite";
import { FamilyInviteStatus, InviteFamilyCreateError } from "../../../core/records/enums";
import type { FamilyInvite } from "../../../core/records/family";
import { Avatar } from "../../../design/core/avatar";
import { Link } from "../../../design/core/link";
import { joinClasses } from "../../../design/core/join_classes";
import { TextField } from "../../../design/core/text_field";
import { ask } from "../../../design/dialogs/ask";
import { MoreOptionsMenu, type MoreOptionsMenuAction } from "../../../design/inputs/more_options_menu";
import { ImageAssets } from "../../../design/pictures/image_assets";
import { t } from "../../../strings";
import type { ContactField } from "./contact_field";
import type { InviteFamiliesController } from "./invite_families_controller";
import { pasteWithoutBlanks } from "./paste_without_blanks";
import type { StudentFamily } from "./student_family";
import styles from "./student_row.module.css";

const { Icons } = ImageAssets;

interface RowProps {
  controller: InviteFamiliesController;
  family: StudentFamily;
}

/** A student beside those who are invited, with an input for one more. */
export const StudentRow = observer(function StudentRow({ controller, family }: RowProps) {
  const { first_name, last_name, display_name, profile_photo_id, profile_photo_url } = family.student;
  // The inputs count towards the limit as well as the invitations, even while they are empty. If
  // the limit is ten, nine pending invitations and one open input make the link give way to the
  // note.
  const { invites, fields, canAddAnother } = family;
  // Only a real picture gets the frame; "use_initials" in place of a photo id means that there is
  // none, even where an address is given.
  const isFramed = profile_photo_url && profile_photo_id !== "use_initials";
  // Trimming removes the blank that a missing part leaves: "Ana" without a last name gives "Ana "
  // and then "Ana". If both parts are missing the result is empty, and || rather than ?? lets
  // display_name take over.
  const name = `${first_name ?? ""} ${last_name ?? ""}`.trim() || display_name;
  return (
    <li className={styles.row} data-testid=":student-invites-row">
      <div className={styles.student}>
        <Avatar src={profile_photo_url} imageOnly className={isFramed ? styles.framed : undefined} />
        <span className={styles.name} dir="auto">
          {name}
        </span>
      </div>
      <div className={styles.contacts}>
        {invites.map((invite) => (
          <Invited
            key={invite.family_invite_id ?? invite.family_member_id}
            controller={controller}
            family={family}
            invite={invite}
          />
        ))}
        {fields.map((field) => (
          <ContactInput key={field.key} field={field} student={name} />
        ))}
        {canAddAnother && (
          <Link
            testId=":add-family-member-button"
            aria-label={`+ Add Another Family Member: ${name}`}
            className={styles.add}
            onClick={() => controller.addField(family)}
          >
            + Add Another Family Member
          </Link>
        )}
        {!canAddAnother && (
          <p className={styles.full}>You've reached the maximum of 10 family members for this student.</p>
        )}
      </div>
    </li>
  );
});

interface Status {
  label: string;
  icon: string;
  testId: string;
  className?: string;
}

const CONNECTED: Status = {
  label: "Connected",
  icon: Icons.checkmark_fill_green,
  testId: ":invite-connected",
  className: styles.connected,
};

/**
 * A status without an entry here gets no label or picture, but its contact and menu are drawn all
 * the same. A new status therefore needs an entry to be seen.
 */
const STATUSES: Partial<Record<FamilyInvite["status"], Status>> = {
  [InviteFamilyCreateError.ALREADY_CONNECTED]: CONNECTED,
  [FamilyInviteStatus.EXISTING_ACCOUNT_LINKED]: CONNECTED,
  [FamilyInviteStatus.NEW_ACCOUNT_COMPLETED]: CONNECTED,
  [FamilyInviteStatus.DUPLICATE_ACCOUNT_LINKED]: CONNECTED,
  [FamilyInviteStatus.PENDING]: {
    label: "Invite Sent",
    icon: Icons.family_invite_sent,
    testId: ":invite-pending",
  },
  [FamilyInviteStatus.INVITE_DECLINED]: {
    label: "Invite Declined",
    icon: Icons.family_invite_declined,
    testId: ":invite-declined",
    className: styles.failed,
  },
  [FamilyInviteStatus.FAILED_TO_DELIVER]: {
    label: "Failed to Deliver",
    icon: Icons.family_invite_error,
    testId: ":invite-failed",
    className: styles.failed,
  },
};

const Invited = observer(function Invited({
  controller,
  family,
  invite,
}: RowProps & { invite: FamilyInvite }) {
  const status = STATUSES[invite.status];
  // The status can't tell a resent invitation from a first one, as both are pending; the
  // controller's set of ids does. The words change only while it is pending: a resent invitation
  // that was declined reads "Invite Declined".
  const wasResent = controller.wasResent(invite);
  return (
    <>
      <span className={styles.contact}>{invite.name_or_contact_info}</span>
      <span className={styles.status} data-testid=":invite-status">
        {status && (
          <span className={joinClasses(styles.state, status.className)} data-testid={status.testId}>
            <img src={status.icon} alt="" />
            {wasResent && invite.status === FamilyInviteStatus.PENDING ? "Invite Resent" : status.label}
          </span>
        )}
        <MoreOptionsMenu
          iconName="MoreHoriz"
          ariaLabel={`more actions: ${invite.name_or_contact_info}`}
          actions={actionsFor({ controller, family, invite })}
        />
      </span>
    </>
  );
});

function actionsFor({
  controller,
  family,
  invite,
}: RowProps & { invite: FamilyInvite }): MoreOptionsMenuAction[] {
  // Here somebody loses access, not just an invitation, so the question spells out the
  // consequences and the removal goes by the member's id.
  if (invite.status === InviteFamilyCreateError.ALREADY_CONNECTED) {
    const title = "Remove Family Member?";
    const loss = "The family member will lose access to this student's journal.";
    const message = [loss, t("families:removalReach"), t("families:homeCodeStays")].join("\n\n");
    // The answer may come long after the menu was drawn, when the lists have been read anew. The
    // captured invite still serves, because StudentFamily looks entries up by their ids and not by
    // object.
    const remove = async () => {
      if (await ask({ title, message, ok: "Remove", tone: "DANGER" }))
        await controller.removeMember(family, invite);
    };
    // One title serves as the words of the menu and of the question. The menu doesn't wait for the
    // outcome, hence void.
    return [{ title, isDangerAction: true, onClick: () => void remove() }];
  }
  const title = "Delete Family Invite?";
  const revoke = async () => {
    const message = "This action cannot be undone.";
    if (await ask({ title, message, ok: "Delete", tone: "DANGER" })) await controller.revoke(family, invite);
  };
  const deletion = { title, isDangerAction: true, onClick: () => void revoke() };
  // Once the controller holds the id as resent, deletion is the only choice left.
  if (controller.wasResent(invite)) return [deletion];
  return [{ title: "Resend Invite", onClick: () => void controller.resend(family, invite) }, deletion];
}

/**
 * A status missing here has no warning, and that alone switches off the error colour, the help
 * text and the mark of the input.
 */
const WARNINGS: Partial<Record<ContactField["status"], string>> = {
  invalid: "Invalid Contact Format",
  listed: "Already Invited",
};

const ContactInput = observer(function ContactInput({
  field,
  student,
}: {
  field: ContactField;
  student?: string;
}) {
  // Goes by shownStatus, whereas hasMistake and contacts in StudentFamily go by status. What is
  // drawn here and what holds the invitations back are thus decided separately.
  const warning = WARNINGS[field.shownStatus];
  // The ref must stay a function that is the same at each render. React then calls it when the
  // input appears, and with null when it goes. An arrow function written here would be new each
  // time, be called again at every key and add one more listener to the same input.
  return (
    <TextField
      ref={pasteWithoutBlanks}
      fullWidth
      className={joinClasses(styles.field, field.shownStatus === "valid" && styles.valid)}
      placeholder="Email or Mobile Number"
      aria-label={`Email or Mobile Number: ${student}`}
      testId=":family-member-email-and-phone-input"
      autoComplete="off"
      autoCapitalize="none"
      autoCorrect="off"
      spellCheck={false}
      autoFocus={field.isWanted}
      value={field.text}
      onChange={({ target }) => field.type(target.value)}
      onBlur={() => field.settle()}
      error={warning !== undefined}
      helperText={warning}
      endAdornment={warning && <img src={Icons.family_invite_error} alt="" className={styles.mark} />}
    />
  );
});

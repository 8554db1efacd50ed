/*
 * Builds the list of repairs that staff can run on one account. Each `run` first asks its
 * questions in dialogs, then passes its request through `wait`, and goes on only if a reply comes
 * back. `wait` marks the repair as running just while the request is out, and gives undefined once
 * the page has been left, so no message or reload follows then. Repairs that change what the page
 * shows mostly end by looking the account up again, because the values read here are those of the
 * loaded record.
 */
import { alertThat, confirmThat, promptFor } from "../../console/alerts/browser_dialogs";
import { errorWords } from "../../console/alerts/or_tell";
import { navService } from "../../console/navigation/nav_service";
import { get, post } from "../../core/api/request";
import type { UserRecord } from "../../core/records/staff";
import { choose, tell } from "../../design/dialogs/ask";
import { askForText } from "../../design/dialogs/ask_for_text";
import { openLookUp } from "../frame/look_up";
import type { Repair } from "./repairs";
import styles from "./user.module.css";

/**
 * Shared by the menus under the key `cancel`, which their `onEscape` names too, so Escape and the
 * button give the same answer.
 */
const CANCEL = { text: "Cancel", tone: "CANCEL" } as const;

/** All that staff can put right for somebody, in the order of what is needed most. */
export function repairsOf({ person_info }: UserRecord): Repair[] {
  const { _dy_person_id: person_id, _dy_email: email, _dy_mobile_number: number } = person_info;
  // Fixed when the list is built; after a switch of account type, only the new lookup brings the
  // new value.
  const isGoogle = person_info._dy_account_type === "google";

  /** By its id: the address or number that was looked up may not be theirs any more. */
  const lookUpAgain = () => openLookUp("user", person_id).replace();
  // For changes that are done by the time the reply comes, so that the page can load them at once.
  const tellAndReload = (text: string) => {
    alertThat(text);
    lookUpAgain();
  };

  // A Google account may only move to another Google address, and staff have to vouch for that;
  // other accounts skip the question.
  const changeEmail: Repair["run"] = async (wait) => {
    const new_email = promptFor("Enter the new email address:");
    // A cancelled and an empty prompt both stop here.
    if (!new_email) return;
    if (isGoogle && !confirmThat(`Is ${new_email} a Google account?`)) {
      alertThat("Since this is a Google account, the new address must also be a Google account.");
      return;
    }
    // `google_ok` is true just for Google accounts, and those reach this line only after the
    // question above was confirmed.
    const params = { person_id, new_email, google_ok: isGoogle };
    if (await wait(post("/api/admin/util/change_email_address", params))) {
      tellAndReload("Email address changed");
    }
  };

  // Needs an address that is marked undeliverable; otherwise it says why there is nothing to do
  // and sends no request.
  const markEmailValid: Repair["run"] = async (wait) => {
    if (!email) {
      alertThat("This user has no email address.");
      return;
    }
    if (!person_info._dy_email_undeliverable) {
      alertThat(`This user already has a valid email address(${email}).`);
      return;
    }
    if (!confirmThat(`Are you sure you want to mark this email address (${email}) valid?`)) return;
    // The field takes an id or an address; the id is sent, as in the other repairs.
    if (await wait(post("/api/admin/tool/mark_email_address_valid", { person_id_or_email: person_id }))) {
      tellAndReload(`Email address ${email} is valid!.`);
    }
  };

  // Sends only the person's id: the number serves for the check and the question.
  const removePhone: Repair["run"] = async (wait) => {
    if (!number) {
      alertThat("This user has no phone number.");
      return;
    }
    // Names the account by its email, or by its id when it has none.
    const question = `Are you sure you want to delete the phone number ${number} from this account: ${email ?? person_id}?`;
    if (!confirmThat(`${question}\n\nDoing so will also turn off SMS notifications.`)) return;
    // Caught before `wait` sees it, so a failure is told here in the service's own words, the
    // message before the title. The undefined it turns into then stops the success message below.
    const request = post("/api/admin/util/remove_mobile_number", { person_id }).catch((error: unknown) => {
      const { error_title = "", error_message } = errorWords(error);
      alertThat(error_message || error_title);
      return undefined;
    });
    if (await wait(request)) tellAndReload("Phone successfully removed!");
  };

  // Doesn't look the account up again: the reply only means that the move has begun, so the page
  // would have nothing new to show for certain.
  const transfer: Repair["run"] = async (wait) => {
    const org_id = promptFor("Enter the org id");
    // With no org id, `&&` stops before any request is made.
    if (org_id && (await wait(post("/api/admin/util/transfer_teacher_to_org", { person_id, org_id })))) {
      alertThat("Org update in progress. You will receive an email once it is complete.");
    }
  };

  const removeFromOrg: Repair["run"] = async (wait) => {
    const org_id = promptFor("Enter the org id to remove");
    // Unlike `transfer`, an empty or cancelled prompt gets a message here.
    if (!org_id) {
      alertThat("Invalid confirmation. Please enter the org id you want to remove.");
    } else if (await wait(post("/api/admin/util/remove_teacher_from_org", { person_id, org_id }))) {
      tellAndReload("Org removal complete.");
    }
  };

  return [
    {
      title: "Get Password Reset Link",
      async run(wait) {
        // The `email` parameter carries the person's id when the account has no address.
        const reply = await wait(
          get<{ password_reset_url: string }>("/api/admin/util/reset_password_help", {
            email: email ?? person_id,
          }),
        );
        if (!reply) return;
        const message = <span className={styles.url}>{reply.password_reset_url}</span>;
        // The link is only shown, and the account isn't looked up again.
        await tell({ title: "Password Reset Link", message });
      },
    },
    {
      title: "Recover Email 2FA Account",
      // The reply names two addresses: the one the code was sent to, partly hidden, and the one of
      // the account to recover. Staff need both to pass the code on.
      async run(wait) {
        const reply = await wait(
          post<{ redacted_email: string; on_behalf_of_email: string }>(
            "/api/admin/util/recover_2fa_account",
            {
              person_id_to_recover: person_id,
            },
          ),
        );
        if (!reply) return;
        await tell({
          message: `An email has been sent to ${reply.redacted_email} with a code to recover the account for ${reply.on_behalf_of_email}. Please send it securely to the user to enter immediately and recover their account.`,
        });
      },
    },
    {
      title: "Email Utils",
      isMenu: true,
      async run(wait) {
        // The answer is the key of the chosen entry. `cancel` matches neither line below, so
        // nothing more happens.
        const deed = await choose(
          { title: "Email Utils", message: "Select action", isStacked: true, onEscape: "cancel" },
          {
            change: { text: "Change Email", tone: "NEUTRAL" },
            markValid: { text: "Mark Email Valid", tone: "NEUTRAL" },
            cancel: CANCEL,
          },
        );
        // The same `wait` is handed on, so the request counts as this menu's, and its button is
        // the one that shows progress.
        if (deed === "change") await changeEmail(wait);
        if (deed === "markValid") await markEmailValid(wait);
      },
    },
    {
      title: "Phone Utils",
      isMenu: true,
      // Has a menu even for its single deed, which leaves room to cancel before `removePhone` asks
      // its own question.
      async run(wait) {
        const deed = await choose(
          { title: "Phone Utils", message: "Select action", isStacked: true, onEscape: "cancel" },
          { remove: { text: "Remove Phone Number", tone: "DANGER" }, cancel: CANCEL },
        );
        if (deed === "remove") await removePhone(wait);
      },
    },
    {
      title: "Kivora <=> Google",
      async run(wait) {
        // The first is what the account is now, the second what it would become.
        const [current, other] = isGoogle ? ["Google", "Kivora"] : ["Kivora", "Google"];
        if (!confirmThat(`This is a ${current} account. Switch to ${other} account?`)) return;
        // The label doubles as the value to send: "Google" becomes "google", the same spelling
        // that `isGoogle` compares with. The `!` is there for the type; both pairs have a second
        // entry.
        const new_account_type = other!.toLowerCase();
        if (await wait(post("/api/admin/util/switch_account_type", { person_id, new_account_type }))) {
          tellAndReload(`Account type changed to: ${new_account_type}`);
        }
      },
    },
    {
      title: "Add User to Class",
      isMenu: true,
      // The keys of the choices are sent as `role` and shown in the messages, so renaming one
      // changes the request.
      async run(wait) {
        const role = await choose(
          {
            title: "Add to Class",
            message: "Select user role in new class",
            isStacked: true,
            onEscape: "cancel",
          },
          {
            cancel: CANCEL,
            parent: { text: "Parent", tone: "NEUTRAL" },
            teacher: { text: "Teacher", tone: "NEUTRAL" },
            student: { text: "Student", tone: "NEUTRAL" },
          },
        );
        // Past this line `role` can only be parent, teacher or student.
        if (!role || role === "cancel") return;
        const class_id = promptFor(`Enter the class id for the ${role}: `);
        if (!class_id) return;
        const params = { user_id: person_id, class_id, role };
        if (await wait(post("/api/admin/util/add_user_to_class", params))) {
          tellAndReload(`${role} added to ${class_id}`);
        }
      },
    },
    {
      title: "Transfer to Org",
      isMenu: true,
      // Both deeds ask for the org id themselves, after the choice.
      async run(wait) {
        const deed = await choose(
          { title: "Org Teacher Transfer", message: "Select action", isStacked: true, onEscape: "cancel" },
          {
            cancel: CANCEL,
            transfer: { text: "Transfer", tone: "SUCCESS" },
            remove: { text: "Remove", tone: "DANGER" },
          },
        );
        if (deed === "transfer") await transfer(wait);
        if (deed === "remove") await removeFromOrg(wait);
      },
    },
    {
      title: "Set max active classes",
      async run(wait) {
        // A cancelled prompt becomes an empty text, which parses to NaN and stops below.
        // `parseInt` reads the leading digits, so "12 classes" gives 12; 0 is a number and is
        // sent.
        const max_active_classes = Number.parseInt(promptFor("Enter num active classes: ") ?? "", 10);
        if (Number.isNaN(max_active_classes)) return;
        const params = { person_id, max_active_classes };
        if (await wait(post("/api/admin/util/set_max_active_classes", params))) {
          alertThat("max_active_classes updated");
        }
      },
    },
    {
      title: "Reset Data Protections",
      async run(wait) {
        if (!confirmThat("Reset user's data protection settings?")) return;
        const reply = await wait(
          post<{ user: { display_name: string } }>("/api/admin/util/reset_user_data_protections", {
            user_id: person_id,
          }),
        );
        // The name in the message comes from the reply, not from the loaded record.
        if (reply) tellAndReload(`Reset data protections for ${reply.user.display_name}`);
      },
    },
    {
      title: "Edit Clever IDs",
      async run(wait) {
        const clever_ids = await askForText({
          title: "Edit Clever IDs",
          message: "Please enter a comma-separated list of new Clever IDs to overwrite existing IDs",
        });
        // Only undefined stops here. An empty text goes on, since it has a meaning of its own
        // below.
        if (clever_ids === undefined) return;
        // An empty or blank text asks for the IDs to be removed: "  " gives true, "a,b" gives
        // false. The text itself is sent as typed, commas and all.
        const params = { clever_ids, remove_clever_ids: !clever_ids.trim(), student_id: person_id };
        if (!(await wait(post("/api/person/student/edit_clever_ids", params)))) return;
        // Looks the account up again only if the dialog's answer is truthy.
        if (await tell({ message: "Clever IDs updated." })) lookUpAgain();
      },
    },
    {
      title: "Remove Student Org Id",
      async run(wait) {
        const org_id = promptFor("Enter the org id: ");
        // Without an org id the second question isn't asked, and `org_person_id` takes on the
        // empty answer, so one check below covers both prompts.
        const org_person_id = org_id && promptFor("Enter the student id for that org: ");
        if (!org_person_id) return;
        const params = { student_id: person_id, org_id, org_person_id };
        if (!(await wait(post("/api/admin/util/remove_student_org_person_id", params)))) return;
        if (await tell({ message: "Student updated." })) lookUpAgain();
      },
    },
    {
      title: "Delete User",
      isDanger: true,
      // The typed confirmation goes to the service together with the id; an empty or cancelled one
      // sends nothing.
      async run(wait) {
        const delete_confirm = await askForText({
          title: "Delete person?",
          message: `${person_info._dy_display_name} (${email ?? person_id})\nEnter delete confirmation to continue:`,
          isPassword: true,
        });
        if (!delete_confirm) return;
        if (!(await wait(post("/api/person/delete", { person_id, delete_confirm })))) return;
        alertThat("Person deleted!");
        // Leaves for the dashboard rather than looking up again, because the account this page is
        // about has been deleted.
        navService.goToPath("/admin/dashboard/stats2", true).replace();
      },
    },
  ];
}

/*
 * Shows a school's administrators and lets the user invite one by email, make an invite link or
 * remove one. The requests go through model.once, and a falsy result ends the step without
 * touching what is shown. The typed address is trimmed once and that form is used for checking and
 * for both kinds of invitation. Removing someone else updates the stored school, while removing
 * oneself leaves the settings altogether.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { refreshDashboardInfo } from "../../console/account/dashboard";
import { accountStore } from "../../core/account/account_store";
import { orTell } from "../../console/alerts/or_tell";
import { orgDataManager } from "../../console/data/org_data_manager";
import { ActionRow } from "../../console/elements/settings_rows";
import { navService } from "../../console/navigation/nav_service";
import { watchPlace } from "../../console/router/watch_place";
import { post } from "../../core/api/request";
import type { SchoolAdministrator } from "../../core/records/school";
import { validateEmail } from "../../core/shared/validate_email";
import { Button } from "../../design/core/button";
import { Form } from "../../design/core/form";
import { Link } from "../../design/core/link";
import { TextField } from "../../design/core/text_field";
import { ask, flash, tell } from "../../design/dialogs/ask";
import { Info } from "../../design/icons/info";
import { t } from "../../strings";
import type { SchoolSettings } from "./school_settings";
import styles from "./settings.module.css";

/** Who administers the school, and who is invited to. */
export const AdministratorsPage = observer(function AdministratorsPage({ model }: { model: SchoolSettings }) {
  const [email, setEmail] = useState("");
  const { org, orgId, isBusy, track } = model;
  const isValid = validateEmail(email.trim());
  const adminEmail = email.trim();

  const invite = async () => {
    if (!isValid) return;
    const params = { org_id: orgId, to_address: adminEmail };
    // The event is tracked inside the callback, so it is recorded when once runs the request and
    // not merely on a click.
    const isSent = await model.once(() => {
      track("sentCoAdminInvite", { adminEmail });
      return orTell(post("/api/org/send_invite_coadmin_email", params));
    });
    // After a failure the typed address stays in the field, ready for another try.
    if (!isSent) return;
    setEmail("");
    await flash(t("manageOrg:inviteSent"), 3500);
  };

  // The link in the hint isn't disabled for a bad address as the invite button is, so this tells
  // the user what is missing instead of returning silently. The field isn't cleared afterwards.
  const makeLink = async () => {
    if (!isValid) {
      void tell({ title: t("manageOrg:missingEmail"), message: t("manageOrg:enterAdminEmail") });
      return;
    }
    const params = { org_id: orgId, admin_email: adminEmail };
    const reply = await model.once(() => {
      track("generatedCoadminInviteLink", { adminEmail });
      const path = "/api/org/generate_invite_coadmin_link";
      return orTell(post<{ admin_email: string; invite_url: string }>(path, params));
    });
    if (!reply) return;
    // The address shown comes from the reply, not from the field, which may have been edited while
    // the request ran.
    await tell({
      title: t("manageOrg:coAdminInviteLink"),
      message: (
        <>
          <p>{`${t("manageOrg:sendLink")} (${reply.admin_email}): ${reply.invite_url}`}</p>
          <p>{t("manageOrg:linkWillExpire")}</p>
        </>
      ),
    });
  };

  // sort works in place, so the list is copied first; otherwise drawing the page would reorder the
  // school's own record. A school without admins gives an empty list.
  const admins = [...(org.admins?.objects ?? [])].sort((one, other) =>
    one.display_name.localeCompare(other.display_name),
  );
  return (
    <div className={styles.page}>
      <strong>
        Add principals, tech coordinators, IT and other school admins to your Kivora Dashboard. All
        administrators have full access to your Kivora school dashboard and can modify your school&apos;s
        data.
      </strong>
      <p>Enter an administrator&apos;s email address to send an invite:</p>
      <Form className={styles.invite} onSubmit={invite}>
        <TextField
          fullWidth
          type="email"
          aria-label="Admin email address"
          placeholder="Admin email address"
          testId=":admin-email-textbox"
          error={Boolean(email) && !isValid}
          helperText={email && !isValid ? "Invalid email address" : undefined}
          value={email}
          onChange={({ target }) => setEmail(target.value)}
        />
        <Button
          type="submit"
          variant="contained"
          testId=":coadmin-invite-button"
          disabled={!isValid}
          isBusy={isBusy}
        >
          Invite admin
        </Button>
      </Form>
      <p className={styles.hint}>
        <Info size={16} />
        <span>
          If an admin is having trouble with their email invite, re-enter their email above and{" "}
          <Link onClick={() => void makeLink()}>send them a custom invite link</Link>.
        </span>
      </p>
      <h3>Current admins</h3>
      <ul>
        {admins.map((admin) => (
          <ActionRow
            key={admin.person_id}
            actions={
              <Link
                disabled={isBusy}
                aria-label={`Remove: ${admin.display_name}`}
                onClick={() => void removeAdmin(model, admin)}
              >
                Remove
              </Link>
            }
          >
            {admin.display_name}
            <small>{admin.email}</small>
          </ActionRow>
        ))}
      </ul>
    </div>
  );
});

/**
 * Asks first, then sends the removal, and changes what is held here only after the request has
 * succeeded. What follows depends on whether the removed person is the one signed in.
 */
async function removeAdmin(model: SchoolSettings, admin: SchoolAdministrator): Promise<void> {
  const { orgId, dialog } = model;
  const { person_id, display_name, classes_taken_over = [] } = admin;
  // The question names the classes that would be lost: for ["Art", "Music"] it adds "They also
  // leave the classes that they took over: Art, Music." With none, nothing is added.
  const losses = classes_taken_over.length
    ? ` They also leave the classes that they took over: ${classes_taken_over.join(", ")}.`
    : "";
  if (!(await ask({ message: `Remove ${display_name}?${losses}` }))) return;
  const params = { org_id: orgId, admin_id: person_id };
  if (!(await model.once(() => orTell(post("/api/org/remove_admin", params))))) return;
  // For another person it is enough to take them off the stored list; the user keeps their access
  // and the page stays open.
  if (person_id !== accountStore.personId) {
    orgDataManager.removeAdmin(orgId, person_id);
    return;
  }
  // The dashboard behind would refuse them everything.
  dialog.dismiss();
  // The place is noted before the wait and compared after it, so that someone who has moved
  // elsewhere during the refresh isn't pulled to the account's home. The refresh comes first, so
  // home is opened with the new dashboard info.
  const isHere = watchPlace();
  await refreshDashboardInfo();
  if (isHere()) navService.goToAccountHome();
}

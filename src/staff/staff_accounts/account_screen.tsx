/*
 * Draws the page on which a staff account's rights are ticked and saved. The controller holds all
 * the state; the view passes ticks to it and reads back the merged account, the rules and the
 * messages. Only the admin and superuser boxes can be changed, and only where the rules allow it.
 */
import { observer } from "mobx-react-lite";
import { Show } from "../../console/elements/show";
import { defineScreen } from "../../console/screen";
import type { StaffAccount } from "../../core/records/staff_accounts";
import { Alert } from "../../design/core/alert";
import { Button } from "../../design/core/button";
import { Checkbox } from "../../design/core/checkbox";
import { Form } from "../../design/core/form";
import { Link } from "../../design/core/link";
import { staffFrame, StaffPage } from "../frame/staff_page";
import { StaffAccountPage } from "./account_controller";
import styles from "./account_screen.module.css";

/** In the order of the page; the verification button stands below the first. */
const FACTS = [
  ["App Based 2FA Enabled?", "twofactor_enabled"],
  ["Google OAuth Enabled?", "google_oauth_enabled"],
  ["Valid Admin Email Domain?", "valid_admin_email_domain"],
] as const;

/**
 * The account is drawn from a function, so it is mounted only when loading is done. The
 * controller's account and rules can't be read before that.
 */
function StaffAccountScreen({ controller }: { controller: StaffAccountPage }) {
  return (
    <StaffPage>
      <Link className={styles.back} href="#/admin/admins_config/">
        Back to dashboard
      </Link>
      <Show loaded={controller.loaded}>{() => <Account controller={controller} />}</Show>
    </StaffPage>
  );
}

const Account = observer(function Account({ controller }: { controller: StaffAccountPage }) {
  const { account, rules, change, verification, isSending, saving, result } = controller;
  // Boxes are fixed unless a caller says otherwise, so a newly added fact is read-only by default.
  // The comparison with true is needed because the field may also be the email, which is a string.
  const row = (label: string, field: keyof StaffAccount, isFixed = true) => (
    <Checkbox
      key={field}
      label={label}
      checked={account[field] === true}
      disabled={isFixed}
      onChange={(_, checked) => change({ [field]: checked })}
    />
  );
  // Saving hangs on the form's submission, which the button of type submit sets off.
  return (
    <Form className={styles.account} onSubmit={() => controller.save()}>
      <h1>Admins Configuration for {account.email}</h1>
      {row("Email Verified?", "email_verified")}
      <Button
        variant="outlined"
        className={styles.verification}
        disabled={isSending || account.email_verified || !rules.canEdit}
        onClick={() => void controller.sendVerification()}
      >
        {verification}
      </Button>
      {FACTS.map(([label, field]) => row(label, field))}
      {row("Admin", "admin", !rules.canEdit)}
      {row("Superuser", "superuser", !rules.canEdit)}
      {row("Admin Manager", "admin_manager")}
      {rules.warning && <Alert severity="warning">{rules.warning}</Alert>}
      <Button type="submit" variant="contained" disabled={saving.isBusy || !rules.canEdit}>
        Save
      </Button>
      <output className={styles.result}>{result}</output>
    </Form>
  );
});

export default defineScreen(StaffAccountPage, StaffAccountScreen, {
  frame: staffFrame("Admins Configuration"),
});

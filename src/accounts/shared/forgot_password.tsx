import { clearWithUser } from "../../core/store/user_data";
import type { ButtonBaseProps } from "../../design/core/button_base";
import { Link } from "../../design/core/link";
import { t } from "../../strings";

/** The address of somebody who forgot their password: they type it once. No address of a page may show it. */
export const forgetful = { email: "" };

clearWithUser({ clearUserData: () => (forgetful.email = "") });

/** Leads to the page that mails a new password, with what was typed before. */
export function ForgotPassword({ email, ...props }: ButtonBaseProps & { email: string }) {
  return (
    <Link {...props} href="#/reset_password" onClick={() => (forgetful.email = email.trim())}>
      {t("signIn:forgotPassword")}
    </Link>
  );
}

import { clearWithUser } from "../../core/store/user_data";
import type { ButtonBaseProps } from "../../design/core/button_base";
import { Link } from "../../design/core/link";
import { t } from "../../strings";

/** With what the next form begins that somebody opens who couldn't sign in. No address of a page may show it. */
export const lastTyped = { email: "" };

clearWithUser({ clearUserData: () => (lastTyped.email = "") });

/** Leads to the page that mails a new password, with what was typed before. */
export function ForgotPassword({ email, ...props }: ButtonBaseProps & { email: string }) {
  return (
    <Link {...props} href="#/reset_password" onClick={() => (lastTyped.email = email.trim())}>
      {t("signIn:forgotPassword")}
    </Link>
  );
}

import { writeSearch } from "../../console/router/search";
import { clearWithUser } from "../../core/store/user_data";
import type { ButtonBaseProps } from "../../design/core/button_base";
import { Link } from "../../design/core/link";
import { t } from "../../strings";

/** As long as it takes to find the mail and choose a new password. Then somebody else may sit there. */
const LIVES_MS = 10 * 60_000;

let typed = { email: "", until: 0 };

/** With what the next form begins that somebody opens who couldn't sign in. No address of a page may show it. */
export const lastTyped = {
  get email(): string {
    return Date.now() < typed.until ? typed.email : "";
  },
  set email(email: string) {
    typed = { email, until: Date.now() + LIVES_MS };
  },
};

clearWithUser({ clearUserData: () => (lastTyped.email = "") });

/** The mail leads back to the invitation, if it was sent to the same address. */
export function newPasswordAddress(invitation?: string): string {
  return `#/reset_password${writeSearch({ family_invite_id: invitation })}`;
}

interface ForgotPasswordProps extends ButtonBaseProps {
  email: string;
  /** To a child's journal, that somebody wanted to accept. */
  invitation?: string;
}

/** Leads to the page that mails a new password, with what was typed before. */
export function ForgotPassword({ email, invitation, ...props }: ForgotPasswordProps) {
  return (
    <Link {...props} href={newPasswordAddress(invitation)} onClick={() => (lastTyped.email = email.trim())}>
      {t("signIn:forgotPassword")}
    </Link>
  );
}

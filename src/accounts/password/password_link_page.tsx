/*
 * Shows one of two pages, depending on what comes of `link.isValid`: the form handed in as
 * `children`, or a notice that the link has ended. `Show` calls the inner function with the
 * answer, so neither page is chosen before that.
 */
import type { ReactNode } from "react";
import { Show } from "../../console/elements/show";
import { newPasswordAddress } from "../shared/forgot_password";
import { EndedLink, FormPage } from "../shared/form_page";
import type { PasswordLink } from "./password_link";

interface PasswordLinkPageProps {
  link: PasswordLink;
  title: string;
  expiredTitle: string;
  newLinkText: string;
  /**
   * Used only for an ended link, where it goes into the address of the button.
   */
  invitation?: string;
  children: ReactNode;
}

/** Asks for the password as long as the link holds, and otherwise says how to get another one. */
export function PasswordLinkPage(props: PasswordLinkPageProps) {
  const { link, title, expiredTitle, newLinkText, invitation, children } = props;
  return (
    <Show loaded={link.isValid}>
      {(isValid) =>
        isValid ? (
          <FormPage title={title}>{children}</FormPage>
        ) : (
          <FormPage>
            <EndedLink title={expiredTitle} button={newLinkText} href={newPasswordAddress(invitation)} />
          </FormPage>
        )
      }
    </Show>
  );
}

import { observer } from "mobx-react-lite";
import type { ReactNode } from "react";
import { Button } from "../../design/core/button";
import { useText } from "../../strings";
import { EndedLink, FormPage, FormPageWaiting } from "../shared/form_page";
import type { PasswordLink } from "./password_link";

interface PasswordLinkPageProps {
  link: PasswordLink;
  title: string;
  expiredTitle: string;
  newLinkText: string;
  children: ReactNode;
}

/** Asks for the password as long as the link holds, and otherwise says how to get another one. */
export const PasswordLinkPage = observer(function PasswordLinkPage({
  link,
  title,
  expiredTitle,
  newLinkText,
  children,
}: PasswordLinkPageProps) {
  const t = useText();
  const { value: isValid, error, load } = link.validity;
  if (isValid) return <FormPage title={title}>{children}</FormPage>;
  if (isValid === false) {
    return (
      <FormPage>
        <EndedLink title={expiredTitle} button={newLinkText} href="#/reset_password" />
      </FormPage>
    );
  }
  if (!error) return <FormPageWaiting />;
  return (
    <FormPage title={t("common:genericErrorTitle")}>
      <Button variant="contained" color="primary" size="large" onClick={load}>
        {t("common:retryButtonTitle")}
      </Button>
    </FormPage>
  );
});

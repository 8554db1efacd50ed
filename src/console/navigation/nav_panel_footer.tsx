import { observer } from "mobx-react-lite";
import { useEffect } from "react";
import { Button } from "../../design/core/button";
import type { Icon } from "../../design/icons/create_icon";
import styles from "./nav_panel_footer.module.css";
import { placeSupportChat } from "./support_chat";

export interface FooterButton {
  text: string;
  icon?: Icon;
  ariaLabel: string;
  testId: string;
  onClickFn: () => void;
}

/** Below the panel of a class, where the chat with support finds its place, too. */
export const NavPanelFooter = observer(function NavPanelFooter({
  footerButtons,
}: {
  footerButtons?: readonly FooterButton[];
}) {
  useEffect(placeSupportChat, []);
  if (!footerButtons?.length) return null;
  return (
    <div className={styles.footer}>
      {footerButtons.map(({ text, icon: ButtonIcon, ariaLabel, testId, onClickFn }) => (
        <Button
          key={testId}
          variant="outlined"
          className={styles.button}
          aria-label={ariaLabel}
          testId={testId}
          onClick={onClickFn}
        >
          {ButtonIcon && <ButtonIcon size={20} />}
          {text}
        </Button>
      ))}
    </div>
  );
});

import type { ReactNode } from "react";
import { Dialog, DialogContent, DialogTitle, type DialogProps } from "../../design/core/dialog";
import { askToLeave } from "../../design/dialogs/ask_to_leave";
import { ToolExitButton } from "../../design/kit/tool_exit_button";
import { GreenCheckButton } from "../../design/kit/green_check_button";
import { NavBar } from "../../design/kit/nav_bar";
import styles from "./settings_modal.module.css";

interface SettingsModalProps extends Omit<DialogProps, "title" | "onClose"> {
  title: string;
  onClose: () => void;
  /** Without it there is nothing to confirm: changes hold at once. */
  onConfirm?: () => void;
  /** Something in it isn't confirmed yet: whoever closes it is asked first, by whatever way they go. */
  holdsWork?: boolean;
  /** Room around the body, in steps of eight pixels: on all sides, beside it, and above and below. */
  p?: number;
  px?: number;
  py?: number;
  children?: ReactNode;
}

const STEP = 8;

/** The frame of the editor's dialogs. */
export function SettingsModal({
  title,
  onClose,
  onConfirm,
  holdsWork = false,
  p = 0,
  px = p,
  py = p,
  children,
  ...props
}: SettingsModalProps) {
  const leave = async () => {
    if (!holdsWork || (await askToLeave())) onClose();
  };
  return (
    <Dialog {...props} onClose={() => void leave()}>
      <div className={styles.bar}>
        <NavBar>
          <NavBar.Left>
            <ToolExitButton onPress={() => void leave()} />
          </NavBar.Left>
          <NavBar.Center>
            <DialogTitle className={styles.title}>{title}</DialogTitle>
          </NavBar.Center>
          <NavBar.Right>{onConfirm && <GreenCheckButton onPress={onConfirm} />}</NavBar.Right>
        </NavBar>
      </div>
      <DialogContent className={styles.body} style={{ padding: `${py * STEP}px ${px * STEP}px` }}>
        {children}
      </DialogContent>
    </Dialog>
  );
}

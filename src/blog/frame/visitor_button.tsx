/*
 * Draws a button for signing in, or the visitor's picture with a menu for signing out, depending
 * on whether the shared visitor has a user. After signing out the blog is loaded again.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { Avatar } from "../../design/core/avatar";
import { IconButton } from "../../design/core/icon_button";
import { Menu } from "../../design/core/menu";
import { MenuItem } from "../../design/core/menu_item";
import { Tooltip } from "../../design/core/tooltip";
import { ask } from "../../design/dialogs/ask";
import { Account } from "../../design/icons/account";
import { useBlog } from "../blog";
import { openSignIn } from "../dialogs";
import { visitor } from "../visitor";
import styles from "./title_bar.module.css";

/** Who reads: the way in, and out again. */
export const VisitorButton = observer(function VisitorButton() {
  const blog = useBlog();
  // The pressed button, or null while the menu is closed. This state stands before the early
  // return below, because hooks must run in the same order at each drawing.
  const [button, setButton] = useState<Element | null>(null);
  const { user } = visitor;
  if (!user) {
    return (
      <Tooltip title="Sign In">
        <IconButton aria-label="Sign In" onClick={() => openSignIn()}>
          <Account />
        </IconButton>
      </Tooltip>
    );
  }
  const name = user.display_name;
  const signOut = async () => {
    // The menu closes before the question appears, and so it is closed too when the answer is no.
    setButton(null);
    const isSure = await ask({
      message: "Are you sure you want to sign out of your account?",
      ok: "Sign out",
      tone: "DANGER",
      testId: ":confirm-sign-out",
    });
    if (!isSure) return;
    // The reload must wait for this, so that the blog is requested without the account. If signing
    // out throws, nothing is reloaded.
    await visitor.signOut();
    blog.reload();
  };
  return (
    <>
      <Tooltip title={name}>
        <IconButton
          aria-label={name}
          aria-haspopup="menu"
          aria-expanded={button !== null}
          onClick={({ currentTarget }) => setButton(currentTarget)}
        >
          <Avatar src={user.profile_photo_url} size={32} imageOnly />
        </IconButton>
      </Tooltip>
      <Menu open={button !== null} onClose={() => setButton(null)} anchorEl={button} aria-label={name}>
        <div className={styles.visitor}>{name}</div>
        <MenuItem onClick={() => void signOut()}>Sign Out</MenuItem>
      </Menu>
    </>
  );
});

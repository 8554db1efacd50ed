/*
 * Asks for a blog's password, either a first one or a replacement. With a blog id it saves the
 * password to the server before closing; without one it just closes with the text, for a blog that
 * is still being set up. In both cases the caller gets the password as the dialog's result and
 * must update its own copy.
 */
import { useState } from "react";
import { orTell } from "../../console/alerts/or_tell";
import { CheckedForm } from "../../console/elements/checked_form";
import { SubmitButton } from "../../console/elements/submit_button";
import { post } from "../../core/api/request";
import type { ClassBlog } from "../../core/records/classes";
import { Button } from "../../design/core/button";
import { DialogActions, DialogContent, DialogTitle } from "../../design/core/dialog";
import { TextField } from "../../design/core/text_field";
import { flash, tell } from "../../design/dialogs/ask";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import styles from "./blogs.module.css";

interface PasswordDialogProps {
  /** Closes with the password. */
  dialog: OpenDialog<string>;
  /** Saves it there; without a blog yet it is only answered. */
  blogId?: string;
  /**
   * Fills the field and chooses the wording: undefined or empty means that a password is being
   * created.
   */
  currentPassword?: string;
}

export default function PasswordDialog({ dialog, blogId, currentPassword }: PasswordDialogProps) {
  // Taken as the first value only; a later change of the property doesn't overwrite what is being
  // typed.
  const [password, setPassword] = useState(currentPassword ?? "");
  const save = async () => {
    // Spaces alone don't count as a password. Outer ones are cut off before it is sent or
    // answered, so " sun " becomes "sun".
    if (!password.trim()) {
      await tell({ message: "Please enter a password for the blog!" });
      return;
    }
    if (!blogId) {
      dialog.close(password.trim());
      return;
    }
    // The switch goes along with the password, so protection comes on in the same request that
    // sets it.
    const params = { blog_id: blogId, password_enabled: "1", password: password.trim() };
    const reply = await orTell(post<{ blog: ClassBlog }>("/api/class/blog/edit", params));
    // The error has been told by now; the dialog stays open with the text still in it.
    if (!reply) return;
    await flash("Password Saved!", 2500);
    // The server's version comes first, as it is what readers of the blog will need. The typed one
    // stands in if the reply's is null or undefined.
    dialog.close(reply.blog.password ?? password.trim());
  };
  return (
    <CheckedForm onSubmit={save}>
      <DialogTitle>{currentPassword ? "Change Password" : "Create Password"}</DialogTitle>
      <DialogContent className={styles.form}>
        <p>
          {currentPassword
            ? "Anyone connected to your blog will need to reconnect after you change your password."
            : "People outside of your class will need this password in order to view items on your blog."}
        </p>
        <TextField
          fullWidth
          autoFocus
          placeholder="Password"
          aria-label="Password"
          autoComplete="off"
          maxLength={200}
          value={password}
          onChange={({ target }) => setPassword(target.value)}
        />
      </DialogContent>
      <DialogActions>
        <Button variant="outlined" onClick={() => dialog.dismiss()}>
          Cancel
        </Button>
        <SubmitButton fullWidth={false} size="medium">
          Save
        </SubmitButton>
      </DialogActions>
    </CheckedForm>
  );
}

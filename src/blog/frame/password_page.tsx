/*
 * Checks the typed password with the server and, if it is right, keeps the token that comes back
 * and moves on to the address the visitor came for. A refusal is told in a dialog, and the page
 * stays with the password as typed.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { orTell } from "../../console/alerts/or_tell";
import { post } from "../../core/api/request";
import type { BlogPasswordReply } from "../../core/records/blog";
import { Button } from "../../design/core/button";
import { CircularProgress } from "../../design/core/circular_progress";
import { Form } from "../../design/core/form";
import { joinClasses } from "../../design/core/join_classes";
import { TextField } from "../../design/core/text_field";
import { useOneAtATime } from "../../core/utils/one_at_a_time";
import { tell } from "../../design/dialogs/ask";
import { useBlog } from "../blog";
import { pathAfterPassword } from "../blog_router";
import { setBlogToken } from "../blog_token";
import styles from "./password_page.module.css";

/** Opens a blog that isn't for everybody, and leads to where the visitor wanted to go. */
export default observer(function PasswordPage() {
  const { route, router, subdomain } = useBlog();
  const [password, setPassword] = useState("");
  const checking = useOneAtATime();
  const enter = async () => {
    // The Enter key can submit the form while the button is inert, so the empty password is
    // stopped here as well.
    if (!password) return;
    const params = { blog_subdomain: subdomain, password };
    const reply = await checking.run(() =>
      orTell(post<BlogPasswordReply>("/api/class/blog/public/check_password", params)),
    );
    // Both are needed: a reply that is valid but brings no token is handled like a refusal.
    if (reply?.is_valid && reply.blog_token) {
      // Stored before the route changes, so that whatever the next page requests can already find
      // it.
      setBlogToken(subdomain, reply.blog_token);
      // Replaces the entry in the history, so that going back doesn't lead to the password page
      // again.
      router.goTo(pathAfterPassword(route.params.continueUrl), { replace: true });
      return;
    }
    // Without a reply there is no message of the server to show.
    if (reply) void tell({ message: reply.error_message });
  };
  return (
    <main className={styles.page}>
      <Form className={styles.form} onSubmit={enter}>
        <h1 className={styles.title}>Please enter the blog password</h1>
        <TextField
          type="password"
          autoFocus
          fullWidth
          aria-label="Password"
          placeholder="Enter password"
          value={password}
          onChange={({ target }) => setPassword(target.value)}
        />
        <Button
          type="submit"
          variant="contained"
          size="large"
          inert={!password}
          className={joinClasses(styles.enter, password && styles.shown)}
        >
          {checking.isBusy ? <CircularProgress size={20} color="inherit" aria-label="Loading" /> : "Enter"}
        </Button>
      </Form>
    </main>
  );
});

/*
 * Turns the two fields of a form into a call to the account store's login, and the beginning of
 * the id decides the kind of account.
 */
import type { SubmitEvent } from "react";
import { accountStore } from "../core/account/account_store";
import { Button } from "../design/core/button";

/** Signs in with a token and an id, until there are sign-in screens. Goes with them. */
export function DevelopmentSignIn() {
  const signIn = (event: SubmitEvent<HTMLFormElement>) => {
    // Otherwise the browser would submit the form itself and leave the page.
    event.preventDefault();
    // The keys are the inputs' `name` attributes, so these must stay "id" and "token".
    const fields = Object.fromEntries(new FormData(event.currentTarget)) as Record<string, string>;
    const [authToken, id] = [fields.token, fields.id];
    // An id such as class.5 is sent as classId, any other as personId.
    void accountStore.login(
      id?.startsWith("class.") ? { authToken, classId: id } : { authToken, personId: id },
    );
  };
  return (
    <form onSubmit={signIn}>
      <input name="id" aria-label="Id" placeholder="person.… or class.…" required />{" "}
      <input name="token" aria-label="Token" placeholder="Token" required />{" "}
      <Button variant="contained" color="primary" type="submit">
        Sign in
      </Button>
    </form>
  );
}

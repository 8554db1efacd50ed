/*
 * Sends the token from the address to the server when the page starts, then shows whether it
 * worked. `reply` carries the whole state: null means still waiting, and one assignment brings the
 * result page.
 */
import { observableRef } from "mobx";
import { observer } from "mobx-react-lite";
import { defineScreen } from "../../console/screen";
import { post } from "../../core/api/request";
import { Button } from "../../design/core/button";
import { FormPage, FormPageWaiting } from "../shared/form_page";
import { LinkedPage, linkedPageFrame } from "../shared/linked_page";

interface UnsubscribeReply {
  result: "success" | "failure";
  email_type?: string;
}

/** Stands in every mail that one can do without. Opening it is enough. */
class UnsubscribeController extends LinkedPage {
  /**
   * The reply is replaced as a whole and not changed inside, so watching the reference is enough.
   */
  @observableRef accessor reply: UnsubscribeReply | null = null;

  override start(): void {
    void this.#unsubscribe();
  }

  async #unsubscribe(): Promise<void> {
    const params = { token: this.route.params.unsubscribeToken };
    // A failed request becomes an ordinary "failure" reply. Without this `reply` would stay null,
    // the waiting page would never end, and the promise that `start` drops would reject unhandled.
    const reply = await post<UnsubscribeReply>("/api/person/unsubscribe", params).catch(
      (): UnsubscribeReply => ({ result: "failure" }),
    );
    this.reply = reply;
  }
}

export default defineScreen(
  UnsubscribeController,
  observer(function UnsubscribeScreen({ controller: { reply } }) {
    if (!reply) return <FormPageWaiting />;
    const hasWorked = reply.result === "success";
    return (
      <FormPage title={hasWorked ? "Unsubscribe: Success!" : "Unsubscribe: failed"}>
        <p>
          {hasWorked
            ? `You're now unsubscribed from ${reply.email_type} emails.`
            : "We're sorry, there was an error unsubscribing. Please sign in and update your email preferences."}
        </p>
        <Button variant="contained" size="large" href="#/">
          Home
        </Button>
      </FormPage>
    );
  }),
  { frame: linkedPageFrame("Unsubscribe") },
);

/*
 * Takes a typed code, sends it to the server and replaces the form with a success page once the
 * server calls the code valid. The controller holds the text and the outcome; the screen chooses
 * between its two pages by `isConnected` alone. Requests go through `ask`, inherited from the base
 * class.
 */
import { observable } from "mobx";
import { observer } from "mobx-react-lite";
import { SubmitButton } from "../../console/elements/submit_button";
import { navService } from "../../console/navigation/nav_service";
import { defineScreen } from "../../console/screen";
import { post } from "../../core/api/request";
import { Button } from "../../design/core/button";
import { Form } from "../../design/core/form";
import { TextField } from "../../design/core/text_field";
import { tell } from "../../design/dialogs/ask";
import { FormPage, formPageStyles as styles } from "../shared/form_page";
import { LinkedPage, linkedPageFrame } from "../shared/linked_page";

/** The television shows a code, and who types it here is signed in there. */
class LinkAccountCodeController extends LinkedPage {
  @observable accessor code = "";
  /**
   * Set from the server's reply and nowhere else. Once it is true the form is gone, and with it
   * the way to submit again.
   */
  @observable accessor isConnected = false;

  setCode = (code: string): void => {
    this.code = code;
  };

  /**
   * An arrow field, because the form receives it as a bare `controller.submit`.
   */
  submit = async (): Promise<void> => {
    // Read once, so that the text checked for emptiness is the text that is sent, even if typing
    // goes on.
    const { code } = this;
    if (!code) {
      void tell({ message: "Please enter a code!" });
      return;
    }
    const reply = await this.ask(() =>
      post<{ is_valid: boolean }>("/api/tv/auth/link_account_code", { code }),
    );
    // No reply is not a refused code: the form stays as it was, and the "invalid" message is kept
    // for codes the server has judged.
    if (!reply) return;
    this.isConnected = reply.is_valid;
    if (!reply.is_valid) void tell({ message: "Sorry the code is invalid. Please try again." });
  };
}

/**
 * `hidesAccount` stands after the spread, so it overrides what `linkedPageFrame` may set.
 */
export default defineScreen(
  LinkAccountCodeController,
  observer(function LinkAccountCodeScreen({ controller }) {
    if (controller.isConnected) {
      return (
        <FormPage title="Congratulations!">
          <p>Congratulations! You are now connected.</p>
          <p>
            <strong>Please return to your Apple TV to continue.</strong>
          </p>
          <Button variant="contained" size="large" onClick={() => navService.goToAccountHome()}>
            Back to Kivora
          </Button>
        </FormPage>
      );
    }
    return (
      <FormPage>
        <Form className={styles.form} onSubmit={controller.submit}>
          <TextField
            fullWidth
            autoFocus
            autoComplete="off"
            autoCapitalize="characters"
            label="Enter the code displayed on your Apple TV."
            placeholder="Code"
            inputClassName={styles.code}
            value={controller.code}
            onChange={({ target }) => controller.setCode(target.value)}
          />
          <SubmitButton isBusy={controller.isLoading}>Enter</SubmitButton>
        </Form>
      </FormPage>
    );
  }),
  { frame: { ...linkedPageFrame("Connect to Your Apple TV"), hidesAccount: false } },
);

/*
 * Shows how the decision of the controller stands: a waiting page first, then its message as a
 * success or an error. The button needs the class from the reply, so after a failed request only
 * the message is left.
 */
import { observer } from "mobx-react-lite";
import { FormPage, FormPageWaiting } from "../../../accounts";
import { defineScreen } from "../../../console/screen";
import { Alert } from "../../../design/core/alert";
import { Button } from "../../../design/core/button";
import { ApproveParentController } from "./approve_parent_controller";

export default defineScreen(
  ApproveParentController,
  observer(function ApproveParentScreen({ controller }) {
    const { state, message, classInfo, goToClass, review } = controller;
    // Picks both the click and the label below. With 0 the button leads back to the class; with 3
    // it reads "Review 3 parents waiting for approval" and opens the list.
    const waiting = classInfo?.pending_parent_signup_count ?? 0;
    return (
      <FormPage>
        {state === "processing" && (
          <>
            <FormPageWaiting />
            <p>Processing...</p>
          </>
        )}
        {state !== "processing" && <Alert severity={state === "done" ? "success" : "error"}>{message}</Alert>}
        {classInfo && (
          <Button variant="contained" onClick={waiting ? review : goToClass}>
            {waiting === 0 && `Back to ${classInfo.name}`}
            {waiting === 1 && "Review 1 parent waiting for approval"}
            {waiting > 1 && `Review ${waiting} parents waiting for approval`}
          </Button>
        )}
      </FormPage>
    );
  }),
  { frame: { title: "Approve Parent", windowTitle: "Approve Parent", hidesAccount: true } },
);

import { useState } from "react";
import { ApiError, type RequestReason, type SuggestedAction } from "../../../core/api/api_error";
import type { RequestState } from "../../../core/store/request_state";
import { StoreErrorAlert } from "../../alerts/store_error_alert";
import { useAlert } from "../../alerts/use_alert";
import { Button } from "../../core/button";
import { Dialog, DialogActions, DialogContent, DialogTitle } from "../../core/dialog";
import { appendToDOM, appendToDOMWithPromise, Overlay } from "../../overlays/dom_overlay";
import { States } from "../states";

function failure(suggestedAction: SuggestedAction, errorCode?: string): ApiError {
  const uiTitle = { i18nKey: "common:genericErrorTitle" } as const;
  const uiMessage = "The service was not in the mood.";
  return Object.assign(new ApiError(), { suggestedAction, errorCode, uiTitle, uiMessage });
}

const errors: [name: string, reason: RequestReason, error: ApiError][] = [
  ["retry", "userAction", failure("retry")],
  ["retry of a page", "pageLoad", failure("retry")],
  ["edit", "userAction", failure("edit", "TooManyRecipients")],
  ["logout", "userAction", failure("logout")],
  ["cancel", "userAction", failure("cancel")],
];

export default function Alerts() {
  const { presentAlert, presentConfirmationAlert, presentApiError, presentOfflineErrorAlert } = useAlert();
  const [closedWith, setClosedWith] = useState("");
  const [isOpen, setOpen] = useState(false);
  const [request, setRequest] = useState<RequestState>();

  return (
    <>
      <output data-testid="closed-with">{closedWith}</output>
      <States of="useAlert">
        <Button variant="outlined" onClick={presentOfflineErrorAlert}>
          Offline
        </Button>
        <Button
          variant="outlined"
          onClick={() =>
            presentConfirmationAlert({
              title: "Permanently Delete Post from Class?",
              message: "Deleted work cannot be recovered.",
              confirmButtonProps: {
                label: "Delete",
                color: "error",
                onClick: () => setClosedWith("deleted"),
              },
            })
          }
        >
          Confirmation
        </Button>
        <Button
          variant="outlined"
          onClick={() =>
            presentAlert({
              title: "First",
              actionButtons: [
                { id: "next", label: "Next", onClick: () => presentAlert({ title: "Second" }) },
              ],
              onClose: (id) => setClosedWith(`first: ${id}`),
            })
          }
        >
          One after another
        </Button>
        {errors.map(([name, reason, error]) => (
          <Button
            key={name}
            variant="outlined"
            onClick={() =>
              presentApiError(reason, error, {
                retryHandler: () => undefined,
                editHandler: () => undefined,
                onClose: setClosedWith,
              })
            }
          >
            Error: {name}
          </Button>
        ))}
      </States>
      <States of="StoreErrorAlert">
        <Button variant="outlined" onClick={() => setRequest({ isLoading: false, error: failure("cancel") })}>
          Fail
        </Button>
        <Button variant="text" onClick={() => setClosedWith(request?.error ? "failed" : "fine")}>
          How is the request?
        </Button>
        <StoreErrorAlert requestReason="userAction" requestState={request} />
      </States>
      <States of="Dialog">
        <Button variant="outlined" onClick={() => setOpen(true)}>
          Long dialog
        </Button>
        <Dialog open={isOpen} onClose={setClosing} pageTitle="A long dialog">
          <DialogTitle>Class Rules</DialogTitle>
          <DialogContent dividers>
            {Array.from({ length: 40 }, (_, line) => (
              <p key={line}>We listen when others speak, even if we know it already.</p>
            ))}
          </DialogContent>
          <DialogActions>
            <Button variant="outlined" onClick={() => setOpen(false)}>
              Cancel
            </Button>
            <Button variant="contained" color="primary" onClick={() => presentAlert({ title: "Agreed" })}>
              Agree
            </Button>
          </DialogActions>
        </Dialog>
      </States>
      <States of="appendToDOM">
        <Button
          variant="outlined"
          onClick={async () => {
            const answer = await appendToDOMWithPromise<string>((resolve) => (
              <Overlay aria-label="A question" onOutsideClick={() => resolve("outside")}>
                <Button variant="contained" color="secondary" onClick={() => resolve("inside")}>
                  Press me, or beside me
                </Button>
              </Overlay>
            ));
            setClosedWith(answer);
          }}
        >
          A promise
        </Button>
        <Button
          variant="outlined"
          onClick={() => {
            const remove = appendToDOM(
              <Overlay trapFocus={false}>
                <div style={{ padding: 24, background: "white", boxShadow: "var(--shadowDialog)" }}>News</div>
              </Overlay>,
            );
            setTimeout(remove, 2000);
          }}
        >
          News for two seconds
        </Button>
      </States>
    </>
  );

  function setClosing(reason: string) {
    setClosedWith(reason);
    setOpen(false);
  }
}

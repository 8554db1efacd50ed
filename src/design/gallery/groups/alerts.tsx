/*
 * Shows error alerts, a long dialog and free overlays, each behind a button. What an error alert
 * resolves to, why the long dialog closed and which part of the overlay was pressed all end up in
 * one piece of state, shown in the output at the top. A later answer replaces the earlier one.
 */
import { useState } from "react";
import { ApiError, type SuggestedAction } from "../../../core/api/api_error";
import { Button } from "../../core/button";
import { Dialog, DialogActions, DialogContent, DialogTitle } from "../../core/dialog";
import { Form } from "../../core/form";
import { tell } from "../../dialogs/ask";
import { tellApiError } from "../../dialogs/tell_api_error";
import { appendToDOM, appendToDOMWithPromise, Overlay } from "../../overlays/dom_overlay";
import { States } from "../states";

/**
 * Fields are assigned onto a real ApiError, so it stays an instance of that class. Without an
 * errorCode the field is still set, to undefined.
 */
function failure(suggestedAction: SuggestedAction, errorCode?: string): ApiError {
  const uiTitle = { i18nKey: "common:genericErrorTitle" } as const;
  const uiMessage = "The service was not in the mood.";
  return Object.assign(new ApiError(), { suggestedAction, errorCode, uiTitle, uiMessage });
}

/**
 * The name is both React key and button text, so it must be unique. The first two carry equal
 * errors and differ only in isPageLoad, which shows what that flag changes.
 */
const errors: [name: string, isPageLoad: boolean, error: ApiError][] = [
  ["retry", false, failure("retry")],
  ["retry of a page", true, failure("retry")],
  ["edit", false, failure("edit", "TooManyRecipients")],
  ["logout", false, failure("logout")],
  ["cancel", false, failure("cancel")],
];

export default function Alerts() {
  const [closedWith, setClosedWith] = useState("");
  const [isOpen, setOpen] = useState(false);
  // Handed along with every error. Both do nothing, so pressing them repeats no request.
  const help = { retry: () => undefined, edit: () => undefined };

  return (
    <>
      <output data-testid="closed-with">{closedWith}</output>
      <States of="tellApiError">
        {errors.map(([name, isPageLoad, error]) => (
          <Button
            key={name}
            variant="outlined"
            onClick={() =>
              void tellApiError(error, { isPageLoad, ...help })
                .then(String)
                .then(setClosedWith)
            }
          >
            Error: {name}
          </Button>
        ))}
      </States>
      <States of="Dialog">
        <Button variant="outlined" onClick={() => setOpen(true)}>
          Long dialog
        </Button>
        <Dialog open={isOpen} onClose={setClosing} fillsPhones pageTitle="A long dialog">
          <Form onSubmit={() => setOpen(false)}>
            <DialogTitle>Class Rules</DialogTitle>
            <DialogContent>
              {Array.from({ length: 40 }, (_, line) => (
                <p key={line}>We listen when others speak, even if we know it already.</p>
              ))}
            </DialogContent>
            <DialogActions>
              <Button variant="outlined" onClick={() => setOpen(false)}>
                Cancel
              </Button>
              <Button variant="contained" onClick={() => void tell({ title: "Agreed" })}>
                Agree
              </Button>
            </DialogActions>
          </Form>
        </Dialog>
      </States>
      <States of="appendToDOM">
        <Button
          variant="outlined"
          onClick={async () => {
            // A promise settles once, so the first press decides between "inside" and "outside",
            // and a later resolve has no effect.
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
            // Each press keeps its own remover, so a second press within the two seconds doesn't
            // cut the first news short.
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

  // Runs when the Dialog itself asks to close. Cancel and the form's submit call setOpen directly,
  // so they leave the last answer in the output as it was.
  function setClosing(reason: string) {
    setClosedWith(reason);
    setOpen(false);
  }
}

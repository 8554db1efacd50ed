/*
 * The dialog in which a teacher picks colleagues and sends them an activity or an invitation. All
 * lasting state lives in one `Colleagues` model, and the components here are observers that read
 * it and call its methods. The dialog shows a spinner until the model has its rows, then either
 * the list to choose from or a summary with a preview of the letter. Some values of `cta` go
 * straight to the list and never show the summary. The buttons at the bottom wait for the rows as
 * well.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useState, type ReactNode } from "react";
import { ExitButton } from "../../console/elements/exit_button";
import { ModalHeader } from "../../console/elements/modal_header";
import { BackButton } from "../../console/elements/square_buttons";
import { accountStore } from "../../core/account/account_store";
import { validateEmail } from "../../core/shared/validate_email";
import { Button } from "../../design/core/button";
import { ButtonBase } from "../../design/core/button_base";
import { Checkbox } from "../../design/core/checkbox";
import { CircularProgress } from "../../design/core/circular_progress";
import { DialogActions, DialogContent } from "../../design/core/dialog";
import { TextField } from "../../design/core/text_field";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { ClassLinks } from "./class_links";
import { Colleagues, type Colleague, type ColleaguesInputs } from "./colleagues";
import SharedActivity from "./shared_activity";
import styles from "./sharing.module.css";

interface ShareWithTeachersProps extends ColleaguesInputs {
  /** Closes with true once it is sent. */
  dialog: OpenDialog<boolean>;
}

type Props = { model: Colleagues };

export default observer(function ShareWithTeachers({ dialog, ...inputs }: ShareWithTeachersProps) {
  // Made once, in the initializer, so choices survive each render. `inputs` is a new object every
  // time, but only the first one reaches the model.
  const [model] = useState(() => new Colleagues(inputs, dialog));
  useEffect(() => {
    // The same way out as the exit button and "No thanks", so it is logged like them. From the
    // list it leaves the dialog and doesn't go back to the summary.
    dialog.onEscape = model.leave;
    // Runs in the effect and not in the model's constructor, because a render must not send
    // requests.
    void model.load();
  }, [dialog, model]);
  const { isChoosing, onlyChooses, cta } = model;
  // Going back makes sense only where the list was opened from the summary. A dialog that starts
  // with the list gets the exit button in its place.
  const canGoBack = isChoosing && !onlyChooses;
  return (
    <>
      <ModalHeader title={isChoosing ? "Select Teachers" : headerOf(model)}>
        {canGoBack ? (
          <BackButton onClick={() => model.choose(false)} />
        ) : (
          <ExitButton onClick={model.leave} />
        )}
      </ModalHeader>
      <DialogContent className={styles.lines}>
        {!model.colleagues ? (
          <CircularProgress aria-label="Loading..." />
        ) : isChoosing ? (
          <>
            {cta === "prompt-details" && <h3>Email This Activity to Other Teachers</h3>}
            <List model={model} />
          </>
        ) : (
          <Summary model={model} />
        )}
      </DialogContent>
      {model.colleagues && (
        <DialogActions>
          {!onlyChooses && (
            <Button variant="outlined" onClick={model.leave}>
              No thanks
            </Button>
          )}
          <Button variant="contained" disabled={!model.selected.length} onClick={() => void model.send()}>
            {cta === "kva1" ? "Email Teachers" : model.sendsActivity ? "Send Activity" : "Send Invites"}
          </Button>
        </DialogActions>
      )}
    </>
  );
});

/**
 * A plain function called during the dialog's render, so what it reads from the model and the
 * stores is tracked there. Only "kva1" has a header of its own here; the others leave it empty and
 * put their heading in the content.
 */
function headerOf({ cta, inputs, goOn }: Colleagues): ReactNode {
  if (cta !== "kva1") return "";
  // An empty list is treated like a missing one, and the header then names the current class.
  if (inputs.sharedToClasses?.length) {
    return <ClassLinks words="Activity shared with" classIds={inputs.sharedToClasses} onLeave={goOn} />;
  }
  // May find nothing, for instance when no class is current; the header then says "Your Class".
  const current = accountStore.teachesSummaryList.find(
    ({ class_id }) => class_id === accountStore.getUserClassId(),
  );
  return `Activity Assigned to ${current?.name ?? "Your Class"}!`;
}

/**
 * Relies on `model.colleagues` being set, which the dialog checks before it renders the list.
 * Typing replaces the array but keeps the same objects in the same order, so a row's place remains
 * a fitting key and its field keeps focus and state.
 */
const List = observer(function List({ model }: Props) {
  return (
    <ul className={styles.colleagues}>
      {model.suggested.length > 0 && (
        <li>
          <Checkbox
            label="Select All"
            checked={model.areAllSelected}
            indeterminate={!model.areAllSelected && model.selected.length > 0}
            onChange={(_, isOn) => model.selectAll(isOn)}
          />
        </li>
      )}
      {model.colleagues!.map((colleague, place) => (
        // eslint-disable-next-line react/no-array-index-key -- rows are only added at the end
        <Row key={place} model={model} colleague={colleague} />
      ))}
    </ul>
  );
});

/**
 * Each row observes its own colleague, so a letter typed in one doesn't need the other rows to
 * render again.
 */
const Row = observer(function Row({ model, colleague }: Props & { colleague: Colleague }) {
  const { name, email, selected, isTyped } = colleague;
  // Set when the field is first left and never reset. It stands above the early return for
  // suggested rows, since hooks must run in the same order in every render.
  const [wasLeft, setLeft] = useState(false);
  const isValid = validateEmail(email);
  const tick = (_: unknown, isOn: boolean) => model.select(colleague, isOn);
  // A suggested row shows name and address as fixed text. Its checkbox is disabled when the
  // address isn't valid, matching the model, which would not send to it.
  if (!isTyped) {
    return (
      <li>
        <Checkbox
          checked={selected}
          disabled={!isValid}
          onChange={tick}
          label={
            <span dir="auto">
              {name} <small>{email}</small>
            </span>
          }
        />
      </li>
    );
  }
  // No complaint while somebody is still typing for the first time. After the field has been left,
  // half an address is marked as wrong, but an emptied field is not, as spare fields may stay
  // empty.
  const isWrong = wasLeft && email !== "" && !isValid;
  return (
    <li>
      <Checkbox aria-label={email || "New address"} checked={selected} disabled={!isValid} onChange={tick} />
      <TextField
        fullWidth
        type="email"
        aria-label="Email address"
        placeholder="Enter email address"
        value={email}
        error={isWrong}
        helperText={isWrong && "Please enter a valid email address."}
        onBlur={() => setLeft(true)}
        onChange={({ target }) => model.type(colleague, target.value)}
      />
    </li>
  );
});

/**
 * Shown when `isChoosing` is false, and "Edit" sets it to true. The heading follows `cta`, while
 * `sendsActivity` picks the letter: a note with the activity's card, or an invitation to try
 * Kivora.
 */
const Summary = observer(function Summary({ model }: Props) {
  // `senderName` isn't observable. It can be read here because the model sets it before the rows,
  // and this is rendered only once they are there.
  const { inputs, cta, sendsActivity, senderName, recipients } = model;
  return (
    <>
      {cta === "kva1" && <h3>Also Send To Other Teachers at Your School?</h3>}
      {cta === "share_post_approval" && (
        <>
          <h3>Love Kivora?</h3>
          <p>Invite other teachers at your school to try it!</p>
        </>
      )}
      {!sendsActivity && cta !== "share_post_approval" && (
        <h3>Invite Teachers at Your School to Try Kivora!</h3>
      )}
      <p>
        Send to: <span dir="auto">{recipients}</span>{" "}
        <ButtonBase className={styles.action} onClick={() => model.choose(true)}>
          Edit
        </ButtonBase>
      </p>
      <blockquote className={styles.letter}>
        <p>Hello - </p>
        {sendsActivity ? (
          <>
            <p>I wanted to show you this activity I did with my class using Kivora.</p>
            <p>Let me know if you have any questions!</p>
          </>
        ) : (
          <>
            <p>I've been using Kivora with my students and we love it.</p>
            <p>It's helped me motivate my students, save time, and organize my class.</p>
            <p>
              I think you'll like it - check it out at {window.location.origin}/#/try_kivora and let me know
              if I can help you get started.
            </p>
          </>
        )}
        {senderName && <p dir="auto">- {senderName}</p>}
        {sendsActivity && inputs.activity && <SharedActivity activity={inputs.activity} />}
      </blockquote>
    </>
  );
});

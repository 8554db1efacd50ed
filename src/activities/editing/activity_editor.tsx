/*
 * Draws the editor of an activity around a single ActivityForm, which holds the values, the limits
 * and the deeds. ActivityEditor creates the form and hands it to Words, which passes it on to
 * Voice, Attachment and ActivityOptions. Fields show what form.activity holds and send each change
 * back through form.write, and the MobX observers redraw from there. While an example or template
 * is being attached, that flow takes the place of the editor, which is hidden but stays mounted.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useState } from "react";
import { AddButton } from "../../console/elements/add_button";
import { AudioPlayer } from "../../console/elements/audio_player";
import { PageHeader } from "../../console/elements/modal_header";
import { BackButton } from "../../console/elements/square_buttons";
import type { ItemRecord } from "../../core/records/item";
import { Button } from "../../design/core/button";
import { IconButton } from "../../design/core/icon_button";
import { joinClasses } from "../../design/core/join_classes";
import { TextField } from "../../design/core/text_field";
import { Delete } from "../../design/icons/delete";
import { Microphone } from "../../design/icons/microphone";
import { AttachmentDisplay, ItemAttachmentFlow } from "../../journal";
import { LtiFeedBanner } from "../../console/learning_platform/feed_banner";
import { AudioClipRecorder } from "../../media";
import { useText } from "../../strings";
import { ActivityForm, type ActivityFormInputs, type AttachmentKind } from "./activity_form";
import { ActivityOptions } from "./activity_options";
import styles from "./editing.module.css";
import { keepUnfinished } from "./unfinished_activity";

interface ActivityEditorProps extends ActivityFormInputs {
  title: string;
}

/** Where a teacher writes an activity: as a page, or in a dialog that fills the window. */
export default observer(function ActivityEditor({ title, ...inputs }: ActivityEditorProps) {
  // The function form of useState creates the form on the first render only. Inputs that change
  // later do not reach it, so another activity needs a newly mounted editor, for instance by
  // another key.
  const [form] = useState(() => new ActivityForm(inputs));
  // guard returns the function that ends it, and React calls that on unmount. An answer to a save
  // that arrives afterwards no longer calls onSaved.
  useEffect(() => form.guard(), [form]);
  // Whatever keepUnfinished returns is the cleanup of this effect, so the arrow has to pass it on.
  useEffect(() => keepUnfinished(form), [form]);
  const t = useText("activityLibrary");
  // Undefined while nobody attaches anything. A stored item turns the flow from creating to
  // editing: a new template gives "create_template" for both flow types below, while a stored one
  // gives "edit_template" for creativeFlowType and leaves createFlowType at "create_template".
  const { attaching } = form;
  return (
    <>
      {attaching && (
        <div
          className={styles.attaching}
          data-testid={`:edit-prompt-details-${attaching.stored ? "edit" : "create"}-item`}
        >
          <ItemAttachmentFlow
            itemUploadType={attaching.stored ? "edit" : "new"}
            originalItem={attaching.stored}
            unfinished={attaching.unfinished}
            madeFor={form.madeFor}
            classId={inputs.isInClass ? form.activity.class_id : undefined}
            isAttachment
            attachmentTargetType="prompt"
            initialTitle={
              attaching.kind === "example" ? "Add Example to Activity" : "Add Template to Activity"
            }
            createFlowType={`create_${attaching.kind}`}
            creativeFlowType={`${attaching.stored ? "edit" : "create"}_${attaching.kind}`}
            onCancelFn={form.stopAttaching}
            uploadSuccessFn={({ response }) => form.attached(response)}
          />
        </div>
      )}
      {/* Stays meanwhile, with its recording and the place to which one had scrolled. */}
      <div
        className={styles.editor}
        hidden={attaching !== undefined}
        data-testid=":edit-prompt-details-summary"
      >
        <PageHeader title={title}>
          <BackButton testId=":close-edit-activity-modal-btn" onClick={() => void form.leave()} />
        </PageHeader>
        {form.activity.is_from_lms_session && (
          <LtiFeedBanner type="ltiActivityBanner" connectedLmsNames={["canvas"]} />
        )}
        <div className={styles.fields}>
          <Words form={form} />
        </div>
        <footer className={styles.footer}>
          <Button
            variant="contained"
            color="secondary"
            size="large"
            testId=":district-setup-return-to-intro-btn"
            disabled={!form.canSave}
            onClick={() => void form.save()}
          >
            {t(form.isGivenOutNow ? "assignActivity:assignNow" : "activityLibrary:editActivity.save")}
          </Button>
        </footer>
      </div>
    </>
  );
});

/**
 * The fields from the name down to the options. It is an observer of its own, so a keystroke
 * redraws it through what it reads itself, without waiting for new props from the editor.
 */
const Words = observer(function Words({ form }: { form: ActivityForm }) {
  const t = useText("activityLibrary");
  const { activity, limits } = form;
  // Full means at the limit, not beyond it, because maxLength stops the typing there and a longer
  // text would not come about by typing. With a limit of 5, the fifth character already brings up
  // the message. Missing notes count as 0.
  const areNotesFull = (activity.teacher_notes?.length ?? 0) >= limits.teacher_notes;
  const hint = (text: string) => <small className={styles.hint}>{text}</small>;
  // Missing values become empty strings, which keeps the inputs controlled by React from the first
  // render on. The instructions get a maxLength only if the form says that the limit may cut them.
  // Otherwise the browser sets no bound and form.write decides what it accepts, as for texts that
  // were stored longer than the limit.
  return (
    <>
      <TextField
        id="kv-activity-name"
        fullWidth
        autoFocus
        label={
          <>
            {t("activityLibrary:editActivity.activityName")}{" "}
            {hint(t("activityLibrary:editActivity.required"))}
          </>
        }
        placeholder="e.g. Writer's Workshop"
        maxLength={limits.name}
        value={activity.name ?? ""}
        onChange={({ target }) => form.write("name", target.value)}
      />
      <section>
        <TextField
          multiline
          fullWidth
          rows={5}
          maxRows={16}
          label={t("activityLibrary:editActivity.studentInstructions")}
          placeholder="Type instructions for your students..."
          maxLength={form.cutsAtLimit("text") ? limits.text : undefined}
          value={activity.text ?? ""}
          onChange={({ target }) => form.write("text", target.value)}
        />
        <div className={styles.additions}>
          <Voice form={form} />
          <Attachment form={form} kind="example" item={activity.example_item}>
            {t("activityLibrary:editActivity.addMultimediaInstructions")}
          </Attachment>
        </div>
      </section>
      <section>
        <h2 className={styles.heading}>{t("activityLibrary:editActivity.studentTemplate")}</h2>
        <p className={styles.hint}>{t("activityLibrary:editActivity.studentsWillRespond")}</p>
        <div className={styles.additions}>
          <Attachment form={form} kind="template" item={activity.template_item}>
            {t("activityLibrary:editActivity.addTemplate")}
          </Attachment>
          <TemplateWarning kind={activity.template_item?.primary_item_type} />
        </div>
      </section>
      <TextField
        multiline
        fullWidth
        rows={3}
        maxRows={12}
        label={
          <>
            {t("activityLibrary:editActivity.teacherNotes")}{" "}
            {hint(t("activityLibrary:editActivity.notVisibleToStudents"))}
          </>
        }
        placeholder="Add information about this activity that’s only visible to teachers..."
        maxLength={limits.teacher_notes}
        value={activity.teacher_notes ?? ""}
        error={areNotesFull}
        helperText={areNotesFull && `Teacher notes may be up to ${limits.teacher_notes} characters.`}
        onChange={({ target }) => form.write("teacher_notes", target.value)}
      />
      <ActivityOptions form={form} />
    </>
  );
});

/**
 * Shows one of three states, checked in this order: a stored recording, a recorder, or the button
 * that leads to it.
 */
const Voice = observer(function Voice({ form }: { form: ActivityForm }) {
  const t = useText("activityLibrary");
  const { audio_instructions_url: stored } = form.activity;
  // A stored recording comes before the recorder, so it has to be removed before a new one can be
  // made here.
  if (stored) {
    return (
      <div className={styles.voice}>
        <AudioPlayer audio={stored} />
        <IconButton aria-label="Delete" testId=":remove-audio-btn" onClick={() => void form.removeVoice()}>
          <Delete />
        </IconButton>
      </div>
    );
  }
  if (form.isAddingVoice) {
    // The way back is offered only while the recorder is idle, so nobody leaves in the middle of
    // recording or loading. The recorder works on the same form.voice that is read here, which is
    // how these two flags reach this component.
    const { recordingAudio, loadingAudio } = form.voice;
    return (
      <div className={joinClasses(styles.voice, styles.newVoice)}>
        {!recordingAudio && !loadingAudio && (
          <BackButton testId=":stop-adding-audio-btn" onClick={form.leaveVoice} />
        )}
        <AudioClipRecorder audioVars={form.voice} recordTestId=":start-audio-recording-btn" />
      </div>
    );
  }
  // addVoice is handed over unwrapped, like leaveVoice and stopAttaching, so all three must work
  // without being called on the form.
  return (
    <Button
      variant="outlined"
      color="primary"
      startIcon={<Microphone size={20} />}
      testId=":add-voice-instructions-btn"
      onClick={form.addVoice}
    >
      {t("activityLibrary:editActivity.addVoiceInstructions")}
    </Button>
  );
});

interface AttachmentProps {
  form: ActivityForm;
  /**
   * Names the slot of the activity, and with it the titles and test ids.
   */
  kind: AttachmentKind;
  item?: ItemRecord | null;
  /** What the button says that adds one. */
  children: string;
}

/**
 * No observer itself: Words reads the item from the activity and passes it in, so attaching or
 * removing one arrives here as a changed prop.
 */
function Attachment({ form, kind, item, children }: AttachmentProps) {
  // Null and undefined both mean an empty slot. The test id differs from the kind for templates:
  // "template" gives ":add-student-template-btn", "example" gives ":add-example-btn".
  if (!item) {
    return (
      <AddButton
        testId={`:add-${kind === "template" ? "student-template" : kind}-btn`}
        onClick={() => void form.attach(kind)}
      >
        {children}
      </AddButton>
    );
  }
  // A click calls attach with nothing but the kind, just as the add button does, so the form
  // itself has to find out whether there is an item to edit.
  return (
    <AttachmentDisplay
      attachmentItem={item}
      title={kind === "template" ? "Template" : "Example"}
      onClickFn={() => void form.attach(kind)}
      removeItemFn={() => void form.detach(kind)}
    />
  );
}

/**
 * Keyed by primary_item_type. The Partial makes a lookup possibly undefined for the compiler, as
 * types without an entry have no warning.
 */
const WARNINGS: Partial<Record<string, string>> = {
  pdf: "Warning: Students cannot draw or label PDFs. If you want students to draw or label, save one page of this PDF as a jpg or png.",
  album:
    "Warning: Students cannot draw or label albums. If you want students to draw or label, add just one image.",
  link: "Warning: Students cannot draw or label on top of links. If you want students to draw or label, take screenshot of this webpage and upload that instead.",
};

/**
 * A template of type "pdf" finds its text and shows it. A type that is not in the table, or no
 * template at all, finds nothing, and React renders nothing.
 */
function TemplateWarning({ kind = "" }: { kind?: string }) {
  return WARNINGS[kind] && <p className={styles.warning}>{WARNINGS[kind]}</p>;
}

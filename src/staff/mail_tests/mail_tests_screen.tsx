/*
 * Draws the dashboard for sending test mails from the table in MAIL_TABS. The screen holds which
 * tab is open and one guard for sending, while each form holds its own typed values. On sending, a
 * form turns its values into parameters, the screen adds the kind of mail and makes the request,
 * and a short message reports success.
 */
import { useState } from "react";
import { defineScreen, ScreenController } from "../../console/screen";
import { getOnce } from "../../core/api/request";
import type { EmailTest } from "../../core/records/email_tests";
import { useOneAtATime } from "../../core/utils/one_at_a_time";
import { Checkbox } from "../../design/core/checkbox";
import { Radio, RadioGroup } from "../../design/core/radio";
import { Tab, Tabs } from "../../design/core/tabs";
import { flash, tell } from "../../design/dialogs/ask";
import { StaffPage, staffFrame } from "../frame/staff_page";
import { TextBox, ToolForm, type Wait } from "../frame/tool_form";
import { MAIL_TABS, mailParams, type MailField, type MailForm } from "./mail_tabs";
import styles from "./mail_tests_screen.module.css";

const FLASH_MS = 1500;

/** All forms stand there all the time, so that nothing typed is lost with a look at another. */
function MailTestsScreen() {
  // The title serves as the value of the tab, and this relies on MAIL_TABS having at least one
  // entry.
  const [open, setOpen] = useState(MAIL_TABS[0]!.title);
  // Shared by all forms, so while one mail is under way the forms on the other tabs aren't ready
  // either.
  const sending = useOneAtATime();

  // The form brings its own wait, so the request is tied to the form that was pressed. Without a
  // reply there is no success message.
  const send = (wait: Wait, test_type: EmailTest, params: object) =>
    sending.run(async () => {
      const reply = await wait(getOnce("/api/admin/tests/email_tests", { test_type, ...params }));
      if (reply) void flash("Test Email Successfully Sent", FLASH_MS);
    });

  return (
    <StaffPage>
      <Tabs aria-label="Emails" className={styles.tabs} value={open} onChange={setOpen}>
        {MAIL_TABS.map(({ title }) => (
          <Tab key={title} value={title} label={title} />
        ))}
      </Tabs>
      {MAIL_TABS.map(({ title, test, note, forms }) => (
        <section key={title} aria-label={title} hidden={title !== open} className={styles.forms}>
          {note && <p>{note}</p>}
          {forms.map((form) => (
            <TestForm
              key={form.button}
              form={form}
              isReady={!sending.isBusy}
              send={(wait, params) => send(wait, test, params)}
            />
          ))}
        </section>
      ))}
    </StaffPage>
  );
}

interface TestFormProps {
  form: MailForm;
  isReady: boolean;
  send: (wait: Wait, params: object) => unknown;
}

function TestForm({ form, isReady, send }: TestFormProps) {
  // Each field gets an entry from the start, an empty string if it has no start, which is why the
  // value can be read below without a check.
  const [values, setValues] = useState<Record<string, string>>(() =>
    Object.fromEntries(form.fields.map(({ name, start = "" }) => [name, start])),
  );
  // The parameters are worked out when the form runs, so they carry the latest values. A change
  // copies the other values along, as setValues replaces the whole object.
  return (
    <ToolForm button={form.button} isReady={isReady} run={(wait) => send(wait, mailParams(form, values))}>
      {form.fields.map((field) => (
        <Field
          key={field.name}
          {...field}
          value={values[field.name]!}
          onChange={(value) => setValues({ ...values, [field.name]: value })}
        />
      ))}
    </ToolForm>
  );
}

interface FieldProps extends MailField {
  value: string;
  onChange: (value: string) => void;
}

/**
 * Choices are looked at before the warning, so a field with both would be drawn as radio buttons.
 */
function Field({ label, choices, warning, value, onChange }: FieldProps) {
  if (choices) {
    return (
      <RadioGroup aria-label={label} value={value} onChange={onChange}>
        {choices.map((choice) => (
          <Radio key={choice.value} {...choice} />
        ))}
      </RadioGroup>
    );
  }
  // The tick is kept as text, since all values of a form are strings. The change is stored first
  // and the warning shown afterwards without waiting for it, so it informs but doesn't hold the
  // change back.
  if (warning) {
    return (
      <Checkbox
        label={label}
        checked={value === "true"}
        onChange={(_, isTicked) => {
          onChange(String(isTicked));
          if (!isTicked) void tell({ message: warning });
        }}
      />
    );
  }
  return <TextBox label={label} value={value} onChange={onChange} />;
}

export default defineScreen(ScreenController, MailTestsScreen, {
  frame: staffFrame("Email Tests Dashboard"),
});

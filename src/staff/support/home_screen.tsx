/*
 * The starting page of the support look-ups, with one form for people and one for classes. What is
 * typed lives in local state, is trimmed, and is handed to openSupportPage along with the kind of
 * page to open; nothing is fetched here.
 */
import { useState } from "react";
import { defineScreen, ScreenController } from "../../console/screen";
import { Button } from "../../design/core/button";
import { Form } from "../../design/core/form";
import { TextField } from "../../design/core/text_field";
import styles from "./support.module.css";
import { openSupportPage, supportFrame } from "./trail";

/** What the Enter key looks up at once. Anything else is a name. */
const ID_OR_ADDRESS = /^\S+[@.]\S+$/;

/** For whatever somebody who needs help has told: a name, an address, an id. */
function SupportHomeScreen() {
  const [person, setPerson] = useState("");
  const [classId, setClassId] = useState("");
  // Trimmed on each render, so spaces alone count as empty: the buttons stay disabled and
  // submitting does nothing.
  const [personKey, classKey] = [person.trim(), classId.trim()];
  return (
    <section className={styles.page}>
      <Form
        className={styles.box}
        onSubmit={() => {
          // Text such as a@b or a.b opens the user page; "Ann Lee" has a space and "Ann" has
          // neither sign, so both go to the name search. The buttons below skip this guess.
          if (personKey) openSupportPage(ID_OR_ADDRESS.test(personKey) ? "user" : "userSearch", personKey);
        }}
      >
        <Field label="Person ID, Email, or Name" value={person} onChange={setPerson} />
        <div className={styles.buttons}>
          <Button variant="outlined" disabled={!personKey} onClick={() => openSupportPage("user", personKey)}>
            Search Person ID
          </Button>
          <Button variant="outlined" disabled={!personKey} onClick={() => openSupportPage("user", personKey)}>
            Search Person Email
          </Button>
          <Button
            variant="outlined"
            disabled={!personKey}
            onClick={() => openSupportPage("userSearch", personKey)}
          >
            Search Person Name
          </Button>
        </div>
      </Form>
      <Form
        className={styles.box}
        onSubmit={() => {
          if (classKey) openSupportPage("classSettings", classKey);
        }}
      >
        <Field label="Class ID" value={classId} onChange={setClassId} />
        <div className={styles.buttons}>
          <Button type="submit" variant="outlined" disabled={!classKey}>
            Search Class ID
          </Button>
        </div>
      </Form>
    </section>
  );
}

interface FieldProps {
  label: string;
  value: string;
  onChange: (value: string) => void;
}

/**
 * A placeholder vanishes once something is typed, so the label is also given as aria-label.
 */
function Field({ label, value, onChange }: FieldProps) {
  return (
    <TextField
      fullWidth
      aria-label={label}
      placeholder={label}
      autoComplete="off"
      spellCheck={false}
      value={value}
      onChange={({ target }) => onChange(target.value)}
    />
  );
}

/**
 * The base controller is enough, since there is nothing to load.
 */
export default defineScreen(ScreenController, SupportHomeScreen, { frame: supportFrame() });

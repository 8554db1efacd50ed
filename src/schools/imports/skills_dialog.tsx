/*
 * Draws the dialog that imports a school's skills from a CSV file. A single SkillsImport holds the
 * state, and PAGES gives each of its page names a title, a body and, where there is something to
 * press, a footer. The footers drive the model: one hands over the chosen file, the other goes
 * back for a better file or starts the import. The bodies only show what the model has found.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { PagedDialog, Waiting, type DialogPage } from "../../console/paged_dialog/paged_dialog";
import { Button } from "../../design/core/button";
import { Link } from "../../design/core/link";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { findHelpAddress, HelpLink } from "../dashboard/help_link";
import styles from "./imports.module.css";
import { ChooseFile, Lines, Summary } from "./parts";
import { SkillsImport, type SkillsPage } from "./skills_import";

const TEMPLATE = "/static/kv/xls/skills_template.xlsx";

type Props = { model: SkillsImport };

function Choose() {
  return (
    <div className={styles.page}>
      <p>Use the skills import tool to set up schoolwide skills.</p>
      <p>
        Teachers can associate skills and star ratings with student work to track student progress over time.
      </p>
      <Film />
      <ol className={styles.steps}>
        <li>
          Browse our <HelpLink to="addSkillsHelpLink">library of Skills templates</HelpLink>. To modify a
          template, create a copy of it.
        </li>
        <li>
          To use your own set of skills, copy our <Link href={TEMPLATE}>Google Sheets template</Link> or
          download our <Link href={TEMPLATE}>Microsoft Excel template</Link>.
        </li>
        <li>
          <HelpLink to="skillsVideoLink">Watch the video</HelpLink>, follow these{" "}
          <HelpLink to="addSkillsHelpLink">step by step instructions</HelpLink>, or join our{" "}
          <HelpLink to="skillsWebinarLink">Skills webinar</HelpLink> to learn how to build out your skills.
        </li>
        <li>Save your skills data as a CSV file.</li>
        <li>Import your skills CSV below.</li>
      </ol>
    </div>
  );
}

/**
 * An observer of its own, because Choose around it is none: observable state read for the address
 * redraws only this part. Without an address no player is drawn.
 */
const Film = observer(function Film() {
  const address = findHelpAddress("skillsVideoLink");
  return (
    address && (
      // eslint-disable-next-line jsx-a11y/media-has-caption -- nobody speaks in it
      <video
        controls
        preload="metadata"
        src={address}
        aria-label="How schools use skills"
        className={styles.film}
      />
    )
  );
});

/**
 * The model sets upload only when there are no errors, so the summary and "Upload Success!" appear
 * together, and a list of errors comes with "not uploaded".
 */
const Issues = observer(function Issues({ model: { errors, upload } }: Props) {
  // With errors there is no upload to read from, so the empty object and the zeros keep this line
  // from failing.
  const { num_new_skills = 0, num_updated_skills = 0 } = upload?.counts ?? {};
  return (
    <div className={styles.page}>
      {!errors.length && (
        <>
          <h3>Skills Import Summary</h3>
          <Summary
            columns={{
              "New Skills": [`${num_new_skills} new skills`],
              "Updated Skills": [`${num_updated_skills} updated skills`],
            }}
          />
        </>
      )}
      <h3>Upload CSV</h3>
      <p>{upload ? "Upload Success!" : "Skills CSV not uploaded."}</p>
      <h3>Validate CSV</h3>
      {errors.length ? <Lines lines={errors} /> : <p>No Errors in the CSV file!</p>}
    </div>
  );
});

/**
 * Offers one way on at a time. perform needs a stored upload, so its button must not appear beside
 * errors; it is disabled while the model is busy.
 */
const IssuesFooter = observer(function IssuesFooter({ model }: Props) {
  return model.errors.length ? (
    <Button color="primary" onClick={() => model.open("import")}>
      {"Fix CSV & Try Again"}
    </Button>
  ) : (
    <Button
      variant="contained"
      color="secondary"
      disabled={model.isBusy}
      onClick={() => void model.perform()}
    >
      {"Perform Skills Import >>"}
    </Button>
  );
});

/**
 * The Record type makes the compiler ask for an entry here whenever SkillsPage gets another name.
 */
const PAGES: Record<SkillsPage, DialogPage<SkillsImport>> = {
  import: {
    title: "Import Skills",
    Body: Choose,
    Footer: ({ model }) => <ChooseFile onChoose={(file) => void model.addFile(file)} />,
  },
  processing: { title: "Import Skills", Body: () => <Waiting>Processing...</Waiting> },
  issues: { title: "Import Status", Body: Issues, Footer: IssuesFooter },
};

export default function SkillsDialog({ dialog, orgId }: { dialog: OpenDialog; orgId: string }) {
  // The function makes the model on the first render only; a new one on each render would lose the
  // page and the results. A later change of orgId does not reach it.
  const [model] = useState(() => new SkillsImport(dialog, orgId));
  return <PagedDialog model={model} pages={PAGES} />;
}

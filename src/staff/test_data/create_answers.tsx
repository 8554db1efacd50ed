/*
 * Has the service look up a class and a prompt, then creates answers to that prompt for some or
 * all of the students found. `plan` decides what is drawn: load sets it from the reply and brings
 * up the choices, while create and the clear button empty it and bring back the first form. What
 * was typed outlasts both, as it is held in states of its own. At the press of the last button
 * chosenStudents turns the choice and the ticks into the IDs that are sent.
 */
import { useState } from "react";
import { get, post } from "../../core/api/request";
import type { AnswerPlan, TestAnswerStatus } from "../../core/records/test_data";
import { Button } from "../../design/core/button";
import { Checkbox } from "../../design/core/checkbox";
import { Radio, RadioGroup } from "../../design/core/radio";
import { flash, tell } from "../../design/dialogs/ask";
import { KeyboardDatePicker } from "../../design/inputs/date_pickers";
import { useText } from "../../strings";
import { TextBox, ToolForm, useWait } from "../frame/tool_form";
import { dayInSeconds } from "./assignment";
import { chosenStudents, type StudentChoice } from "./chosen_students";
import { Fact, Names } from "./facts";
import { IdsBox } from "./ids_box";
import styles from "./test_data.module.css";

const FLASH_MS = 1500;

/** Has students of a class answer one activity. */
export function CreateAnswers() {
  const t = useText();
  const [classId, setClassId] = useState("");
  const [promptId, setPromptId] = useState("");
  // May stay null: the summary then shows no date and the request carries undefined.
  const [publishDate, setPublishDate] = useState<Date | null>(null);
  const [skillIds, setSkillIds] = useState("");
  const [folderIds, setFolderIds] = useState("");
  const [plan, setPlan] = useState<AnswerPlan>();
  // "none" is ruled out, as this tool is there to create answers. "random" is no status of an
  // answer but leaves the pick to the service.
  const [status, setStatus] = useState<"random" | Exclude<TestAnswerStatus, "none">>("random");
  // Separate from `choice` below: this one says to whom the prompt is assigned, the other for whom
  // answers are created. Both are sent, and neither changes the other.
  const [assignment, setAssignment] = useState<"all" | "selected">("all");
  const [choice, setChoice] = useState<StudentChoice>("all");
  // The ticks outlast a switch to another choice and back. chosenStudents looks at them only when
  // the choice is "chosen".
  const [ticked, setTicked] = useState<readonly string[]>([]);
  const { isBusy, wait } = useWait();

  const load = async () => {
    if (!classId.trim() || !promptId.trim()) return tell({ title: "Must provide class ID and prompt ID" });
    const params = { class_id: classId, prompt_id: promptId, skill_ids: skillIds, tag_ids: folderIds };
    const reply = await wait(get<AnswerPlan>("/api/admin/tool/create_prompt_responses", params));
    if (!reply) return;
    // Ticks made for an earlier plan must not carry over: a student who is in both classes would
    // otherwise be ticked already.
    setTicked([]);
    setPlan(reply);
  };

  const create = async ({ class: { class_id }, prompt, students, skills, tags }: AnswerPlan) => {
    // IDs of class, prompt, skills and tags are those of the plan, not the text in the boxes.
    // Students are joined with ";;", so ada and cem become "ada;;cem", while skills and tags are
    // joined with line breaks. A list that the plan lacks stays undefined. With "random" the
    // students are drawn here, at the press, so another try after a failure may pick others.
    const done = await wait(
      post("/api/admin/tool/create_prompt_responses", {
        class_id,
        prompt_id: prompt.prompt_id,
        status,
        assignment,
        student_ids: chosenStudents(students, choice, ticked).join(";;"),
        publish_date: publishDate ? dayInSeconds(publishDate) : undefined,
        skill_ids: skills?.map(({ skill_id }) => skill_id).join("\n"),
        tag_ids: tags?.map(({ tag_id }) => tag_id).join("\n"),
      }),
    );
    // After a failure the plan and all choices stay, ready for another press.
    if (!done) return;
    // Back to the first form before the message is shown. Status, assignment and choice keep their
    // values for the next plan.
    setPlan(undefined);
    await flash("Responses successfully created", FLASH_MS);
  };

  // The plan is handed to create from this render, so what is sent belongs to the class and prompt
  // on display.
  if (plan) {
    return (
      <>
        <dl className={styles.facts}>
          <Fact title={`Class: ${plan.class.name}`}>{plan.class.class_id}</Fact>
          <Fact title={`Prompt: ${plan.prompt.name}`}>{plan.prompt.prompt_id}</Fact>
          {publishDate && (
            <Fact title="Publish Date:">{t("dates:angularMediumDate", { date: publishDate })}</Fact>
          )}
          <Fact title="Skills:">
            <Names of={plan.skills} kind="skills" />
          </Fact>
          <Fact title="Tags:">
            <Names of={plan.tags} kind="tags" />
          </Fact>
        </dl>
        <div>
          <Button variant="outlined" disabled={isBusy} onClick={() => setPlan(undefined)}>
            Clear Class/Prompt
          </Button>
        </div>
        <ToolForm button="Create Prompt Responses" run={() => create(plan)} isBusy={isBusy}>
          <RadioGroup label="Response Status:" value={status} onChange={setStatus}>
            <Radio value="random" label="Random" />
            <Radio value="approved" label="Approved" />
            <Radio value="unapproved" label="Unapproved" />
            <Radio value="draft" label="Draft" />
          </RadioGroup>
          <h2>Students:</h2>
          <RadioGroup label="Assign Prompt to:" value={assignment} onChange={setAssignment}>
            <Radio value="all" label="All Students" />
            <Radio value="selected" label="Students with Responses" />
          </RadioGroup>
          <RadioGroup label="Create responses for:" value={choice} onChange={setChoice}>
            <Radio value="all" label="All Students" />
            <Radio value="random" label="Random Students" />
            <Radio value="chosen" label="Choose individual students" />
          </RadioGroup>
          {choice === "chosen" && (
            <div className={styles.choices}>
              {plan.students.map(({ person_id, name }) => (
                <Checkbox
                  key={person_id}
                  label={`${name} - ${person_id}`}
                  checked={ticked.includes(person_id)}
                  onChange={(_, isOn) =>
                    setTicked(isOn ? [...ticked, person_id] : ticked.filter((id) => id !== person_id))
                  }
                />
              ))}
            </div>
          )}
        </ToolForm>
      </>
    );
  }
  return (
    <>
      <p>
        After choosing a class and prompt, you will choose students in the class to assign the prompt and
        create respones. If the prompt is not already in the class, this will first copy it to the class.
      </p>
      <ToolForm button="Get Students" run={load} isBusy={isBusy}>
        <TextBox label="Class ID" value={classId} onChange={setClassId} />
        <TextBox label="Prompt ID" value={promptId} onChange={setPromptId} />
        <KeyboardDatePicker
          fullWidth
          disableFuture
          label="Publish Date (optional, default today)"
          format="MMM DD YYYY"
          value={publishDate}
          onChange={setPublishDate}
        />
        <IdsBox of="skills" value={skillIds} onChange={setSkillIds} />
        <IdsBox of="folders" value={folderIds} onChange={setFolderIds} />
      </ToolForm>
    </>
  );
}

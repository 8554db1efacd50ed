/*
 * Lets staff fill a test class with made-up answers to an activity. planAnswers only reads, and
 * returns the students, skills and folders to choose from or work with. answerActivity then
 * provides the class with the activity, assigns it and writes one answer for each chosen student.
 * Both accept the same classes and activities, as they share testClass and requestedActivity.
 */
import type { AnswerPlan } from "../../../src/core/records/test_data";
import { activityRow, type ActivityRow } from "../../access/activities";
import { copyActivity } from "../../activities/copies";
import { noteDeed } from "../../core/deeds";
import { gone, overtaken, refused } from "../../http/errors";
import type { ClassRow } from "../../people/rows";
import type { StaffRequest } from "../rights";
import { answerMaker, APPROVAL, oneOf } from "./made_up";
import { firstTeacher, foldersIn, skillsIn, studentsOf, testClass } from "./test_class";

/**
 * Taken from the keys of APPROVAL, so a status added there can be chosen here at once.
 */
const STATUSES = Object.keys(APPROVAL) as (keyof typeof APPROVAL)[];

export function planAnswers(request: StaffRequest): AnswerPlan {
  const row = testClass(request);
  const { prompt_id, name } = requestedActivity(request);
  const [skills, tags] = [skillsIn(request, row), foldersIn(request, row)];
  // Empty skills and tags become undefined, which JSON leaves out.
  return {
    class: { class_id: row.class_id, name: row.class_name },
    prompt: { prompt_id, name },
    students: studentsOf(request, row),
    skills: skills.length ? skills : undefined,
    tags: tags.length ? tags : undefined,
  };
}

function requestedActivity({ service, db, parameters }: StaffRequest): ActivityRow {
  const activity = activityRow(service, parameters.text("prompt_id").trim());
  if (!activity) throw gone("There is no activity with this id.");
  const { prompt_id } = activity;
  // Whether something is a lesson isn't read from its own row but from others that name it as
  // their container.
  if (db.has("SELECT 1 FROM activity WHERE container_id = @prompt_id", { prompt_id })) {
    throw overtaken("This is a lesson.", "Please choose one of its activities.");
  }
  return activity;
}

/** Students answer an activity, which the class gets first if it hasn't got it. */
export function answerActivity(request: StaffRequest): void {
  const { service, db, parameters } = request;
  const row = testClass(request);
  const { class_id } = row;
  // The ids come as one text, joined by ";;". Those that aren't in the class drop out silently,
  // and the request is refused only if none remains.
  const chosen = new Set(parameters.text("student_ids").split(";;"));
  const students = studentsOf(request, row).filter(({ person_id }) => chosen.has(person_id));
  if (!students.length) throw refused("Please choose students of the class.");
  const wanted = parameters.text("status");
  // A status given by name leaves a list of one, from which the draw below can only take that one.
  // An unknown name leaves an empty list and is refused.
  const statuses = wanted === "random" ? STATUSES : STATUSES.filter((status) => status === wanted);
  if (!statuses.length) throw refused("There is no such status.");

  const skills = skillsIn(request, row).map(({ skill_id }) => skill_id);
  const folders = foldersIn(request, row).map(({ tag_id }) => tag_id);
  // If an answer fails, a copy made for the class is undone with the rest, and so are its skills,
  // folders and assignees.
  db.transaction(() => {
    const { prompt_id, publish_date, is_for_everyone } = activityOfClass(request, row);
    for (const skill_id of skills) db.put("activity_skill", { prompt_id, skill_id });
    for (const tag_id of folders) db.put("activity_tag", { prompt_id, tag_id });
    // For "all" the activity is opened to the whole class and the single names are cleared.
    // Otherwise the chosen students join those already named, unless the activity is for everyone,
    // which it then remains.
    if (parameters.text("assignment") === "all") {
      db.change("activity", { prompt_id, is_for_everyone: true });
      db.remove("activity_assignee", { prompt_id });
    } else if (!is_for_everyone) {
      for (const { person_id } of students) db.put("activity_assignee", { prompt_id, person_id });
    }
    const answer = answerMaker(service, class_id);
    for (const { person_id } of students) {
      // Drawn anew for each student, so "random" can give one class a mixture.
      const status = oneOf(statuses);
      // publish_date is never later than the present, so the span from it until now can't run
      // backwards.
      answer({ prompt_id, person_id, status, skills, folders, from: publish_date, until: service.now() });
    }
    noteDeed(request, class_id, `${students.length} made-up answers to ${prompt_id}`);
  });
}

/** The activity itself if it is the class's, else the copy that the class has of it, or gets now. */
function activityOfClass(request: StaffRequest, row: ClassRow): ActivityRow {
  const { service, db, parameters } = request;
  const { class_id } = row;
  const source = requestedActivity(request);
  const wanted = parameters.number("publish_date");
  // Fits the activity itself as well as a copy that names it as its source. If the class has
  // several, the newest is taken.
  const present = db.get<ActivityRow>(
    `SELECT * FROM activity WHERE class_id = @class_id AND @prompt_id IN (prompt_id, source_id)
     ORDER BY create_date DESC`,
    { class_id, prompt_id: source.prompt_id },
  );
  // The date sent comes first, then that of the class's activity, and Infinity stands for neither.
  // The minimum turns Infinity and future dates into now: if now is 1000, then 400 stays 400,
  // while 1200 or nothing gives 1000.
  const publish_date = Math.min(wanted ?? (present ? present.publish_date : Infinity), service.now());
  if (present) {
    db.change("activity", { prompt_id: present.prompt_id, publish_date });
    // The row was read before the change, so the new date is put in by hand.
    return { ...present, publish_date };
  }
  // The copy starts out assigned to nobody; answerActivity opens it to all or names the chosen
  // students.
  const prompt_id = copyActivity(service, source, firstTeacher(request, row), {
    class_id,
    publish_date,
    state: "published",
    is_for_everyone: 0,
  });
  // Read back because the caller needs the row, and the copying gave only its id.
  return activityRow(service, prompt_id)!;
}

/*
 * Shows staff what they are about to fill a class with, then fills it with community activities
 * and made-up answers. `checkAssignment` reads the class, its folders and the usable skills among
 * those asked for. `assignActivities` checks the order first, then copies each drawn activity into
 * the class, links a skill and a folder to it and lets every student draw a status. Both find
 * class and skills through the same helpers, so an id counts for both or for neither.
 */
import {
  MOST_ACTIVITIES,
  type CheckedAssignment,
  type TestAnswerStatus,
} from "../../../src/core/records/test_data";
import type { ActivityRow } from "../../access/activities";
import { copyActivity } from "../../activities/copies";
import { noteDeed } from "../../core/deeds";
import { writeInSlices } from "../../core/slices";
import { DAY } from "../../days";
import { overtaken, refused } from "../../http/errors";
import type { StaffRequest } from "../rights";
import { typedList } from "../tools/typed_list";
import { answerMaker, APPROVAL, oneOf } from "./made_up";
import { firstTeacher, foldersIn, skillsIn, studentsOf, testClass } from "./test_class";

export function checkAssignment(request: StaffRequest): CheckedAssignment {
  const row = testClass(request);
  // Without a usable skill, `skills` becomes undefined instead of an empty list.
  const skills = skillsIn(request, row);
  return {
    class: { class_id: row.class_id, name: row.class_name },
    skills: skills.length ? skills : undefined,
    tags: request.db.all(
      "SELECT tag_id, tag_name AS name FROM class_tag WHERE class_id = @class_id ORDER BY create_date",
      { class_id: row.class_id },
    ),
  };
}

/**
 * `none` has no approval status and so is no key of `APPROVAL`. `Object.hasOwn` keeps inherited
 * names such as `toString` from passing as a status.
 */
const isStatus = (text: string): text is TestAnswerStatus => text === "none" || Object.hasOwn(APPROVAL, text);

/** Activities of the community, by chance on the days asked for, with answers by chance. */
export async function assignActivities(request: StaffRequest): Promise<void> {
  const { service, db, parameters } = request;
  const row = testClass(request);
  const { class_id } = row;
  const count = parameters.number("num_prompts") ?? 0;
  const [start, end] = [parameters.number("start_date"), parameters.number("end_date")];
  const statuses = typedList(parameters, "statuses").filter(isStatus);
  if (!Number.isInteger(count) || count < 1 || count > MOST_ACTIVITIES) {
    throw refused(`Please ask for 1 to ${MOST_ACTIVITIES} activities.`);
  }
  // The last day counts whole, as far as it has come.
  const last = Math.min((end ?? 0) + DAY - 1, service.now());
  // A missing end counts as 0 above, which puts `last` before any real start, so it ends here too,
  // as does a start in the future.
  if (!start || start > last || !statuses.length) throw refused("Please choose days and statuses.");
  // The inner `IS NOT NULL` is needed: `NOT IN` over a list with a null in it is true for no row,
  // and the library would look empty.
  const library = db.all<ActivityRow>(
    `SELECT * FROM activity JOIN activity_audience USING (prompt_id) WHERE audience = 'community_prod_v2'
       AND class_id IS NULL AND prompt_id NOT IN (SELECT container_id FROM activity WHERE container_id IS NOT NULL)
     ORDER BY random() LIMIT @count`,
    { count },
  );
  if (!library.length) throw overtaken("The community library is empty.");

  const author = firstTeacher(request, row);
  const students = studentsOf(request, row);
  const [skills, folders] = [skillsIn(request, row), foldersIn(request, row)];
  // Made once for the whole order, so that all its activities draw on the same pictures.
  const answer = answerMaker(service, class_id);
  // A small library gives some of its activities more than once.
  const sources = Array.from({ length: count }, (_, place) => library[place % library.length]!);
  const assign = (source: ActivityRow) => {
    const publish_date = start + Math.random() * (last - start);
    const prompt_id = copyActivity(service, source, author, { class_id, publish_date, state: "published" });
    // Drawn once for each activity: its answers carry the same skill and folder as the activity
    // itself.
    const given = {
      skills: skills.length ? [oneOf(skills).skill_id] : [],
      folders: folders.length ? [oneOf(folders).tag_id] : [],
    };
    for (const skill_id of given.skills) db.put("activity_skill", { prompt_id, skill_id });
    for (const tag_id of given.folders) db.put("activity_tag", { prompt_id, tag_id });
    for (const { person_id } of students) {
      const status = oneOf(statuses);
      if (status !== "none") {
        // Starting at `publish_date` keeps an answer from being older than its activity.
        answer({ ...given, prompt_id, person_id, status, from: publish_date, until: last });
      }
    }
  };
  await writeInSlices(db, sources, assign);
  noteDeed(request, class_id, `${count} activities with made-up answers`);
}

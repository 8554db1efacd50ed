/*
 * Copies one person's activity library into another's as a staff job. `copyLibrary` checks both
 * people while the request is still there to be refused, then hands their ids to `copying`, whose
 * `work` does the copying.
 */
import type { ActivityRow } from "../../access/activities";
import { isEducator } from "../../access/activities";
import { saveToLibrary } from "../../activities/copies";
import { noteDeed } from "../../core/deeds";
import { inSlices } from "../../core/slices";
import { overtaken, refused } from "../../http/errors";
import type { StaffRequest } from "../rights";
import { foundPerson } from "../people/found_person";
import { staffJob } from "./jobs";

const copying = staffJob<{ from: string; to: string }>({
  name: "copy_library",
  subject: "The activity library was copied",
  async work(job) {
    const { service, db, param } = job;
    // Activities of a class or inside a container are left out. `prompt_id` settles the order
    // where dates are equal.
    const activities = db.all<ActivityRow>(
      `SELECT * FROM activity WHERE author_id = @from AND class_id IS NULL AND container_id IS NULL
       AND state = 'library' ORDER BY create_date, prompt_id`,
      { from: param.from },
    );
    // Awaited before the deed is noted, so a copying that fails is not recorded as done.
    await inSlices(activities, (activity) => saveToLibrary(service, activity, param.to));
    noteDeed(job, param.to, `got the activity library of ${param.from}`);
    return `${param.to} has the ${activities.length} activities of ${param.from} now.`;
  },
});

export function copyLibrary(request: StaffRequest): void {
  const [from, to] = [foundPerson(request, "from_person_id"), foundPerson(request, "to_person_id")];
  if (from.person_id === to.person_id) throw refused("Both are the same person.");
  if (!isEducator(request.db, to.person_id)) {
    throw overtaken("Only teachers and administrators have an activity library.");
  }
  copying(request, { from: from.person_id, to: to.person_id });
}

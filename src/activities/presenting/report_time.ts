import { orTell } from "../../console/alerts/or_tell";
import { post } from "../../core/api/request";
import { flagStore } from "../../core/flags/flag_store";
import { isOwn } from "../card/card_texts";
import { writeLessonCopies } from "../library/lesson_copies";
import type { Presented } from "../library/presentation";
import { bookmarkActivity } from "../../console/data/activities";

const MINUTE = 60_000;

/** Tells the service how long a class sees an activity. Answers what ends that. */
export function reportTime(presented: Presented): () => void {
  const isOn = flagStore.isOn("kivora-lessons-present-with-creative-tools-heartbeat");
  if (!isOn || presented.type !== "fullClass") return () => {};
  let hasEnded = false;
  let timer: ReturnType<typeof setInterval> | undefined;
  void findOwnCopy(presented).then((promptId) => {
    if (!promptId || hasEnded) return;
    const start = Date.now();
    // Nobody is disturbed by a report that doesn't arrive.
    const report = () => {
      const params = { prompt_id: promptId, duration: (Date.now() - start) / 1000 };
      post("/api/prompt/presentation/heartbeat", params, { onlyNow: true }).catch(() => {});
    };
    report();
    timer = setInterval(report, MINUTE);
  });
  return () => {
    hasEnded = true;
    clearInterval(timer);
  };
}

/** The time belongs to the teacher's own activity, so one of a library is saved first. */
async function findOwnCopy({ activity, containerUserPromptId }: Presented): Promise<string | undefined> {
  const { prompt_id, library_audiences, container_prompt_id } = activity;
  if (containerUserPromptId || isOwn(activity)) return prompt_id;
  const isAlone = library_audiences?.objects.some((one) => one === "community_prod_v2" || one === "org");
  const sourceId = isAlone ? prompt_id : container_prompt_id;
  const saved = sourceId && (await orTell(bookmarkActivity(sourceId)));
  if (!saved) return undefined;
  const { duplicatedActivity: copy } = saved;
  return isAlone ? copy.prompt_id : writeLessonCopies(copy, prompt_id);
}

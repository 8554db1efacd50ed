import type { ItemRecord } from "../../src/core/records/item";
import type { ApiRequest } from "../http/api";
import { addItem } from "../journal/upload/posting";
import type { PersonSession } from "../rights";
import { managedClass } from "../people/requested_class";
import { copiableActivity } from "./activities";
import { copyActivity } from "./copies";

/**
 * A visitor has tried an activity as a student would, and signed up for it: their new class gets the activity, with what
 * they made of it as the first answer.
 */
export async function postTriedAnswer(request: ApiRequest<PersonSession>): Promise<{ item: ItemRecord }> {
  const { service, db, parameters, session } = request;
  if (!parameters.has("prompt_id") || !parameters.has("class_id")) return { item: await addItem(request) };
  const { class_id } = managedClass(request);
  const { activity } = copiableActivity(request);
  const promptId = db.transaction(
    () =>
      // The upload may come again.
      db.get<{ prompt_id: string }>(
        "SELECT prompt_id FROM activity WHERE source_id = @sourceId AND class_id = @class_id",
        { sourceId: activity.prompt_id, class_id },
      )?.prompt_id ?? copyActivity(service, activity, session.personId, { class_id, state: "published" }),
  );
  return { item: await addItem(request, promptId) };
}

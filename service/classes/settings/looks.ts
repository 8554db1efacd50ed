/*
 * Stores pictures for classes and offers the colors in which skill ratings can be shown. Both
 * handlers begin with managedClass, so a caller who may not manage the class gets neither a stored
 * file nor a list.
 */
import type { RecordList } from "../../../src/core/records/account";
import type { SkillsColorScheme } from "../../../src/core/records/classes";
import { storePicture } from "../../files/store_picture";
import { fileUrl } from "../../files/stored_files";
import type { ApiRequest } from "../../http/api";
import type { PersonSession } from "../../rights";
import { classSettings, SKILL_COLORS } from "../../people/class_settings";
import { list } from "../../http/record_list";
import { managedClass } from "../../people/requested_class";

/** Becomes the class's picture once it is chosen. */
export async function uploadIconPhoto(request: ApiRequest<PersonSession>): Promise<{ url: string }> {
  const { service, parameters, session } = request;
  const { class_id } = managedClass(request);
  const name = await storePicture(
    { service, session, classId: class_id },
    parameters.text("image_data", Infinity),
  );
  return { url: fileUrl(service, name) };
}

export function colorSchemes(request: ApiRequest<PersonSession>): RecordList<SkillsColorScheme> {
  // Scores start at zero, so a scale needs one color more than it has stars: a scale of 4 takes
  // the first five colors, for scores 0 to 4.
  const { skills_rating_scale } = classSettings(managedClass(request).settings);
  return list(
    Object.entries(SKILL_COLORS).map(([scheme_id, colors]) => ({
      scheme_id,
      color_list: colors.slice(0, skills_rating_scale + 1),
    })),
  );
}

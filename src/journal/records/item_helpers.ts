import { CLASS_CODE_GRADE_LEVELS } from "../../console/constants/grades";
import { featureFlagsService } from "../../console/flags/feature_flags_service";
import { FEATURE_FLAGS } from "../../core/flags/feature_flags";
import { ItemType } from "../../core/records/enums";

const USUAL_THUMBNAIL_SIZE = 1024;

/** Width and height of the box for which feeds ask a page's picture. */
export function getFeedThumbnailSize(): number {
  const size = Number(featureFlagsService.variation(FEATURE_FLAGS.FEED_THUMBNAIL_SIZE));
  return size > 0 ? size : USUAL_THUMBNAIL_SIZE;
}

/** Notes of young classes look handwritten. */
export function isInClassCodeGrades(grade: string | undefined): boolean {
  return grade !== undefined && CLASS_CODE_GRADE_LEVELS.includes(grade);
}

const MODAL_TITLES: Partial<Record<string, string>> = {
  [ItemType.VIDEO]: "Kivora Video",
  [ItemType.PHOTO]: "Kivora Photo",
  [ItemType.ALBUM]: "Kivora Photo",
  [ItemType.DRAWING]: "Kivora Drawing",
};

export function getItemModalTitle(itemType: string): string {
  return MODAL_TITLES[itemType] ?? "Kivora Post";
}

/*
 * Draws a small picture of an activity from the first item it has: its own preview, then the
 * example, then the template. A text item is shown as shrunken paper, any other item as an image,
 * and without an item the initials stand on a colour made from the name.
 */
import type { GridActivity } from "../../core/records/progress";
import { getResizedImageUrlFromResizableUrl } from "../../core/utils/resizable_image_url";
import { stringToColor } from "../../core/utils/string_to_color";
import { LinedPaper } from "../../design/text/lined_paper";
import { ColorUtils } from "../../design/theme/color_utils";
import { initialsOf } from "./initials";
import styles from "./activity_thumbnail.module.css";

interface ActivityThumbnailProps {
  activity: Pick<GridActivity, "name" | "preview_item" | "example_item" | "template_item">;
  width: number;
  height: number;
}

/**
 * The paper is laid out larger by this factor and then shrunk: a width of 60 is laid out as 100
 * and drawn as 60.
 */
const PAPER_SCALE = 0.6;

/** What an activity looks like, or the first letters of its name. */
export function ActivityThumbnail({ activity, width, height }: ActivityThumbnailProps) {
  const { name, preview_item, example_item, template_item } = activity;
  const source = preview_item ?? example_item ?? template_item;
  const size = { width, height };
  if (source?.primary_item_type === "text") {
    return (
      <div aria-hidden className={styles.frame} style={size}>
        <LinedPaper
          text={source.text ?? ""}
          disableLinks
          className={styles.paper}
          style={{
            width: width / PAPER_SCALE,
            height: height / PAPER_SCALE,
            transform: `translateX(${-24 * PAPER_SCALE}px) scale(${PAPER_SCALE})`,
          }}
        />
      </div>
    );
  }
  if (source) {
    // Asks for twice the drawn size, so that the image stays sharp on dense screens. An empty
    // address from the helper leaves src out.
    const address = source.versioned_asset_base_url ?? "";
    return (
      <img
        src={getResizedImageUrlFromResizableUrl(2 * width, 2 * height, address) || undefined}
        alt=""
        loading="lazy"
        className={styles.frame}
        style={size}
      />
    );
  }
  const background = stringToColor(name);
  const color = ColorUtils.getLightness(background) > 0.57 ? "var(--textPrimary)" : "#fff";
  return (
    <div aria-hidden className={styles.initials} style={{ ...size, background, color }}>
      {initialsOf(name)}
    </div>
  );
}

/*
 * Draws picture buttons from one fixed list and hands the kind of the pressed one to the caller.
 * It keeps no state and opens nothing itself.
 */
import { ButtonBase } from "../../design/core/button_base";
import { drawing } from "../../design/pictures/picture_address";
import type { ChosenType } from "./create_steps";
import styles from "./create_screen_icons.module.css";

/**
 * The order here is the order on screen. The type is also the React key, so a kind may stand here
 * only once. The label goes into the instrument name as well: "collection" reports
 * CreativeTools:Drawing_6Picker, while its test id is :choose-type-canvas.
 */
const CHOICES: [type: ChosenType, label: string, picture: string, testId: string][] = [
  ["image", "Photo", "make_photo", "photo"],
  ["collection", "Drawing", "make_drawing", "canvas"],
  ["video", "Video", "make_video", "video"],
  ["upload_file", "Upload", "make_upload", "upload"],
  ["text", "Note", "make_note", "note"],
  ["link", "Link", "make_link", "link"],
];

/** What one can make, for children who don't read yet. */
export function CreateScreenIcons({ onChooseType }: { onChooseType: (type: ChosenType) => void }) {
  return (
    <div className={styles.choices}>
      {CHOICES.map(([type, label, picture, testId]) => (
        <ButtonBase
          key={type}
          className={styles.choice}
          testId={`:choose-type-${testId}`}
          instrument={`CreativeTools:${label}_6Picker`}
          onClick={() => onChooseType(type)}
        >
          <img src={drawing(picture)} alt="" className={styles.picture} />
          <span className={styles.label}>{label}</span>
        </ButtonBase>
      ))}
    </div>
  );
}

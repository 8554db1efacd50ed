/*
 * Draws a card with a picture above a large text button. The click handler sits on the button
 * alone, while card and button each carry a class from the shared surface styles. These two
 * classes belong together, as they do in NotificationBar, so change or remove them as a pair.
 */
import { joinClasses } from "../../design/core/join_classes";
import styles from "./image_text_button.module.css";
import { TextButton } from "./text_button";
import surface from "./whole_surface.module.css";

interface ImageTextButtonProps {
  /**
   * Has to make sense by itself: the picture has an empty `alt`, so screen readers pass over it
   * and read only these words.
   */
  text: string;
  image: string;
  onClick: () => void;
}

/** One of a few answers, each with a picture that explains it. */
export function ImageTextButton({ text, image, onClick }: ImageTextButtonProps) {
  return (
    <div className={joinClasses(styles.card, surface.surface)}>
      <img src={image} alt="" className={styles.picture} />
      <TextButton size="large" className={surface.button} onClick={onClick}>
        {text}
      </TextButton>
    </div>
  );
}

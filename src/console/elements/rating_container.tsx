import { useState } from "react";
import { ButtonBase } from "../../design/core/button_base";
import { Star } from "../../design/icons/star";
import styles from "./rating_container.module.css";

interface RatingContainerProps {
  /** 0 while there is none. */
  rating: number;
  /** How many stars there are. */
  ratingScale: number;
  /** The colour of all stars at each rating, by its number. */
  ratingColors?: readonly string[];
  /** The container doesn't change the rating itself. */
  updateRatingFn: (change: { previousRating: number; newRating: number }) => void;
}

/** Stars to give. A press on the star that counts already takes the rating back. */
export function RatingContainer({ rating, ratingScale, ratingColors, updateRatingFn }: RatingContainerProps) {
  const [hovered, setHovered] = useState(0);
  const shown = rating || hovered;
  const color = shown > 0 && shown <= ratingScale ? ratingColors?.[shown] : undefined;
  return (
    <span
      // eslint-disable-next-line jsx-a11y/prefer-tag-over-role -- it stands within lines of text
      role="group"
      aria-label={`${rating} out of ${ratingScale}`}
      data-qa="kv-star-rating__container"
      className={color ? styles.colored : styles.container}
      style={{ color }}
    >
      {Array.from({ length: ratingScale }, (_, index) => index + 1).map((position) => {
        const isFilled = shown >= position;
        return (
          <ButtonBase
            key={position}
            aria-label={`Rate ${position} out of ${ratingScale}`}
            aria-pressed={rating === position}
            data-qa={`kv-star-rating--${isFilled ? "filled" : "empty"}`}
            className={isFilled ? styles.filled : styles.empty}
            onPointerEnter={({ pointerType }) => pointerType === "mouse" && setHovered(position)}
            onPointerLeave={() => setHovered(0)}
            onClick={() => {
              setHovered(0);
              updateRatingFn({ previousRating: rating, newRating: position === rating ? 0 : position });
            }}
          >
            <Star />
          </ButtonBase>
        );
      })}
    </span>
  );
}

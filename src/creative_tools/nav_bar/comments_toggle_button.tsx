/*
 * Draws the comments button of the bar and the bubble that stands in it. The parent hands in the
 * count and the press handler, so nothing is kept here. The bubble is exported too, because the
 * menu of the narrow bar uses it as a row's icon.
 */
import { Pressable } from "../../design/kit/pressable";
import { navBarButtonStyles } from "../../design/kit/nav_bar_button_styles";
import { Comment } from "../../design/icons/comment";
import { useText } from "../../strings";
import styles from "./comments_toggle_button.module.css";

interface Props {
  count?: number;
  isDisabled?: boolean;
  toggleShowComments: () => void;
}

/**
 * A missing count is taken as 0, and 0 turns the label from a count into an offer to add a
 * comment.
 */
export function CommentsToggleButton({ count = 0, isDisabled, toggleShowComments }: Props) {
  const t = useText();
  return (
    <Pressable
      testID=":toggle-comments-modal"
      accessibilityLabel={count > 0 ? t("comments:commentCount", { count }) : t("comments:addComment")}
      style={navBarButtonStyles.default}
      hoverStyle={navBarButtonStyles.hover}
      activeStyle={navBarButtonStyles.active}
      isDisabled={isDisabled}
      onPress={toggleShowComments}
    >
      <CommentCountIcon count={count} isDisabled={isDisabled} />
    </Pressable>
  );
}

/** How many there are stands in the bubble. */
export function CommentCountIcon({ count = 0, isDisabled }: { count?: number; isDisabled?: boolean }) {
  // Hidden from screen readers, as the button around it has a label of its own.
  return (
    <span className={styles.icon} aria-disabled={isDisabled} aria-hidden>
      <Comment size={28} />
      {count > 0 && <strong className={styles.count}>{count}</strong>}
    </span>
  );
}

/*
 * Builds the bar above a step of the post from the maker's state: a button to leave or go back, a
 * title, and whatever the step passes in for going on. A post that answers an activity has the
 * button for its instructions in place of the title.
 */
import { observer } from "mobx-react-lite";
import type { ReactNode } from "react";
import { ExitButton } from "../../console/elements/exit_button";
import { BackButton } from "../../console/elements/square_buttons";
import { getAdjustedImageUrl } from "../../core/utils/resizable_image_url";
import { ButtonBase } from "../../design/core/button_base";
import { ImageAssets } from "../../design/pictures/image_assets";
import type { PostMaker } from "./post_maker";
import { StepBar } from "./step_bar";
import styles from "./making.module.css";

interface PostBarProps {
  maker: PostMaker;
  /** Leaves the post; otherwise the button goes a step back. */
  isExit?: boolean;
  /** What goes on. */
  children?: ReactNode;
}

export const PostBar = observer(function PostBar({ maker, isExit, children }: PostBarProps) {
  // Counts only together with isExit: a hidden "exit" leaves the start of the bar empty, but
  // doesn't take away the back button.
  const isExitShown = !maker.post.hiddenNavBarButtons.includes("exit");
  const { activity } = maker.post.attributes;
  const back = () => void maker.back();
  return (
    <StepBar
      title={activity ? <InstructionsButton maker={maker} /> : maker.post.title}
      start={isExit ? isExitShown && <ExitButton onClick={back} /> : <BackButton onClick={back} />}
    >
      {children}
    </StepBar>
  );
});

/** Whoever answers an activity may always read what to do. */
function InstructionsButton({ maker }: { maker: PostMaker }) {
  // The activity must exist here; PostBar makes sure of it by rendering this button only when
  // there is one.
  const { preview_item, example_item, template_item } = maker.post.attributes.activity!;
  // The first item present decides, even without a picture: a preview_item lacking the key leads
  // to the icon, whatever example_item has.
  const picture = (preview_item ?? example_item ?? template_item)?.main_image_resize_key;
  return (
    <ButtonBase testId=":view-instructions" className={styles.instructions} onClick={maker.viewInstructions}>
      <img
        src={picture ? getAdjustedImageUrl(picture, 200, 200) : ImageAssets.Icons.instructions_icon}
        alt=""
      />
      View Instructions
    </ButtonBase>
  );
}

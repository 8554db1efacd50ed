import { observer } from "mobx-react-lite";
import type { ReactNode } from "react";
import { ExitButton } from "../../console/elements/exit_button";
import { BackButton } from "../../console/elements/square_buttons";
import type { PostMaker } from "./post_maker";
import { StepBar } from "./step_bar";

interface PostBarProps {
  maker: PostMaker;
  /** Leaves the post; otherwise the button goes a step back. */
  isExit?: boolean;
  /** What goes on. */
  children?: ReactNode;
}

export const PostBar = observer(function PostBar({ maker, isExit, children }: PostBarProps) {
  const isExitShown = !maker.hiddenNavBarButtons.includes("exit");
  const back = () => void maker.back();
  return (
    <StepBar
      title={maker.title}
      start={isExit ? isExitShown && <ExitButton onClick={back} /> : <BackButton onClick={back} />}
    >
      {children}
    </StepBar>
  );
});

import { observer } from "mobx-react-lite";
import type { ReactNode } from "react";
import { ExitButton } from "../../console/elements/exit_button";
import { BackButton } from "../../console/elements/square_buttons";
import type { PostMaker } from "./post_maker";
import styles from "./making.module.css";

interface PostBarProps {
  maker: PostMaker;
  /** Leaves the post; otherwise the button goes a step back. */
  isExit?: boolean;
  /** What goes on. */
  children?: ReactNode;
}

/** Where one is, and the ways on and back. */
export const PostBar = observer(function PostBar({ maker, isExit, children }: PostBarProps) {
  const isExitShown = !maker.hiddenNavBarButtons.includes("exit");
  const back = () => void maker.back();
  return (
    <header className={styles.bar}>
      <div className={styles.start}>
        {isExit ? isExitShown && <ExitButton onClick={back} /> : <BackButton onClick={back} />}
      </div>
      <h1 className={styles.title}>{maker.title}</h1>
      <div className={styles.end}>{children}</div>
    </header>
  );
});

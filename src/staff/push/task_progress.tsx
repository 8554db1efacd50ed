/*
 * Parts for the last page of a dialog that follows a task: what the task shows at the moment, the
 * buttons below it, and the messages that come with an outcome. The first two observe the model,
 * so the pages that use them don't have to.
 */
import { observer } from "mobx-react-lite";
import type { ReactNode } from "react";
import { type FollowedTask, wordsOf } from "../../core/tasks/followed_task";
import { Alert } from "../../design/core/alert";
import { Button } from "../../design/core/button";
import { LinearProgress } from "../../design/core/linear_progress";
import { StringTrans } from "../../strings";
import styles from "./push.module.css";
import type { TaskDialog } from "./task_dialog";

interface TaskProgressProps<Result> {
  task: FollowedTask<Result>;
  /** Draws the result. */
  children: (result: Result) => ReactNode;
}

/**
 * An error goes before a result, and a result before the bar. The result is tested for truth, so
 * an empty object counts as one. The cast at the end gives back the type parameter that `observer`
 * drops, which lets `children` know the type of its result.
 */
export const TaskProgress = observer(function TaskProgress<Result>({
  task,
  children,
}: TaskProgressProps<Result>) {
  const { bar, error, result } = task;
  if (error) {
    return (
      <Alert severity="error">
        <StringTrans localizationKey={wordsOf(error)} />
      </Alert>
    );
  }
  if (result) return <div className={styles.body}>{children(result)}</div>;
  return (
    <div className={styles.bar}>
      <output>{bar.message}</output>
      <LinearProgress value={bar.progress} aria-label={bar.message} />
    </div>
  );
}) as <Result>(props: TaskProgressProps<Result>) => ReactNode;

interface TaskFooterProps {
  /**
   * Just what the buttons need, so dialogs with other pages and results fit in.
   */
  model: Pick<TaskDialog<string, unknown>, "isDone" | "leave">;
  onBack: () => void;
}

/**
 * "Done" is enabled only when `isDone` holds, and then `leave` closes without a question. "Back"
 * can be pressed while the task still runs.
 */
export const TaskFooter = observer(function TaskFooter({ model, onBack }: TaskFooterProps) {
  return (
    <>
      <Button onClick={onBack}>Back</Button>
      <Button variant="contained" disabled={!model.isDone} onClick={() => void model.leave()}>
        Done
      </Button>
    </>
  );
});

/** What the service says about addresses that it couldn't use, and the like. */
export function TaskMessages({ children }: { children: string }) {
  return (
    <>
      <h3>Errors</h3>
      <p className={styles.messages}>{children || "None."}</p>
    </>
  );
}

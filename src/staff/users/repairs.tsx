import { observable } from "mobx";
import { observer } from "mobx-react-lite";
import { orTell } from "../../console/alerts/or_tell";
import { ButtonBase } from "../../design/core/button_base";
import { CircularProgress } from "../../design/core/circular_progress";
import { joinClasses } from "../../design/core/join_classes";
import { Delete } from "../../design/icons/delete";
import { Right } from "../../design/icons/right";
import type { Wait } from "../frame/tool_form";
import styles from "./user.module.css";

/** Something that staff put right in an account: questions, a request through `wait`, and what follows. */
export interface Repair {
  title: string;
  /** Offers more than one thing to do. */
  isMenu?: boolean;
  isDanger?: boolean;
  run: (wait: Wait) => unknown;
}

/** One at a time: another request could be about an account that is no longer as it shows. */
export class RepairWork {
  @observable accessor current: Repair["title"] | undefined;
  #hasEnded = false;

  /** Whoever has left the page isn't called back by a late reply. */
  end = (): void => {
    this.#hasEnded = true;
  };

  start = ({ title, run }: Repair): void => {
    void run(async (request) => {
      this.current = title;
      const reply = await orTell(request);
      this.current = undefined;
      return this.#hasEnded ? undefined : reply;
    });
  };
}

export const Repairs = observer(function Repairs({
  repairs,
  work,
}: {
  repairs: readonly Repair[];
  work: RepairWork;
}) {
  return (
    <aside className={joinClasses(styles.card, styles.repairs)} aria-label="Repairs">
      {repairs.map((repair) => {
        const { title, isMenu, isDanger } = repair;
        const isBusy = work.current === title;
        return (
          <ButtonBase
            key={title}
            className={joinClasses(styles.repair, isDanger && styles.danger)}
            disabled={work.current !== undefined}
            aria-busy={isBusy}
            onClick={() => work.start(repair)}
          >
            {title}
            {isBusy && <CircularProgress size={18} aria-hidden />}
            {!isBusy && isMenu && <Right size={18} />}
            {!isBusy && isDanger && <Delete size={18} />}
          </ButtonBase>
        );
      })}
    </aside>
  );
});

import type { ObservableSet } from "mobx";
import { runInAction } from "mobx";
import { observer } from "mobx-react-lite";
import { Checkbox } from "../../design/core/checkbox";
import styles from "./publishing.module.css";

interface CheckListProps {
  title?: string;
  /** Words by value. */
  entries: readonly (readonly [value: string, words: string])[];
  /** Changed in place; what was ticked last stands last. */
  ticked: ObservableSet<string>;
}

/** Several of many. Without entries it leaves out its heading, too. */
export const CheckList = observer(function CheckList({ title, entries, ticked }: CheckListProps) {
  if (!entries.length) return null;
  return (
    <fieldset className={styles.list}>
      {title && <legend>{title}</legend>}
      {entries.map(([value, words]) => (
        <Checkbox
          key={value}
          label={words}
          checked={ticked.has(value)}
          onChange={(_, isOn) => runInAction(() => (isOn ? ticked.add(value) : ticked.delete(value)))}
        />
      ))}
    </fieldset>
  );
});

import { observer } from "mobx-react-lite";
import { useEffect, useEffectEvent, type ReactNode } from "react";
import { closeAccount } from "../../core/account/open_account";
import type { ApiError } from "../../core/api/api_error";
import type { Loaded } from "../../core/store/loaded";
import { Button } from "../../design/core/button";
import { CircularProgress } from "../../design/core/circular_progress";
import { StringTrans } from "../../strings";
import styles from "./show.module.css";
import { TryAgain } from "./try_again";

interface ShowProps<Value> {
  loaded: Loaded<Value>;
  /** Until the value is there, in place of a turning ring. */
  waiting?: ReactNode;
  /** In place of a value without entries. */
  empty?: ReactNode;
  /** Lists of records and arrays know it themselves. */
  isEmpty?: (value: Value) => boolean;
  children: (value: Value) => ReactNode;
}

/** Waits for the value, then draws it. A failure says what happened and offers to try again; it never looks empty. */
export const Show = observer(function Show<Value>({
  loaded,
  waiting = <CircularProgress className={styles.waiting} aria-label="Loading" />,
  empty,
  isEmpty = hasNoEntries,
  children,
}: ShowProps<Value>) {
  const { value, error, load } = loaded;
  const begin = useEffectEvent(() => {
    if (!error) void loaded.ensure();
  });
  useEffect(() => begin(), [loaded]);
  return (
    <>
      {error && <LoadFailure error={error} onTryAgain={load} />}
      {value === undefined && !error && waiting}
      {value !== undefined && (empty !== undefined && isEmpty(value) ? empty : children(value))}
    </>
  );
}) as <Value>(props: ShowProps<Value>) => ReactNode;

/** Says what happened where something should stand, and offers what helps: another try, or the sign-in that has ended. */
export function LoadFailure({ error, onTryAgain }: { error: ApiError; onTryAgain: () => unknown }) {
  return (
    <div className={styles.failure} role="alert">
      <strong>
        <StringTrans localizationKey={error.uiTitle} />
      </strong>
      {error.uiMessage && (
        <span>
          <StringTrans localizationKey={error.uiMessage} />
        </span>
      )}
      {error.suggestedAction === "logout" ? (
        <Button variant="contained" className={styles.button} onClick={() => void closeAccount()}>
          Sign In
        </Button>
      ) : (
        <TryAgain onClick={onTryAgain} />
      )}
    </div>
  );
}

function hasNoEntries(value: unknown): boolean {
  const entries = Array.isArray(value) ? value : (value as { objects?: unknown[] } | null)?.objects;
  return entries?.length === 0;
}

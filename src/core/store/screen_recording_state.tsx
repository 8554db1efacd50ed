import { observable, observe } from "mobx";
import { useLayoutEffect, useSyncExternalStore, type ReactNode } from "react";

/** One value for the whole page: dialogs and menus stand outside the tree that they belong to. */
const shared = observable.box<string | undefined>(undefined);

/** Tells everything that works in the editor whether the page is being filmed. */
export function ScreenRecordingContainer(props: { screenRecordingState: string; children?: ReactNode }) {
  useLayoutEffect(() => shared.set(props.screenRecordingState), [props.screenRecordingState]);
  return props.children;
}

export function useScreenRecordingState(): string | undefined {
  return useSyncExternalStore(
    (notify) => observe(shared, notify),
    () => shared.get(),
  );
}

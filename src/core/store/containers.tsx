import { observable, observe, runInAction } from "mobx";
import { type ReactNode, useLayoutEffect, useSyncExternalStore } from "react";

/**
 * What the editor and the viewer tell everything that works inside them. One value for the whole page: dialogs and
 * menus stand outside the tree that they belong to.
 */
function createSharedValue<Value>() {
  const shared = observable.box<Value | undefined>(undefined, { deep: false });
  return {
    set: (value: Value | undefined) => runInAction(() => shared.set(value)),
    use: () =>
      useSyncExternalStore(
        (notify) => observe(shared, notify),
        () => shared.get(),
      ),
  };
}

const featureFlags = createSharedValue<Record<string, unknown>>();
const flowType = createSharedValue<string>();
const screenRecordingState = createSharedValue<string>();

/** The flags hold as they are when this appears: a tool must not vanish while somebody works with it. */
export function FeatureFlagsContainer(props: {
  featureFlags: Record<string, unknown>;
  children?: ReactNode;
}) {
  // oxlint-disable-next-line react/exhaustive-deps
  useLayoutEffect(() => featureFlags.set(toCamelCaseKeys(props.featureFlags)), []);
  return props.children;
}

/** All flags by camel-case name. */
function useContainerFeatureFlags(): Record<string, unknown> {
  return featureFlags.use() ?? NO_FLAGS;
}

/** A flag by the key that the service gives it. */
export function useContainerFeatureFlag(key: string): unknown {
  return useContainerFeatureFlags()[toCamelCase(key)];
}

/** What the editor was opened for: "create_template", "edit_template", "present-activity" or a post. */
export function FlowTypeContainer(props: { flowType?: string; children?: ReactNode }) {
  // oxlint-disable-next-line react/exhaustive-deps
  useLayoutEffect(() => flowType.set(props.flowType), []);
  return props.children;
}

export function ScreenRecordingContainer(props: { screenRecordingState: string; children?: ReactNode }) {
  useLayoutEffect(() => screenRecordingState.set(props.screenRecordingState), [props.screenRecordingState]);
  return props.children;
}

export const useScreenRecordingState = screenRecordingState.use;

const NO_FLAGS = {};

/** "max-pages", "max_pages" and "maxPages" are one name. */
function toCamelCase(name: string): string {
  return name.replace(/[-_\s]+(.)/g, (_, letter: string) => letter.toUpperCase());
}

/** At every depth, as the permissions and flags of the service come. */
export function toCamelCaseKeys(record: object): Record<string, unknown> {
  return Object.fromEntries(
    Object.entries(record).map(([key, value]: [string, unknown]) => [
      toCamelCase(key),
      typeof value === "object" && value !== null ? toCamelCaseKeys(value) : value,
    ]),
  );
}

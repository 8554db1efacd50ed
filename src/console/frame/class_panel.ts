import { observable, runInAction } from "mobx";

const isHidden = observable.box(false);

/** Whoever needs the room can fold the panel of the class away, for all its screens. */
export const isClassPanelHidden = (): boolean => isHidden.get();
export const hideClassPanel = (hides = true): void => runInAction(() => isHidden.set(hides));

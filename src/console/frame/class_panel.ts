import { observable } from "mobx";

const isHidden = observable.box(false);

/** Whoever needs the room can fold the panel of the class away, for all its screens. */
export const isClassPanelHidden = (): boolean => isHidden.get();
export const hideClassPanel = (hides = true): void => isHidden.set(hides);

const place = observable.box<HTMLElement | null>(null, { deep: false });

/**
 * Where it stands in the page: ahead of the bar on top, as one sees it. Whoever goes back from the posts with the keyboard
 * comes to that bar at once.
 */
export const getClassPanelPlace = (): HTMLElement | null => place.get();
export const setClassPanelPlace = (element: HTMLElement | null): void => place.set(element);

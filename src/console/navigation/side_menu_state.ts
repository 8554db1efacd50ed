/*
 * Holds whether the side menu is open in one observable box for the whole page, so observers that
 * call isMenuOpen redraw after a toggle or close.
 */
import { observable } from "mobx";
import { accountStore } from "../../core/account/account_store";

const LABELS: Partial<Record<string, string>> = {
  teacher: "Class Selector and Account Settings",
  student: "Class Selector and Account Settings",
  org_admin: "School Selector and Account Settings",
};

const isOpen = observable.box(false);

export const isMenuOpen = (): boolean => isOpen.get();
export const toggleMenu = (): void => isOpen.set(!isOpen.get());
export const closeMenu = (): void => isOpen.set(false);

/**
 * A missing role, or one without an entry such as "parent", gets the general label.
 */
export function getMenuLabel(): string {
  return LABELS[accountStore.currentRole ?? ""] ?? "Account Settings";
}

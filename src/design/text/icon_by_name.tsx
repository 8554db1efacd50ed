/*
 * Turns a name from a fixed table into its icon component and draws it, passing on all other
 * props.
 */
import { AccountSettings } from "../icons/account_settings";
import { Add } from "../icons/add";
import { Bug } from "../icons/bug";
import { Close } from "../icons/close";
import type { Icon, IconProps } from "../icons/create_icon";
import { Dashboard } from "../icons/dashboard";
import { Device } from "../icons/device";
import { Exit } from "../icons/exit";
import { Language } from "../icons/language";
import { More } from "../icons/more";
import { MoreVertical } from "../icons/more_vertical";

/** The names that menus give in their records. */
const ICONS = {
  MoreHoriz: More,
  MoreVert: MoreVertical,
  AddRounded: Add,
  ClearRounded: Close,
  Dashboard,
  ExitToApp: Exit,
  Language,
  Settings: AccountSettings,
  BugReport: Bug,
  PermDeviceInformation: Device,
} satisfies Record<string, Icon>;

/**
 * Follows the table's keys, so a new entry there is accepted here at once. This needs `satisfies`:
 * an annotation as `Record<string, Icon>` would widen it to any string.
 */
export type IconName = keyof typeof ICONS;

export function IconByName({ name, ...props }: IconProps & { name: IconName }) {
  // The capital matters: JSX takes a lowercase tag for an HTML element.
  const NamedIcon = ICONS[name];
  return <NamedIcon {...props} />;
}

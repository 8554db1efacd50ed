/*
 * Turns a session's browser name into icons, by looking up what findDevice says in SYSTEMS and
 * KINDS.
 */
import { Device } from "../../design/icons/device";
import styles from "./account_activity_details.module.css";
import { Android, Apple, Computer, Tablet } from "./device_icons";
import { findDevice } from "./find_device";

const SYSTEMS = { apple: <Apple title="Apple" />, android: <Android title="Android" /> };
const KINDS = {
  desktop: <Computer title="Computer" />,
  phone: <Device title="Phone" />,
  tablet: <Tablet title="Tablet" />,
};

/** The device's system, where we can tell it, and its kind. */
export function SessionPlatformIcons({ userAgent }: { userAgent: string }) {
  // system is undefined for a Windows or Linux computer, which then shows its kind alone.
  const { kind, system } = findDevice(userAgent);
  return (
    <span className={styles.platform}>
      {system && SYSTEMS[system]} {KINDS[kind]}
    </span>
  );
}

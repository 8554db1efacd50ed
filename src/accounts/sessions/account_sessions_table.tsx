/*
 * Lists the sessions of an account in a table, one row each, in the order they are given. Dates
 * come as seconds since 1970, hence dayjs.unix: a version 7200 seconds old reads "2 hours ago" in
 * English. The current session is marked as this device instead and has no menu, so people can't
 * end the session they are using from here.
 */
import type { AccountSession } from "../../core/records/sign_in";
import { Table, TableCell } from "../../design/core/table";
import { MoreOptionsMenu } from "../../design/inputs/more_options_menu";
import { dayjs, findText, useText } from "../../strings";
import styles from "./account_activity_details.module.css";
import { SessionDeviceLabel } from "./session_device_label";
import { SessionPlatformIcons } from "./session_platform_icons";

/**
 * Each name is a column's key and also the end of its translation key. The cells in the rows below
 * are written out by hand and must keep this order.
 */
const COLUMNS = ["firstSignedIn", "latestActivity", "platform", "device", "ipAddress"] as const;

interface AccountSessionsTableProps {
  accountActivityDetails: readonly AccountSession[];
  /**
   * Looked up by the address just as it stands in a session's ip_addresses.
   */
  ipToCountry: Record<string, string | null>;
  deleteSession: (session: AccountSession) => void;
}

/**
 * create_date is the key of a row, so two sessions must not share one; AccountActivity's
 * deleteSession goes by the same field.
 */
export function AccountSessionsTable({
  accountActivityDetails,
  ipToCountry,
  deleteSession,
}: AccountSessionsTableProps) {
  const t = useText("accountSettingsMenu");
  // Used for the headings and again for the data-label of the cells beneath, so the two can't
  // differ.
  const label = (name: (typeof COLUMNS)[number]) => t(`accountSettingsMenu:accountActivityDetails.${name}`);
  return (
    <Table className={styles.sessions}>
      <thead>
        <tr>
          {COLUMNS.map((name) => (
            <TableCell key={name} component="th" scope="col">
              {label(name)}
            </TableCell>
          ))}
          <TableCell />
        </tr>
      </thead>
      <tbody>
        {accountActivityDetails.map((session) => (
          <tr key={session.create_date}>
            <TableCell data-label={label("firstSignedIn")}>
              {dayjs.unix(session.create_date).format("LL")}
            </TableCell>
            <TableCell data-label={label("latestActivity")}>
              {session.is_current_session
                ? t("accountSettingsMenu:accountActivityDetails.thisDevice")
                : dayjs.unix(session.version).fromNow()}
            </TableCell>
            <TableCell data-label={label("platform")}>
              <SessionPlatformIcons userAgent={session.user_agent} />
            </TableCell>
            <TableCell data-label={label("device")}>
              <SessionDeviceLabel userAgent={session.user_agent} />
            </TableCell>
            <TableCell data-label={label("ipAddress")}>
              <div>
                {session.ip_addresses.map((address) => (
                  <div key={address}>
                    {address} {findText(`countries:${ipToCountry[address]}`)}
                  </div>
                ))}
              </div>
            </TableCell>
            <TableCell align="right">
              {!session.is_current_session && (
                <MoreOptionsMenu
                  iconName="MoreVert"
                  ariaLabel={`${t("moreOptionsMenu:moreOptions")}: ${dayjs.unix(session.create_date).format("LLL")}`}
                  actions={[
                    {
                      title: t("accountSettingsMenu:accountActivityDetails.signOut"),
                      testId: ":delete-acct-session",
                      instrument: "deleteAcctSession",
                      // Nothing waits for the result; the row goes when the parent passes a
                      // shorter list.
                      onClick: () => deleteSession(session),
                    },
                  ]}
                />
              )}
            </TableCell>
          </tr>
        ))}
      </tbody>
    </Table>
  );
}

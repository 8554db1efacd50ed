import { useState, type ReactNode } from "react";
import { confirmThat, promptFor } from "../../console/alerts/browser_dialogs";
import { orTell } from "../../console/alerts/or_tell";
import { ModalHeader } from "../../console/elements/modal_header";
import { post } from "../../core/api/request";
import { buildSettings } from "../../core/build_settings";
import type {
  NotificationChannel,
  SendingReport,
  SendingType,
  StaffNotification,
} from "../../core/records/staff_notifications";
import { Button } from "../../design/core/button";
import { DialogContent } from "../../design/core/dialog";
import { Link } from "../../design/core/link";
import { TextField } from "../../design/core/text_field";
import { useOneAtATime } from "../../core/utils/one_at_a_time";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { objectAddress } from "../browsers/object_address";
import { Info, InfoList } from "../frame/info_list";
import { amount } from "../frame/texts";
import { staffSettings } from "../staff_settings";
import { whenIs } from "./notification_rows";
import styles from "./notifications.module.css";

const BETWEEN_LINES = `\n${"-".repeat(29)}\n`;

const WAYS: { channel: NotificationChannel; button: string; type: SendingType; name: string }[] = [
  { channel: "PUSH", button: "Send Push", type: "push", name: "Push" },
  { channel: "SMS", button: "Send SMS", type: "sms", name: "SMS" },
  { channel: "EMAIL", button: "Send Emails", type: "email", name: "Email" },
];

interface NotificationDialogProps {
  dialog: OpenDialog;
  notification: StaffNotification;
}

/** All about a notification, and ways to send it once more. */
export default function NotificationDialog({ dialog, notification }: NotificationDialogProps) {
  const [log, setLog] = useState<readonly string[]>([]);
  const { isBusy, run } = useOneAtATime();
  const { id: notification_id, channels, notify_people } = notification;

  const send = async (name: string, type: SendingType, person_id?: string) => {
    const begun = `Sending ${name} Notifications.`;
    setLog([begun]);
    const reply = await run(() =>
      orTell(post<SendingReport>("/api/admin/util/send_notification", { notification_id, type, person_id })),
    );
    if (reply) setLog([begun, ...[reply.results].flat(), `All ${name} Notifications sent.`]);
  };

  const sendToAll = async ({ button, name, type }: (typeof WAYS)[number]) => {
    const count = notify_people.length;
    if (confirmThat(`${button} to ${count === 1 ? "1 person" : `${amount(count)} people`}?`)) {
      await send(name, type);
    }
  };

  const remove = async () => {
    const { word, question } = staffSettings.debugLock;
    if (promptFor(question) !== word) return;
    const reply = await run(() => orTell(post("/api/admin/util/delete_notification", { notification_id })));
    if (reply) dialog.dismiss();
  };

  return (
    <>
      <ModalHeader title="Notification Info" />
      <DialogContent>
        <Sections
          notification={notification}
          isBusy={isBusy}
          onWakeApp={(personId) => void send("Push", "parent_silent_push", personId)}
        />
        <div className={styles.buttons}>
          {WAYS.filter(({ channel }) => channels.includes(channel)).map((way) => (
            <Button key={way.type} variant="outlined" disabled={isBusy} onClick={() => void sendToAll(way)}>
              {way.button}
            </Button>
          ))}
          <Button variant="outlined" color="error" disabled={isBusy} onClick={() => void remove()}>
            DELETE
          </Button>
        </div>
        <TextField
          multiline
          readOnly
          fullWidth
          aria-label="Log"
          inputClassName={styles.log}
          value={log.join(BETWEEN_LINES)}
        />
      </DialogContent>
    </>
  );
}

interface SectionsProps {
  notification: StaffNotification;
  isBusy: boolean;
  onWakeApp: (personId: string) => void;
}

function Sections({ notification, isBusy, onWakeApp }: SectionsProps) {
  const { id, channels, user_role, related_class, related_organization } = notification;
  const mailTo = (viewer_user_id: string) =>
    `/admin/pages/notification/email?${new URLSearchParams({ notification_id: id, viewer_user_id }).toString()}`;
  const sections: [title: string, content: ReactNode][] = [
    ["Notification ID", id],
    ["HTML", notification.html],
    ["Action Content", <Data key="action" of={notification.action} />],
    ["Timestamp", whenIs(notification.timestamp)],
    ["Image", notification.image_url && <img className={styles.image} src={notification.image_url} alt="" />],
    ["Display Type", notification.display_type],
    ["Has Clicked", String(notification.has_clicked)],
    ["User Role", user_role],
    ["Is Visible to User", String(notification.visible_to_user)],
    ["Notify Channels", channels.join(", ")],
    ["Category", notification.category],
    [
      "Related Class",
      related_class && (
        <ToObject id={related_class.class_id}>
          {related_class.class_id} -- {related_class.name}
        </ToObject>
      ),
    ],
    ["Related Info", <Data key="info" of={notification.related_info} />],
    [
      "Related Organization",
      related_organization && `${related_organization.org_id} -- ${related_organization.name}`,
    ],
    [
      "Notify People",
      notification.notify_people.map(({ person_id, display_name }) => (
        <div key={person_id} className={styles.person}>
          <Link href={`${buildSettings.publicUrl}/${objectAddress(person_id)}`} target="_blank">
            {display_name}
          </Link>
          {user_role === "parent" && (
            <Button size="small" variant="outlined" disabled={isBusy} onClick={() => onWakeApp(person_id)}>
              Send Parent Silent Push
            </Button>
          )}
          {channels.includes("EMAIL") && (
            <Link href={mailTo(person_id)} target="_blank">
              View Email
            </Link>
          )}
        </div>
      )),
    ],
    [
      "Related Actors",
      notification.related_actors.map(({ person_id, display_name }) => (
        <ToObject key={person_id} id={person_id}>
          {display_name}
        </ToObject>
      )),
    ],
    [
      "Related Items",
      notification.related_items.map(({ item_id }) => (
        <ToObject key={item_id} id={item_id}>
          {item_id}
        </ToObject>
      )),
    ],
    [
      "Related Comments",
      notification.related_comments.map(({ item_id, author, text }) => (
        <ToObject key={text} id={item_id}>
          {author.display_name}:{text}
        </ToObject>
      )),
    ],
  ];
  return (
    <InfoList>
      {sections.map(([title, content]) => (
        <Info key={title} title={title}>
          {content}
        </Info>
      ))}
    </InfoList>
  );
}

function ToObject({ id, children }: { id: string; children: ReactNode }) {
  return (
    <Link href={objectAddress(id)} target="_blank" className={styles.object}>
      <span dir="auto">{children}</span>
    </Link>
  );
}

function Data({ of: data }: { of: object | undefined }) {
  return data && <pre className={styles.data}>{JSON.stringify(data, null, 2)}</pre>;
}

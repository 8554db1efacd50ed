import { observer } from "mobx-react-lite";
import { Show } from "../../console/elements/show";
import { Button } from "../../design/core/button";
import { ButtonBase } from "../../design/core/button_base";
import { CircularProgress } from "../../design/core/circular_progress";
import { Form } from "../../design/core/form";
import { joinClasses } from "../../design/core/join_classes";
import { Select } from "../../design/core/select";
import { TextField } from "../../design/core/text_field";
import { serviceText } from "../../design/text/service_text";
import { LookUp } from "../frame/look_up";
import type { ClassNotifications, Slot } from "./class_notifications";
import { openNotification } from "./dialogs";
import { Picture } from "./notification_rows";
import styles from "./notifications.module.css";

export const ClassTab = observer(function ClassTab({ tab }: { tab: ClassNotifications }) {
  const { found, count, isLoading, rows, suggested, lookUp, refresh } = tab;
  return (
    <>
      <div className={styles.tools}>
        <LookUp
          placeholder="Class Id"
          button="Lookup Class"
          initial={suggested}
          onLookUp={(id) => void lookUp(id)}
        />
        <Form className={styles.count} onSubmit={refresh}>
          <TextField
            aria-label="count"
            placeholder="count"
            inputMode="numeric"
            value={count}
            onChange={({ target }) => (tab.count = target.value)}
          />
          <Button type="submit" variant="outlined" disabled={!found}>
            Refresh All Feed
          </Button>
        </Form>
      </div>
      {isLoading && <CircularProgress aria-label="Loading" />}
      {found && (
        <>
          <h2 dir="auto">Dashboard for: {found.name}</h2>
          <div className={styles.slots}>
            {rows
              .flatMap(({ teacher, student, family }) => [teacher, student, family])
              .map((slot) => (
                <SlotColumn key={slot.title} slot={slot} />
              ))}
          </div>
        </>
      )}
    </>
  );
});

const SlotColumn = observer(function SlotColumn({ slot }: { slot: Slot }) {
  const { title, people, person, notifications, fill } = slot;
  return (
    <section className={styles.slot} aria-label={title}>
      <Select
        fullWidth
        label={title}
        disabled={!people.length}
        placeholder="Nobody"
        value={person?.person_id ?? ""}
        options={people.map(({ person_id, display_name }) => ({ value: person_id, label: display_name }))}
        onChange={(id) => void fill(people.find(({ person_id }) => person_id === id))}
      />
      {notifications && (
        <Show loaded={notifications} empty={<p>There are no notifications.</p>}>
          {(all) =>
            all.map((notification) => (
              <ButtonBase
                key={notification.id}
                className={joinClasses(styles.line, !notification.visible_to_user && styles.unseen)}
                onClick={() => openNotification({ notification })}
              >
                <Picture of={notification} />
                <span dir="auto">
                  {serviceText(notification.html)}
                  {!notification.visible_to_user && <small>They can't see it any more.</small>}
                </span>
              </ButtonBase>
            ))
          }
        </Show>
      )}
    </section>
  );
});

/*
 * Lists a teacher's archived classes by section and lets each be restored or deleted for good.
 * ArchivedClassList loads the sections and sends the requests; the components only read it and
 * call it. After a success the class is taken out of the loaded sections locally, without fetching
 * the list again, and the dashboard is refreshed where the pages behind may depend on it.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { orTell } from "../../console/alerts/or_tell";
import { classDataManager } from "../../console/data/class_data_manager";
import { ActionRow, SettingsSection } from "../../console/elements/settings_rows";
import { Show } from "../../console/elements/show";
import { navService } from "../../console/navigation/nav_service";
import { watchPlace } from "../../console/router/watch_place";
import { accountStore } from "../../core/account/account_store";
import { get, post } from "../../core/api/request";
import type { ArchivedClassSection } from "../../core/records/classes";
import { Loaded } from "../../core/store/loaded";
import { OneAtATime } from "../../core/utils/one_at_a_time";
import { Button } from "../../design/core/button";
import { ask, tell } from "../../design/dialogs/ask";
import { refreshDashboard } from "../refresh_dashboard";
import { archiveOrRestoreClass } from "../settings/archive_class";

type ArchivedClass = ArchivedClassSection["classes"][number];

export class ArchivedClassList {
  /**
   * Shared by restoring and deleting: while a request runs, the buttons of every row are disabled.
   */
  readonly sending = new OneAtATime();
  readonly sections = new Loaded(
    async () => {
      const reply = await get<{ archived_classes: ArchivedClassSection[] }>("/api/class/archive_list");
      return reply.archived_classes;
    },
    { whenNeeded: true },
  );

  restore = ({ class_id }: ArchivedClass): Promise<void> => {
    // Runs once the class is restored. The callback discards its promise, so restore can't wait
    // for the refresh or report on it.
    const finish = async () => {
      this.#remove(class_id);
      // Read before the refresh, which may add the restored class to this list and so hide that
      // there was none.
      const isFirst = !accountStore.teachesSummaryList.length;
      // Remembers the place before waiting, so that a teacher who has gone elsewhere meanwhile
      // isn't pulled away.
      const isHere = watchPlace();
      // The page behind says that there are no classes.
      if ((await refreshDashboard()) && isFirst && isHere()) navService.goToAccountHome();
    };
    return archiveOrRestoreClass(
      { class_id, archived: true },
      () => void finish(),
      (request) => this.sending.run(request),
    );
  };

  /**
   * Asks before it enters the shared queue, so an open question doesn't disable the buttons.
   */
  delete = async ({ class_id }: ArchivedClass): Promise<void> => {
    const isSure = await ask({
      title: "Delete Class and Remove Access?",
      message:
        "Teachers, students and parents will not be able to access data in this class after it is deleted. This action cannot be undone.",
      ok: "Permanently Delete",
      tone: "DANGER",
    });
    // A refusal or a falsy result of the request ends here, with the stored data and the list
    // untouched.
    if (!isSure || !(await this.sending.run(() => orTell(post("/api/class/safe_delete", { class_id })))))
      return;
    classDataManager.deleteClass(class_id);
    this.#remove(class_id);
    // The page behind may offer to restore one.
    if (!this.sections.value?.length) void refreshDashboard();
    await tell({ message: "Class deleted." });
  };

  /**
   * Builds new arrays instead of changing the loaded ones. With nothing loaded yet the value
   * becomes an empty list.
   */
  #remove(classId: string): void {
    const left = (this.sections.value ?? []).map(({ section_name, classes }) => ({
      section_name,
      classes: classes.filter(({ class_id }) => class_id !== classId),
    }));
    // Sections left without classes go too. If one section holds A and another B and C, removing A
    // leaves just the second. No sections thus means no classes, which delete relies on to decide
    // whether to refresh.
    this.sections.value = left.filter(({ classes }) => classes.length);
  }
}

/** A step of the account's settings: what its teacher has put away. */
export default observer(function ArchivedClasses() {
  // The initializer function makes one list for as long as the component is mounted; a plain
  // argument would build a new one at each render.
  const [list] = useState(() => new ArchivedClassList());
  return (
    <Show loaded={list.sections} empty={<p>No archived classes.</p>}>
      {(sections) =>
        sections.map(({ section_name, classes }) => (
          <SettingsSection key={section_name} title={section_name}>
            <ul>
              {classes.map((archived) => (
                <Row key={archived.class_id} archived={archived} list={list} />
              ))}
            </ul>
          </SettingsSection>
        ))
      }
    </Show>
  );
});

/**
 * An observer of its own, because it reads isBusy while it renders: the rows are built inside a
 * callback given to Show, not directly in the render of the outer component.
 */
const Row = observer(function Row({ archived, list }: { archived: ArchivedClass; list: ArchivedClassList }) {
  const { title, subtitle } = archived;
  return (
    <ActionRow
      actions={
        <>
          <Button
            variant="outlined"
            size="small"
            disabled={list.sending.isBusy}
            aria-label={`Restore ${title}`}
            onClick={() => void list.restore(archived)}
          >
            Restore
          </Button>
          <Button
            variant="outlined"
            color="error"
            size="small"
            disabled={list.sending.isBusy}
            aria-label={`Delete ${title}`}
            onClick={() => void list.delete(archived)}
          >
            Delete
          </Button>
        </>
      }
    >
      {title}
      <small>{subtitle}</small>
    </ActionRow>
  );
});

import { observable, observableRef, runInAction } from "mobx";
import { getChildrenClasses } from "../../../console/account/children_classes";
import { orTell } from "../../../console/alerts/or_tell";
import { navService } from "../../../console/navigation/nav_service";
import { ScreenController } from "../../../console/screen";
import { get } from "../../../core/api/request";
import type { RecordList } from "../../../core/records/account";
import type { ChildClass, ChildRecord } from "../../../core/records/family";
import { trackScreenEvent } from "../../../core/tracking/analytics";
import { onChildrenChange } from "./on_children_change";

/** The children whose journals one may read. */
export class FamilyJournalsNavController extends ScreenController {
  @observableRef accessor children: readonly ChildRecord[] | null = null;
  @observable accessor hasFailed = false;

  override start(): void {
    trackScreenEvent("viewFamilyJournals", "feed");
    void this.load();
    this.onLeave(onChildrenChange(this.load));
  }

  readonly load = async (): Promise<void> => {
    runInAction(() => (this.hasFailed = false));
    const request = get<{ children: RecordList<ChildRecord> }>("/api/person/parent/info");
    const reply = await orTell(request);
    runInAction(() => {
      if (reply) this.children = reply.children.objects;
      else this.hasFailed = true;
    });
  };

  choose(child: ChildRecord): void {
    trackScreenEvent("clickJournalChild", "journalTab");
    navService.goToPath(`/family/journals/${encodeURIComponent(child.person_id)}`);
  }
}

/** The classes of one child. */
export class FamilyJournalsNavClassesController extends ScreenController {
  readonly childId = this.route.params.childId ?? "";
  @observableRef accessor classes: readonly ChildClass[] | null = null;
  @observable accessor hasFailed = false;

  override start(): void {
    void this.load();
  }

  readonly load = async (): Promise<void> => {
    runInAction(() => (this.hasFailed = false));
    const classes = await orTell(getChildrenClasses(this.childId));
    runInAction(() => {
      if (classes) this.classes = classes as ChildClass[];
      else this.hasFailed = true;
    });
  };

  choose({ class_id }: ChildClass): void {
    const path = [this.childId, class_id].map(encodeURIComponent).join("/");
    navService.goToPath(`/family/journals/${path}`);
  }
}

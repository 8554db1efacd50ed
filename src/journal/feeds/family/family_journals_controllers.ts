import { observableRef, runInAction } from "mobx";
import { getReply } from "../../../console/data/ask_service";
import { ScreenController } from "../../../console/screen";
import { services } from "../../../console/services";
import { trackAngularEvent } from "../../../core/tracking/analytics";
import type { RecordList } from "../../../core/records/account";
import type { ErrorDict } from "../../../core/records/errors";
import type { ChildClass, ChildRecord } from "../../../core/records/family";
import { getChildName } from "./child_names";

const tell = (error: ErrorDict) => void services.utilService.handleRequestError(error);

/** The children whose journals one may read. */
export class FamilyJournalsNavController extends ScreenController {
  @observableRef accessor children: readonly ChildRecord[] | null = null;

  override start(): void {
    trackAngularEvent("viewFamilyJournals", "feed");
    getReply<{ children: RecordList<ChildRecord> }>("/api/person/parent/info").then(
      ({ children }) => runInAction(() => (this.children = children.objects)),
      tell,
    );
  }

  choose(child: ChildRecord): void {
    trackAngularEvent("clickJournalChild", "journalTab");
    services.accountService.setCurrentChild(child);
    services.navService.goToPath(`/family/journals/${encodeURIComponent(child.person_id)}`);
  }
}

/** The classes of one child. */
export class FamilyJournalsNavClassesController extends ScreenController {
  readonly childId = this.route.params.childId ?? "";
  @observableRef accessor classes: readonly ChildClass[] | null = null;

  override start(): void {
    const { accountService, navService } = services;
    const i18nKey = "windowTitles:family.childsJournal";
    navService.updateWindowTitle({ i18nKey, values: { child: getChildName() } });
    accountService
      .asyncGetChildrenClasses(this.childId)
      .then((classes) => runInAction(() => (this.classes = classes as ChildClass[])), tell);
  }

  choose({ class_id }: ChildClass): void {
    const path = [this.childId, class_id].map(encodeURIComponent).join("/");
    services.navService.goToPath(`/family/journals/${path}`);
  }
}

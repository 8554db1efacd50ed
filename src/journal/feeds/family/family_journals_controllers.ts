import { getChildrenClasses } from "../../../console/account/children_classes";
import { andTell } from "../../../console/alerts/or_tell";
import { navService } from "../../../console/navigation/nav_service";
import { ScreenController } from "../../../console/screen";
import { get } from "../../../core/api/request";
import type { RecordList } from "../../../core/records/account";
import type { ChildClass, ChildRecord } from "../../../core/records/family";
import { Loaded } from "../../../core/store/loaded";
import { trackScreenEvent } from "../../../core/tracking/analytics";
import { onChildrenChange } from "./on_children_change";

/** The children whose journals one may read. */
export class FamilyJournalsNavController extends ScreenController {
  readonly children = new Loaded(async () => {
    const request = get<{ children: RecordList<ChildRecord> }>("/api/person/parent/info");
    return (await andTell(request)).children.objects;
  });

  override start(): void {
    trackScreenEvent("viewFamilyJournals", "feed");
    this.onLeave(onChildrenChange(this.children.load));
  }

  choose(child: ChildRecord): void {
    trackScreenEvent("clickJournalChild", "journalTab");
    navService.goToPath(`/family/journals/${encodeURIComponent(child.person_id)}`);
  }
}

/** The classes of one child. */
export class FamilyJournalsNavClassesController extends ScreenController {
  readonly childId = this.route.params.childId ?? "";
  readonly classes = new Loaded(() => andTell(getChildrenClasses(this.childId)) as Promise<ChildClass[]>);

  choose({ class_id }: ChildClass): void {
    const path = [this.childId, class_id].map(encodeURIComponent).join("/");
    navService.goToPath(`/family/journals/${path}`);
  }
}

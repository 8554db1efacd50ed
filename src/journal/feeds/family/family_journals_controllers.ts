/*
 * Holds the data behind the two steps to a journal: first the family's children, then the classes
 * of the one they chose. Both lists sit in a Loaded, which the screens hand to Show. A choice goes
 * to a path from getChildPath, and the controller of the next step reads the child's id back from
 * its route.
 */
import { getChildrenClasses } from "../../../console/account/children_classes";
import { navService } from "../../../console/navigation/nav_service";
import { renewWithChildren } from "../../../console/navigation/renew_with_badge";
import { ScreenController } from "../../../console/screen";
import { get } from "../../../core/api/request";
import type { RecordList } from "../../../core/records/account";
import type { ChildClass, ChildRecord } from "../../../core/records/family";
import { Loaded } from "../../../core/store/loaded";
import { trackScreenEvent } from "../../../core/tracking/analytics";
import { getChildPath } from "./child_names";
import { onChildrenChange } from "./on_children_change";

/** The children whose journals one may read. */
export class FamilyJournalsNavController extends ScreenController {
  readonly children = new Loaded(async () => {
    const { children } = await get<{ children: RecordList<ChildRecord> }>("/api/person/parent/info");
    return children.objects;
  });

  override start(): void {
    trackScreenEvent("viewFamilyJournals", "feed");
    // The list comes from its own request and not from the account, so it has to be loaded again
    // when the children in the account change.
    this.onLeave(onChildrenChange(this.children.load));
    this.onLeave(renewWithChildren(this.children.load));
  }

  choose(child: ChildRecord): void {
    trackScreenEvent("clickJournalChild", "journalTab");
    navService.goToPath(getChildPath(child.person_id));
  }
}

/** The classes of one child. */
export class FamilyJournalsNavClassesController extends ScreenController {
  readonly childId = this.route.params.childId ?? "";
  readonly classes = new Loaded(() => getChildrenClasses(this.childId));

  choose({ class_id }: ChildClass): void {
    navService.goToPath(getChildPath(this.childId, class_id));
  }
}

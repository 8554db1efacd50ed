import { observableRef, runInAction } from "mobx";
import { accountService } from "../../../console/account/account_service";
import { getReply } from "../../../console/data/ask_service";
import { navService } from "../../../console/navigation/nav_service";
import { utilService } from "../../../console/utils/util_service";
import type { ErrorDict } from "../../../core/records/errors";
import type { ChildClass } from "../../../core/records/family";
import type { ClassFolder } from "../../../core/records/school";
import type { FolderSection } from "../../../core/utils/folder_utils";
import { createPostFeed } from "../post_feed";
import { getChildName } from "./child_names";
import { FAMILY_PAGES, FamilyFeed } from "./family_feed";

/** A child's journal in one class. */
export class StudentClassFeedController extends FamilyFeed {
  readonly childId = this.route.params.childId ?? "";
  readonly classId = this.route.params.classId ?? "";
  readonly folderId = this.route.params.folderId;
  @observableRef accessor classInfo: ChildClass | null = null;
  @observableRef accessor folderFilter: ClassFolder | null = null;

  readonly list = createPostFeed({
    url: "/api/person/parent/class_feed",
    ...FAMILY_PAGES,
    getParams: () => ({
      child_id: this.childId,
      class_id: this.classId,
      folder_id: this.folderId,
    }),
  });

  protected override begin(): void {
    super.begin();
    const tell = (error: ErrorDict) => void utilService.handleRequestError(error);
    accountService.asyncGetChildrenClasses(this.childId).then((classes) => {
      const found = classes.find(({ class_id }) => class_id === this.classId);
      if (!found) return;
      runInAction(() => (this.classInfo = found as ChildClass));
      navService.updateWindowTitle({
        i18nKey: "windowTitles:family.childsClassFeed",
        values: { class: found.name, child: getChildName() },
      });
    }, tell);
    if (this.folderId) this.#loadFolder().catch(tell);
  }

  async #loadFolder(): Promise<void> {
    const { tag_lists } = await getReply<{ tag_lists: FolderSection<ClassFolder>[] }>(
      "/api/person/parent/child_class_folders",
      { class_id: this.classId, child_id: this.childId },
    );
    const folders = tag_lists.flatMap(({ tags }) => tags.objects);
    const found = folders.find(({ tag_id }) => tag_id === this.folderId);
    runInAction(() => (this.folderFilter = found ?? null));
  }
}

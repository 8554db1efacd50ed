/*
 * Runs the feed of one child in one class, narrowed to a folder if the address has one. The ids
 * come from the route and go along with the requests of the list. Once the account is up to date,
 * begin starts the posts, the class and the folder side by side, so the posts don't wait for the
 * names shown above them.
 */
import { observableRef } from "mobx";
import { getChildrenClasses } from "../../../console/account/children_classes";
import { orTell } from "../../../console/alerts/or_tell";
import { navService } from "../../../console/navigation/nav_service";
import { get } from "../../../core/api/request";
import type { ChildClass } from "../../../core/records/family";
import type { ClassFolder } from "../../../core/records/class_info";
import type { FolderSection } from "../../../core/utils/folder_utils";
import { createPostFeed } from "../post_feed";
import { getChildPath } from "./child_names";
import { FAMILY_PAGES } from "../questions";
import { FamilyFeed } from "./family_feed";

/** A child's journal in one class. */
export class StudentClassFeedController extends FamilyFeed {
  readonly childId = this.route.params.childId ?? "";
  readonly classId = this.route.params.classId ?? "";
  readonly folderId = this.route.params.folderId;
  @observableRef accessor classInfo: ChildClass | null = null;
  @observableRef accessor folderFilter: ClassFolder | null = null;

  readonly list = createPostFeed({
    path: "/api/person/parent/class_feed",
    ...FAMILY_PAGES,
    getParams: () => ({
      child_id: this.childId,
      class_id: this.classId,
      folder_id: this.folderId,
    }),
  });

  protected override begin(): void {
    super.begin();
    void this.#loadClass();
    if (this.folderId) void this.#loadFolder();
  }

  async #loadClass(): Promise<void> {
    const classes = await orTell(getChildrenClasses(this.childId));
    // Without an answer, or without this class in it, classInfo is null and the screen does
    // without its label.
    const found = classes?.find(({ class_id }) => class_id === this.classId);
    this.classInfo = found ?? null;
  }

  async #loadFolder(): Promise<void> {
    const params = { class_id: this.classId, child_id: this.childId };
    const request = get<{ tag_lists: FolderSection<ClassFolder>[] }>(
      "/api/person/parent/child_class_folders",
      params,
    );
    const folders = (await orTell(request))?.tag_lists.flatMap(({ tags }) => tags.objects);
    // A failed request must not pass for a deleted folder. And whoever has left by now would be
    // pulled away from their new page by the navigation below.
    if (!folders || this.signal.aborted) return;
    const found = folders.find(({ tag_id }) => tag_id === this.folderId);
    if (found) this.folderFilter = found;
    // It is deleted by now, and all of the child's posts are still there.
    else navService.goToPath(getChildPath(this.childId, this.classId)).replace();
  }
}

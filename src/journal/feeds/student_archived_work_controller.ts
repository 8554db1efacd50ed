/*
 * Supplies what the shared student work controller leaves open for classes that are over: the
 * addresses, the paged list, the post actions and the check at the start. That check either loads
 * the student, on which the screen waits before it draws the list or calendar, or leads away to
 * the account home. Each reply of the list hands its filter choices back to the base class.
 */
import { navService } from "../../console/navigation/nav_service";
import { accountStore } from "../../core/account/account_store";
import type { JournalFeedPage, StudentFeedFilters } from "../../core/records/item";
import { tell } from "../../design/dialogs/ask";
import type { FeedActions } from "../card/feed_card_place";
import { createPostFeed } from "./post_feed";
import { StudentWorkController } from "./student_work_controller";

interface ArchivedPage {
  objects: { objects: JournalFeedPage["items"]["objects"] };
  search_after_key?: string;
  filter_data?: StudentFeedFilters;
}

/** What a student made in classes that are over. */
export class StudentArchivedWorkController extends StudentWorkController {
  readonly basePath = "/org/student/archived_work/";
  readonly calendarPaths = {
    count: "/api/org/calendar/student_archived/count",
    items: "/api/org/calendar/student_archived/items",
  };

  readonly list = createPostFeed<ArchivedPage>({
    path: "/api/person/student/get_archived_items",
    limit: 8,
    getParams: () => ({
      class_id: this.route.params.classId,
      folder_id: this.route.params.folderId,
      should_return_filter_data: true,
    }),
    // The inner object is spread first and the key of the reply comes after it, so that key wins
    // over a last_key from inside.
    read: ({ objects, search_after_key }) => ({ ...objects, last_key: search_after_key }),
    onReply: ({ filter_data }) => this.setFilterObj(filter_data),
  });

  readonly actions: FeedActions = {
    preventTaggedStudentClicks: true,
    deleteItemFn: () => {
      void tell({ message: "Can't delete items from archived classes" });
    },
  };

  override start(): void {
    // All three must hold. Neither the request for the student nor the one for the list sends the
    // student's id, so an address with another id must not get through.
    const isOwn =
      accountStore.isStudentInActiveOrg() &&
      !accountStore.isClassCodeSharedStudent() &&
      accountStore.personId === this.studentId;
    if (isOwn) this.loadStudent("/api/person/student/get_self_info", {});
    else void navService.goToAccountHomeWithoutAccess();
  }
}

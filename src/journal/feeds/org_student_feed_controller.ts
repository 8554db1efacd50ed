/*
 * Feeds the screen on which an organization looks at one student's posts, with the ids taken from
 * the route. On start it checks the account's rights and either sends the visitor away or loads
 * the student. Each reply of the list also hands its filter data to the base class.
 */
import { TAUGHT_STUDENTS } from "../../console/constants/routes";
import { navService } from "../../console/navigation/nav_service";
import { accountStore } from "../../core/account/account_store";
import type { JournalFeedPage, StudentFeedFilters } from "../../core/records/item";
import type { FeedActions } from "../card/feed_card_place";
import { feedActions } from "./feed_actions";
import { createPostFeed } from "./post_feed";
import { StudentWorkController } from "./student_work_controller";

/** A student's work as their school sees it. */
export class OrgStudentFeedController extends StudentWorkController {
  readonly orgId = this.route.params.orgId ?? "";
  /**
   * Needs orgId above it, as fields are set in the order they are written.
   */
  readonly basePath = `/org/${encodeURIComponent(this.orgId)}/student/`;
  readonly calendarPaths = { count: "/api/org/calendar/count", items: "/api/org/calendar/items" };

  readonly list = createPostFeed<JournalFeedPage & { filter_data?: StudentFeedFilters }>({
    path: "/api/org/student_feed",
    limit: 8,
    // Called anew for each page, so a class or folder chosen meanwhile counts from the next
    // request on.
    getParams: () => ({
      org_id: this.orgId,
      student_id: this.studentId,
      class_id: this.route.params.classId,
      tag_id: this.route.params.folderId,
      should_return_filter_data: true,
    }),
    onReply: ({ filter_data }) => this.setFilterObj(filter_data),
  });

  /**
   * Built from the list, which must therefore come first; the flag stands last so that it wins
   * over the spread.
   */
  readonly actions: FeedActions = { ...feedActions(this.list), preventTaggedStudentClicks: true };

  override start(): void {
    const { orgId } = this;
    const mayCome =
      accountStore.canAccessToOrg(orgId) ||
      accountStore.isTeacherInOrg(orgId) ||
      accountStore.isAdmin() ||
      accountStore.isDistrictAdmin();
    // Any one of the four rights is enough. Without one, the return keeps the student from being
    // asked for.
    if (!mayCome) {
      void navService.goToAccountHomeWithoutAccess();
      return;
    }
    this.loadStudent("/api/person/student/info_v2", { person_id: this.studentId, org_id: orgId });
  }

  readonly openStudentList = (): void => {
    const id = encodeURIComponent(this.orgId);
    // Teachers in the organization go to the students they teach, others to its whole list.
    const path = accountStore.isTeacherInOrg(this.orgId)
      ? `${TAUGHT_STUDENTS}${id}`
      : `/org/${id}/studentList`;
    navService
      .goToPath(path)
      .setSearch({ page: "1", count: "25", sortField: "display_name", sortDirection: "asc" });
  };
}

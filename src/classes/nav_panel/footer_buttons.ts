/*
 * Describes the buttons at the foot of a class panel as plain data: texts, labels and click
 * handlers, with no drawing of its own. One function looks at the role and the blog of a class,
 * the other at whether the user is an instructor. Both answer with an empty array when there is
 * nothing to offer, so callers need no check for null.
 */
import type { FooterButton } from "../../console/navigation/nav_panel_footer";
import { router } from "../../console/router/console_router";
import { accountStore } from "../../core/account/account_store";
import type { ClassInfo } from "../../core/records/class_info";
import { trackScreenEvent } from "../../core/tracking/analytics";
import { Add } from "../../design/icons/add";
import { openConnectedBlogs } from "../dialogs";
import { inviteFamilies } from "../families/open_invite_screen";
import { openAddStudents } from "../students/dialogs";

const AREA = "teacher class home";

/** Beside a blog: the way to the others. */
export function getBlogFooterButtons(classInfo: Partial<ClassInfo>): FooterButton[] {
  // A class record that lacks the count is treated as having 0 connected blogs.
  const { blog_id, connected_blog_count = 0 } = classInfo;
  // Students get the button when at least one blog is connected; for other roles a blog of the
  // class is enough. With a blog_id and a count of 0, a teacher sees "Connected Blogs (0)" and a
  // student sees no button.
  const isOffered = accountStore.currentRole === "student" ? connected_blog_count > 0 : blog_id;
  if (!isOffered) return [];
  return [
    {
      testId: ":connected-blogs-button",
      text: `Connected Blogs (${connected_blog_count})`,
      ariaLabel: "View Connected Blogs",
      onClickFn: () => openConnectedBlogs(classInfo as ClassInfo),
    },
  ];
}

/** What teachers may add to their class, wherever its panel stands. */
export function getDefaultFooterButtons(isInstructor: boolean): FooterButton[] {
  if (!isInstructor) return [];
  // Read while the buttons are built, not when they are pressed. Both handlers keep this class
  // even if the route changes afterwards, so the buttons have to be built anew for another class.
  const classId = router.current?.params.classId ?? "";
  return [
    {
      testId: ":add-students-button",
      text: "Students",
      ariaLabel: "Add Students",
      icon: Add,
      onClickFn: () => {
        // The event is sent before the dialog opens, so the press counts whatever becomes of the
        // dialog.
        trackScreenEvent("clickOpenAddStudentsModal", AREA, { source: AREA });
        void openAddStudents(classId);
      },
    },
    {
      testId: ":add-families-button",
      text: "Families",
      ariaLabel: "Add Families",
      icon: Add,
      onClickFn: () => {
        trackScreenEvent("clickOpenFamilyInviteScreen", AREA, { source: AREA });
        void inviteFamilies(classId);
      },
    },
  ];
}

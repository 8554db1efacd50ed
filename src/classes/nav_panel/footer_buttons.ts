import type { FooterButton } from "../../console/navigation/nav_panel_footer";
import { router } from "../../console/router/console_router";
import { trackScreenEvent } from "../../core/tracking/analytics";
import { Add } from "../../design/icons/add";
import { inviteFamilies } from "../families/open_invite_screen";
import { openAddStudents } from "../students/dialogs";

const AREA = "teacher class home";

/** What teachers may add to their class, wherever its panel stands. */
export function getDefaultFooterButtons(isInstructor: boolean): FooterButton[] {
  if (!isInstructor) return [];
  const classId = router.current?.params.classId ?? "";
  return [
    {
      testId: ":add-students-button",
      text: "Students",
      ariaLabel: "Add Students",
      icon: Add,
      onClickFn: () => {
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

/*
 * Decides who gets to a school's family settings and builds the model for them. start either leads
 * elsewhere, leaving model null, or sets model, and the view draws nothing until that has
 * happened.
 */
import { observableRef } from "mobx";
import { observer } from "mobx-react-lite";
import { switchRoles } from "../../../console/account/switch_account";
import { accountStore } from "../../../core/account/account_store";
import { navService } from "../../../console/navigation/nav_service";
import { watchPlace } from "../../../console/router/watch_place";
import { ScreenController, defineScreen } from "../../../console/screen";
import { SchoolFamilies } from "./school_families";
import { SchoolFamiliesPage } from "./school_families_page";

/** For administrators. Teachers invite class by class, unless they administer a school besides. */
class SchoolFamiliesController extends ScreenController {
  @observableRef accessor model: SchoolFamilies | null = null;

  override start(): void {
    if (accountStore.currentRole === "teacher" && !accountStore.isAdmin()) {
      if (!accountStore.isOrgAdmin()) navService.goToAccountHome().replace();
      else void switchRoles("org_admin", () => navService.goToPath("/invite_families/").replace());
      return;
    }
    // An orgId in the route goes before the person's own school.
    const orgId = this.route.params.orgId ?? accountStore.getUserOrgId();
    // Those who administer a district open it within one of its schools.
    if (!orgId) {
      navService.goToAccountHome().replace();
      return;
    }
    // mailLinks calls leave when its request ends, which can be after the person has moved on.
    // isHere() is asked at that moment, so that the late call doesn't pull them away from another
    // screen.
    const isHere = watchPlace();
    this.model = new SchoolFamilies(orgId, () => isHere() && navService.goToAccountHome());
  }
}

export default defineScreen(
  SchoolFamiliesController,
  observer(function SchoolFamiliesScreen({ controller }) {
    return controller.model && <SchoolFamiliesPage model={controller.model} />;
  }),
  { frame: { fillsWindow: true } },
);

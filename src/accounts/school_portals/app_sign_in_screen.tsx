import { navService } from "../../console/navigation/nav_service";
import { defineScreen, ScreenController } from "../../console/screen";
import { Button } from "../../design/core/button";
import { CircularProgress } from "../../design/core/circular_progress";
import { t } from "../../strings";
import { PortalPage } from "./portal_page";

/** The phone app ends a sign-in at Clever or ClassLink itself, and hands it over to the page, which leads on from here. */
export default defineScreen(ScreenController, () => (
  <PortalPage>
    <CircularProgress aria-label={t("common:loadingEllipses")} />
    <Button onClick={() => navService.goToPath("/")}>{t("common:cancelButtonTitle")}</Button>
  </PortalPage>
));

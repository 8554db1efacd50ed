import { defineScreen, ScreenController } from "../../console/screen";
import { Button } from "../../design/core/button";
import { PortalPage, StoreLinks } from "../school_portals/portal_page";

/** The first page of a teacher whose account has just been activated. */
export default defineScreen(
  ScreenController,
  () => (
    <PortalPage title="Your account has been activated">
      <p>If you don't already have Kivora installed on your device, download it now.</p>
      <StoreLinks stores={["appStore", "googlePlay"]} />
      <Button variant="contained" size="large" href="#/login">
        Go to Classes
      </Button>
    </PortalPage>
  ),
  { frame: { fillsWindow: true } },
);

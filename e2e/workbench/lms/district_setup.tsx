// The card with which an administrator connects the learning platform of a district.
import { createRoot } from "react-dom/client";
import { accountService } from "../../../src/console/account/account_service";
import { beginConsole } from "../../../src/console/lifetime";
import { router } from "../../../src/console/router/console_router";
import { post } from "../../../src/core/api/request";
import type { SignedInPerson } from "../../../src/core/records/sign_in";
import { OverlayHost } from "../../../src/design/overlays/dom_overlay";
import { AppThemeContainer } from "../../../src/design/theme/app_theme_container";
import { LtiDistrictSetupCard } from "../../../src/lms";
import { I18NProvider } from "../../../src/strings";

/**
 * One empty function serves all hooks, since nothing here follows the navigation.
 */
const ignore = () => {};
const hooks = { locationChanged: ignore, routeStarts: ignore, routeSucceeded: ignore, routeFailed: ignore };
beginConsole();
// The route has no screen, as the card is rendered directly below. It takes a path of one part,
// such as "/connected", and that path decides once, at rendering, whether the card is shown as
// connected.
router.connect({ "/:state": {} }, hooks);
router.start();

const account = { email: "districtadmin@kivora.test", password: "learning-journal" };
// The steps depend on each other: the reply of the service signs the person in as "org_admin", and
// only then is the card rendered. If either step fails, the page stays empty.
void post<SignedInPerson>("/api/auth/login", account)
  .then((reply) => accountService.login(reply, "org_admin"))
  .then(() =>
    createRoot(document.getElementById("root")!).render(
      <AppThemeContainer>
        <I18NProvider>
          <main style={{ maxWidth: 400, margin: "24px auto" }}>
            <LtiDistrictSetupCard
              districtId="district.willowbrook"
              isConnected={router.location.path === "/connected"}
            />
          </main>
          <OverlayHost />
        </I18NProvider>
      </AppThemeContainer>,
    ),
  );

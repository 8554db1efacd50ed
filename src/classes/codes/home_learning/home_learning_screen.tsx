/*
 * Puts the home learning page on a screen of its own that fills the window. The controller builds
 * the model from the route and starts it along with the screen.
 */
import { navService } from "../../../console/navigation/nav_service";
import { watchPlace } from "../../../console/router/watch_place";
import { defineScreen, ScreenController } from "../../../console/screen";
import { HomeLearning } from "./home_learning";
import { HomeLearningPage } from "./home_learning_page";

class HomeLearningController extends ScreenController {
  readonly #isHere = watchPlace();
  /**
   * A class id in the route fixes the type to "class"; otherwise the type is left undefined for
   * the model. Leaving goes to the account's home only if this place is still the current one.
   */
  readonly model = new HomeLearning(
    { ...this.route.params, type: this.route.params.classId ? "class" : undefined },
    () => this.#isHere() && navService.goToAccountHome(),
  );

  override start(): void {
    void this.model.start();
  }
}

export default defineScreen(
  HomeLearningController,
  ({ controller }) => <HomeLearningPage model={controller.model} />,
  { frame: { fillsWindow: true, isWhite: true } },
);

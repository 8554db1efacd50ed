import { navService } from "../../../console/navigation/nav_service";
import { defineScreen, ScreenController } from "../../../console/screen";
import { HomeLearning } from "./home_learning";
import { HomeLearningPage } from "./home_learning_page";

class HomeLearningController extends ScreenController {
  readonly model = new HomeLearning(
    { ...this.route.params, type: this.route.params.classId ? "class" : undefined },
    () => navService.goToAccountHome(),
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

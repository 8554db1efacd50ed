import { defineScreen, ScreenController } from "../../console/screen";
import { openItemModal } from "../../journal";
import "../../console/learning_platform/error_page";

/** One post within a learning platform. It stands over the page, and nothing is behind it. */
class LmsPostController extends ScreenController {
  override start(): void {
    const dialog = openItemModal(this.route.params.item_id!);
    this.onLeave(() => dialog.takeAway());
  }
}

export default defineScreen(LmsPostController, () => null);

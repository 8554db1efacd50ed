import { ScreenController } from "../../console/screen";
import { updateAppConfig } from "../../console/start/app_config";

/** A page to which a mail leads. Its title stands on top and in the browser's tab. */
export abstract class LinkedPage extends ScreenController {
  protected abstract readonly title: string;
  protected hasLeft = false;

  override start(): void {
    this.onLeave(() => (this.hasLeft = true));
    updateAppConfig({
      whiteBackground: true,
      showUserMenu: false,
      showPageTitle: true,
      pageTitle: [{ text: this.title }],
      windowTitle: this.title,
    });
  }
}

import type { TitleSection } from "../../console/frame/frame";
import { IMAGE_PATHS } from "../../design/pictures/image_paths";
import { t } from "../../strings";

/** The mark of Kivora in place of a title, for pages that one meets signed out. */
export function logoTitle(onImageClick: () => void): TitleSection[] {
  return [{ image: IMAGE_PATHS.kivora_linear, imageAltText: t("signIn:logoButtonAriaLabel"), onImageClick }];
}

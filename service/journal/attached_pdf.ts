import { featureFlags } from "../core/feature_flags";
import type { Service } from "../service";

/** So many pages of a PDF the editor takes in, each as a picture to draw on. The rest stands in the document alone. */
export function drawablePages(service: Service): number {
  return Number(featureFlags(service)["max-pages-creative-tools"]);
}

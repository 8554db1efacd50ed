import { autorun } from "mobx";
import { updateAppConfig } from "../../console/start/app_config";

/** A page about a school or district has its name in the title as soon as it is there. Returns what ends that. */
export function showTitle(place: () => { name?: string }, page: string): () => void {
  return autorun(() => {
    const { name } = place();
    updateAppConfig({ showPageTitle: true, whiteBackground: true });
    if (name) updateAppConfig({ pageTitle: [{ text: `${name}: ${page}` }], windowTitle: name });
  });
}

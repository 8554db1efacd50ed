import { observableRef } from "mobx";
import { orTell } from "../../console/alerts/or_tell";
import { navService } from "../../console/navigation/nav_service";
import { router } from "../../console/router/console_router";
import { flagStore } from "../../core/flags/flag_store";
import type { Activity } from "../../core/records/activity";
import { ItemType } from "../../core/records/enums";
import type { ItemRecord } from "../../core/records/item";
import { OneAtATime } from "../../core/utils/one_at_a_time";
import { openURLInNewWindow } from "../../core/utils/open_url";
import { safeHref } from "../../core/utils/safe_href";
import { tell, withSpinner } from "../../design/dialogs/ask";
import { loadItemForEditing, openItemPreview } from "../../journal";
import { t } from "../../strings";
import { getSharedActivity } from "../library_requests";
import { canAssign, previewButtons } from "./deeds";
import { libraryFrame, type PageParameters } from "./frame";
import { loadFromLibrary, share, shareContained } from "./sharing";

interface PresentationButton {
  title: string;
  smallScreenTitle?: string;
  style: "primary" | "secondary";
  onClick(): void;
}

/** An activity in front of the class, or as students will see it. */
export interface Presented {
  type: "fullClass" | "preview";
  activity: Activity;
  /** Its template, ready to be drawn on. Nothing of that is kept. */
  item: ItemRecord;
  containerUserPromptId?: string;
  buttons: PresentationButton[];
}

export class Presentation {
  @observableRef accessor shown: Presented | undefined;
  readonly #opening = new OneAtATime();
  /** The address that asks for it is an entry of its own in the browser's history. */
  #hasEntered = false;

  /** From the library's pages and from the details. The way back ends it, as it stands in the address. */
  present = async (activity: Activity): Promise<void> => {
    await this.#load("fullClass", activity.template_item_id ?? undefined, () =>
      getSharedActivity(activity.prompt_id),
    );
    if (this.shown) this.enter(activity.prompt_id);
  };

  enter(promptId: string): void {
    const { preview, present: _, ...search } = router.location.search;
    this.#hasEntered ||= !preview;
    const move = router.location.setSearch({ ...search, present: promptId });
    if (preview) move.replace();
  }

  /** The browser's way back ends it, too. */
  endUnlessAsked(): void {
    const { preview, present } = router.location.search;
    if (!preview && !present) this.shown = undefined;
  }

  /** As the address asks: with "preview" or "present". */
  followAddress = async (): Promise<void> => {
    this.endUnlessAsked();
    // The move that led here closes what is open, and must not close what this opens.
    await Promise.resolve();
    const { preview, present, premium_activity } = router.location.search;
    const promptId = preview ?? present;
    const asked = libraryFrame.bridge?.requestPresentActivity;
    if (typeof promptId !== "string" || !asked || this.shown?.activity.prompt_id === promptId) return;
    if (!flagStore.isOn("kivora-lessons-present-with-creative-tools")) {
      this.close();
      return;
    }
    const load = () => loadFromLibrary({ promptId, userPromptId });
    const page = asked(promptId);
    const { userPromptId, containerUserPromptId, previewOnly } = page;
    // One that stands alone isn't on the page.
    const templateItemId = premium_activity ? page.templateItemId : (await load())?.template_item_id;
    if (!templateItemId) {
      void tell({
        title: { i18nKey: "activityLibrary:presentActivityNotFoundErrorTitle" },
        message: { i18nKey: "activityLibrary:presentActivityNotFoundErrorMessage" },
      });
      this.close();
      return;
    }
    await this.#load(preview ? "preview" : "fullClass", templateItemId, load, {
      containerUserPromptId,
      buttons: (activity) =>
        !preview || previewOnly
          ? []
          : [
              {
                title: t("activityLibrary:presentActivityPresentButtonTitle"),
                style: "secondary",
                onClick: () => void this.present(activity),
              },
              {
                title: t("activityLibrary:presentActivityAssignButtonTitle"),
                style: "primary",
                onClick: () => void this.#assign({ promptId, userPromptId }),
              },
            ],
    });
  };

  #assign(parameters: Pick<PageParameters, "promptId" | "userPromptId">): Promise<void> {
    const { premium_activity: lessonId } = router.location.search;
    if (typeof lessonId !== "string") return share(parameters);
    return shareContained({ ...parameters, containerId: lessonId });
  }

  async #load(
    type: Presented["type"],
    templateId: string | undefined,
    loadActivity: () => Promise<Activity | undefined>,
    more: { containerUserPromptId?: string; buttons?: (activity: Activity) => PresentationButton[] } = {},
  ): Promise<void> {
    if (this.#opening.isBusy || !templateId) return;
    const loads = Promise.all([loadItemForEditing(templateId), loadActivity()]);
    const title = t("activityLibrary:presentActivityLoadingTitle");
    const [post, activity] = (await this.#opening.run(() => orTell(withSpinner(title, loads)))) ?? [];
    if (!post || !activity) {
      this.close();
      return;
    }
    const { containerUserPromptId, buttons = () => [] } = more;
    this.shown = { type, activity, item: post.item, containerUserPromptId, buttons: buttons(activity) };
  }

  close = (): void => {
    this.shown = undefined;
    const { preview, present, ...search } = router.location.search;
    if (preview || present) router.location.setSearch(search).replace();
  };

  /** Whoever came from a page of the library goes back to it; a link may have led here directly. */
  goBack = (): void => {
    const { preview, present } = router.location.search;
    if (this.#hasEntered && (preview || present)) navService.goBack();
    else this.close();
    this.#hasEntered = false;
  };

  /** The work alone, with what one may want to do with it. */
  async preview(parameters: PageParameters): Promise<void> {
    const activity = await withSpinner(undefined, loadFromLibrary(parameters));
    const item = activity?.preview_item;
    if (!activity || !item) return;
    if (item.primary_item_type === ItemType.LINK) {
      const address = safeHref(item.attachment?.url);
      if (address) openURLInNewWindow(address);
      return;
    }
    const deeds = {
      presentFn: () => void this.present(activity),
      assignShareFn: () => void shareContained(parameters),
    };
    const buttons = previewButtons(activity, deeds, !parameters.isPreviewOnly && canAssign(activity));
    openItemPreview({ item, options: { name: activity.name, ...buttons } });
  }
}

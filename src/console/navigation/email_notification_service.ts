import { SIGNED_OUT } from "../account/sign_out";
import { whileConsoleRuns } from "../lifetime";
import { router } from "../router/console_router";
import { trackingService } from "../tracking/tracking_service";
import { accountStore } from "../../core/account/account_store";
import { callbacksService } from "../../core/callbacks/callbacks_service";
import type { ItemRecord } from "../../core/records/item";

/** What decides whether somebody may see the feed of a post. */
type MailedPost = Pick<ItemRecord, "class_id" | "people_tags">;

/** What somebody came to do with the post. "feed" only looks at it. */
export type LoginAction = "feed" | "like" | "comment";

/** What the link in an e-mail pointed to, while its reader signs in. */
class EmailNotificationService {
  #item: MailedPost | null = null;
  loginAction: LoginAction | null = null;
  /** Of whose work the e-mail tells. */
  itemAuthor: string | null = null;
  commentId: string | null = null;
  emailAddress: string | null = null;

  constructor() {
    callbacksService.register(SIGNED_OUT, () => this.clearData());
    whileConsoleRuns(() => this.clearData());
  }

  useNotificationItem(item: MailedPost): void {
    this.#item = item;
  }

  /** The first values count: the sign-in comes back without them. */
  processEmailData(): void {
    const { nc_email, nc_author, role } = router.location.search;
    const isFamily = (accountStore.currentRole ?? role) === "parent";
    this.emailAddress ??= text(nc_email);
    this.itemAuthor ??= text(nc_author) ?? (isFamily ? "your child" : null);
    this.commentId ??= router.current?.params.commentId ?? null;
    this.loginAction ??= "feed";
  }

  performActionWhenAuthenticated(action: LoginAction): void {
    this.loginAction = action;
  }

  canAccessNotificationItemFeed(): boolean {
    if (!this.#item) return false;
    const { class_id = "", people_tags } = this.#item;
    switch (accountStore.currentRole) {
      case "parent":
        return people_tags.objects.some(({ person_id }) => accountStore.canAccessToChild(person_id));
      case "teacher":
        return accountStore.canAccessToClass(class_id);
      case "student":
        return accountStore.canAccessToClassStudent(class_id);
      default:
        return true;
    }
  }

  /** How the post is to open over its feed, once. */
  takeNotificationItem(): { loginAction?: LoginAction; commentId?: string } | undefined {
    if (!this.canAccessNotificationItemFeed()) return undefined;
    const { loginAction, commentId } = this;
    this.clearData();
    trackingService.trackCustomPageView("/item/:itemId", true);
    return { loginAction: loginAction ?? undefined, commentId: commentId ?? undefined };
  }

  clearData(): void {
    this.#item = this.loginAction = this.itemAuthor = this.commentId = this.emailAddress = null;
  }
}

const text = (parameter: string | true | undefined) => (typeof parameter === "string" ? parameter : null);

export const emailNotificationService = new EmailNotificationService();

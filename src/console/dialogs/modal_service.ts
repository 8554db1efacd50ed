import type { SchoolFamilyMember, SchoolTeacher } from "../../core/records/account_settings";
import type { OrgSummary, SchoolRecord } from "../../core/records/school";
import { registerService, services } from "../services";
import { MODAL_DISMISS_REASONS, type OpenDialog } from "./dialog_list";

/**
 * The console's larger dialogs by name, for screens that don't know the feature behind them. Each feature declares and
 * registers its own, and loads their content when it is first shown:
 *
 *   declare module "../console/dialogs/modal_service" {
 *     interface ModalService { openSeenByModal(post: PostRecord): OpenDialog }
 *   }
 *   registerModals({ openSeenByModal: (post) => openDialog(() => <SeenBy post={post} />, { name: "seenBy" }) });
 */
export interface ModalService {
  /** The settings of a class; without one of the class on show. */
  openManageClassModal(startState?: string, classId?: string): OpenDialog<unknown>;
  /** One's own settings, opened at a step; or those of somebody at a school that one administers. */
  openAccountSettingsModal(
    menuType?: string,
    modalState?: string,
    teacherObj?: SchoolTeacher,
    requireAdminPassword?: boolean,
    familyObj?: SchoolFamilyMember,
  ): OpenDialog<unknown>;
  /** Set it before the account settings open: they begin with how often families are told. */
  scrollToNotificationsOnLoad: boolean;
  openNewClassModal(): OpenDialog<unknown>;
  openJoinClassModal(): OpenDialog<unknown>;
  openAddChildModal(): OpenDialog<unknown>;
  openSchoolSelectionModal(source?: string, currentSchool?: SchoolRecord | null): OpenDialog<unknown>;
  /** Closes with the id of the school, once the check has accepted it. */
  openSelectASchoolModal(
    schools: readonly OrgSummary[],
    isAccepted: (orgId: string) => boolean,
  ): OpenDialog<string>;
  openConnectBlogModal(subdomain: string, requirePassword: boolean, blog: object): OpenDialog<unknown>;
  openDevicePrintoutModal(): OpenDialog<unknown>;
  openDebugSettingsModal(): OpenDialog<unknown>;
}

const modals: Partial<ModalService> = {};

export function registerModals(own: Partial<ModalService>): void {
  Object.assign(modals, own);
}

/** For a dialog whose feature is still to come. Nobody decides anything in it: it ends as when the page is left. */
function openNotReady() {
  const alert = services.alertService.openAlertModal("This page isn't ready yet.")!;
  const result = alert.closed.then(() => Promise.reject(MODAL_DISMISS_REASONS.page_left));
  result.catch(() => {});
  return { result, close: () => alert.close(), dismiss: () => alert.dismiss() };
}

declare module "../services" {
  interface Services {
    modalService: ModalService;
  }
}
registerService(
  "modalService",
  () =>
    new Proxy(modals as ModalService, {
      get: (known, name) => known[name as keyof ModalService] ?? openNotReady,
    }),
);

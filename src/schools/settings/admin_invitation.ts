/*
 * Describes the invitation to co-administer a school and builds from it the screen that answers an
 * invitation and the one that checks it.
 */
import { answerInvitationScreen, checkInvitationScreen, type InvitationKind } from "../../accounts";
import { get } from "../../core/api/request";
import type { AdminInvitation } from "../../core/records/school_settings";

const pathOf = ({ orgId = "" }: { orgId?: string }) => `/org/${encodeURIComponent(orgId)}`;

/** To administer a school together. */
const ADMIN_INVITATION: InvitationKind = {
  title: "Add Co-Admin",
  role: "org_admin",
  roleName: "an admin",
  sender: "admin of the school",
  // Renames the route's parameters to those of the request; an absent one is sent as an empty
  // string.
  params: ({ token = "", orgId = "" }) => ({ token, invite_to_org_id: orgId }),
  async check(params) {
    const reply = await get<AdminInvitation>("/api/org/validate_coadmin_invitation", params);
    return { result: reply.result, place: reply.org?.name, inviter: reply.inviter?.display_name };
  },
  processPath: "/api/org/process_coadmin_invitation",
  asksAgain: true,
  signOutReason: "validate_coadmin_invitation",
  // For orgId "org.1" and token "a/b" this gives /org/org.1/accept_coadmin_invitation/a%2Fb;
  // without the encoding the slash would split the token into two path segments.
  answerPath: (route) =>
    `${pathOf(route)}/accept_coadmin_invitation/${encodeURIComponent(route.token ?? "")}`,
  signUpMark: { is_coadmin: "1" },
  placePath: pathOf,
  goToPlace: "Go to your school",
  goHome: "Go to your school",
};

export const acceptAdminInvitation = answerInvitationScreen(ADMIN_INVITATION);
export const adminInvitationLink = checkInvitationScreen(ADMIN_INVITATION);

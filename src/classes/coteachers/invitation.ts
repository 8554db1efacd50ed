/*
 * Describes an invitation to teach a class together as plain data and small functions, from which
 * the shared invitation screens are built.
 */
import type { InvitationKind } from "../../accounts";
import { get } from "../../core/api/request";
import type { CoteacherInvitation } from "../../core/records/classes";

const pathOf = ({ classId = "" }: { classId?: string }) => `/class/${encodeURIComponent(classId)}`;

/** To teach a class together. */
export const COTEACHER_INVITATION: InvitationKind = {
  title: "Add Co-Teacher",
  role: "teacher",
  roleName: "a teacher",
  sender: "teacher of the class",
  // The same pair goes to the service as the route carries, but the class travels as
  // invite_to_class_id. Missing parts become empty strings.
  params: ({ token = "", classId = "" }) => ({ token, invite_to_class_id: classId }),
  async check(params) {
    const reply = await get<CoteacherInvitation>("/api/class/validate_coteacher_invitation", params);
    return { result: reply.result, place: reply.class?.name, inviter: reply.inviter?.display_name };
  },
  processPath: "/api/class/process_coteacher_invitation",
  signOutReason: "validate_coteacher_invitation",
  // Encoding keeps a token in one segment of the path: a token "a/b" ends as "a%2Fb".
  answerPath: (route) =>
    `${pathOf(route)}/accept_coteacher_invitation/${encodeURIComponent(route.token ?? "")}`,
  signUpMark: { is_coteacher: "1" },
  placePath: pathOf,
  goToPlace: "Go to your new class",
  goHome: "Go to your classes",
};

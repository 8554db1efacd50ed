/*
 * Ties the web addresses of everything about families to the functions that answer them. Each
 * route names its path, who may call it and its handler. That second argument only sorts callers
 * roughly; whether somebody may touch a certain class, student or invitation is decided inside the
 * handlers.
 */
import { anyone, owner, person } from "../../rights";
import { addParent } from "../../people/families/connect";
import type { Subsystem } from "../../subsystem";
import { decideRequest, pendingRequests } from "./approvals";
import { childClasses, ownChildren } from "./children";
import { makeDemoFamilies } from "./demo";
import { familyHandouts } from "./handouts";
import { acceptWithAccount, acceptWithNewAccount, declineInvitation, invitation } from "./invitation_page";
import { createInvites, inviteLink, invitesOfClass, resendInvite, revokeInvite } from "./invitation_screen";
import { leaveChild, parentInfo, removeChild, removeParent } from "./members";
import { downloadInviteLinks, mailInviteLinks } from "./school_access";
import { openTypedSignup, signupClass } from "./signup_page";

/**
 * The demo data and the routes are handed over together as one Subsystem.
 */
export const families: Subsystem = {
  makeDemoData: makeDemoFamilies,

  addRoutes(api) {
    // Invitations, for teachers
    api.get("/api/invite/family/get_class_invite_link", person, inviteLink);
    api.get("/api/invite/family/get_invites_for_class", person, invitesOfClass);
    api.post("/api/invite/family/create", person, createInvites);
    api.post("/api/invite/family/resend", person, resendInvite);
    api.post("/api/invite/family/revoke", person, revokeInvite);
    // Registered with open, like the download below: its handler builds a whole reply of its own,
    // here a page to print, instead of returning a record.
    api.open("/api/class/download_parent_printable", person, familyHandouts);

    api.open("/a/family/:code", anyone, openTypedSignup);

    // Invitations, for those who got one
    api.get("/api/invite/family/get", anyone, invitation);
    // Open to anyone because the token of the invitation stands in for a session: the handler
    // looks it up before it does anything else. The same holds for the next two.
    api.post("/api/invite/family/accept", anyone, acceptWithNewAccount);
    api.post("/api/invite/family/login", anyone, acceptWithAccount);
    api.post("/api/invite/family/decline", anyone, declineInvitation);

    // Families who ask to be let in
    api.get("/api/class/parent_class_info", anyone, signupClass);
    api.post("/api/class/add_parent", owner, addParent);
    api.get("/api/class/pending_parent_approval_requests", person, pendingRequests);
    api.post("/api/class/approve_parent", person, decideRequest);

    // Families that have access
    api.get("/api/class/parent_info", person, parentInfo);
    api.post("/api/class/remove_parent", person, removeParent);
    api.get("/api/person/parent/info", person, ownChildren);
    api.get("/api/person/parent/child_classes", person, childClasses);
    api.post("/api/person/parent/remove_child_from_parent", person, leaveChild);
    // Any signed-in person gets as far as the handler, which then lets in only staff and those who
    // administer a school of the child.
    api.post("/api/org/remove_child_tool", person, removeChild);

    // Schools
    api.getOnce("/api/org/bulk_family_invite_links/", person, mailInviteLinks);
    // The mail with the table's link is given this same path in mailInviteLinks, so change both
    // together.
    api.open("/api/org/bulk_family_invite_links/download", person, downloadInviteLinks);
  },
};

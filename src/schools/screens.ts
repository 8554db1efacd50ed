export { default as dashboard } from "./dashboard/dashboard_screen";
export { acceptAdminInvitation, adminInvitationLink } from "./settings/admin_invitation";
export { default as district } from "./district/district_screen";

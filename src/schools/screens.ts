export { default as dashboard } from "./dashboard/dashboard_screen";
export { acceptAdminInvitation, adminInvitationLink } from "./settings/admin_invitation";
export { default as district } from "./district/district_screen";
export { default as unknownStudents } from "./district/unknown_students_screen";
export { default as yourSchool } from "./directory/your_school_screen";
export { default as rosterSync } from "./roster_sync/roster_sync_screen";

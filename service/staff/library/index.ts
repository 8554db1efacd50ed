/*
 * Joins the staff's library tools to the service: it names the maker of demo data and ties each
 * path to its handler. Every route asks for a signed-in person and wraps its handler in forStaff,
 * which handlers rely on for the StaffRequest they take. The routes cover decisions about
 * submissions, the arrangement of library pages, and invitations to colleagues.
 */
import { person } from "../../rights";
import type { Subsystem } from "../../subsystem";
import { forStaff } from "../rights";
import {
  approveSubmission,
  approveSubmissions,
  editApproved,
  rejectionReasons,
  rejectSubmission,
} from "./decisions";
import { makeDemoSubmissions } from "./demo";
import { anyActivity, checkInvitePause } from "./invites";
import { manual } from "./manual";
import { changePage, pageConfiguration, pageIds, pushPages } from "./page_configurations";
import { rejectedSubmissions, submissionQueue } from "./submissions";

/**
 * The last two routes don't start with this, as they belong to the general staff tools.
 */
const LIBRARY = "/api/admin/prompt_library";

/** What teachers offer to the community, and the pages on which it appears. */
export const library: Subsystem = {
  makeDemoData: makeDemoSubmissions,

  addRoutes(api) {
    api.get(`${LIBRARY}/approval/queue`, person, forStaff(submissionQueue));
    api.get(`${LIBRARY}/rejected`, person, forStaff(rejectedSubmissions));
    api.get(`${LIBRARY}/approval/rejection_reasons`, person, forStaff(rejectionReasons));
    // The four decisions are posts, since they write reviews and deeds.
    api.post(`${LIBRARY}/approval/approve_prompt`, person, forStaff(approveSubmission));
    api.post(`${LIBRARY}/approval/bulk_approve_prompts`, person, forStaff(approveSubmissions));
    api.post(`${LIBRARY}/approval/edit_options_for_approved_prompt`, person, forStaff(editApproved));
    api.post(`${LIBRARY}/approval/reject_prompt`, person, forStaff(rejectSubmission));

    api.get(`${LIBRARY}/get_page_ids`, person, forStaff(pageIds));
    api.get(`${LIBRARY}/get_configuration`, person, forStaff(pageConfiguration));
    // Changes made here reach teachers only after the push below; a configuration sent for prod is
    // refused.
    api.post(`${LIBRARY}/set_configuration`, person, forStaff(changePage));
    api.post(`${LIBRARY}/push_beta_to_prod`, person, forStaff(pushPages));
    api.open(`${LIBRARY}/manual`, person, forStaff(manual));

    // Who is asked to tell colleagues of an activity
    api.get("/api/admin/tool/get_prompt", person, forStaff(anyActivity));
    api.get("/api/admin/check_promo_suppression", person, forStaff(checkInvitePause));
  },
};

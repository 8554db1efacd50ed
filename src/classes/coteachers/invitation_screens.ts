/*
 * Builds the answering screen and the checking screen from one description, which keeps their
 * paths and words alike.
 */
import { answerInvitationScreen, checkInvitationScreen } from "../../accounts";
import { COTEACHER_INVITATION } from "./invitation";

export const acceptCoteacherInvitation = answerInvitationScreen(COTEACHER_INVITATION);
export const coteacherInvitationLink = checkInvitationScreen(COTEACHER_INVITATION);

import { dialog } from "../../design/dialogs/open_dialog";

/** Submissions one after the other, to decide about. */
export const openReview = dialog(() => import("./review_carousel"), {
  name: "reviewSubmissions",
  maxWidth: "lg",
  fillsPhones: true,
});

const decision = { maxWidth: "md", fillsPhones: true } as const;

/** Approves a submission, or changes the rating and keywords of an approved one. Closes with true when that is done. */
export const openApproval = dialog(() => import("./approval_dialog"), {
  name: "approveSubmission",
  ...decision,
});

/** Closes with true once the submission is rejected. */
export const openRejection = dialog(() => import("./rejection_dialog"), {
  name: "rejectSubmission",
  ...decision,
});
